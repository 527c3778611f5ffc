import { type Href, router } from 'expo-router';
import { Keyboard } from 'react-native';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';
import {
  clearAskNuvraOrigin,
  getAskNuvraFallbackReturnTab,
  getAskNuvraReturnRoute,
  hasActiveAskNuvraFabOrigin,
  useAskNuvraShellStore,
} from '../entry/askEntry';
import { clearAskNuvraPrivateContext } from '../entry/privateContext';
import type { AskNuvraRouteParams } from './attachedContext';

/** Back to where the assistant was opened from. */
export function closeAskNuvra({ entry, entryKey, contextToken }: AskNuvraRouteParams): void {
  const origin = { ...useAskNuvraShellStore.getState(), entry, entryKey };
  const route = getAskNuvraReturnRoute(getAskNuvraFallbackReturnTab(origin)) as Href;
  const isFromHeader = hasActiveAskNuvraFabOrigin(origin);
  Keyboard.dismiss();
  runGuarded(DOUBLE_TAP_MS, () => {
    clearAskNuvraPrivateContext(contextToken);
    clearAskNuvraOrigin(entryKey);
    if (isFromHeader) router.dismissTo(route);
    else if (entry !== 'tab' && router.canGoBack()) router.back();
    else router.replace(route);
  });
}

export function openMarkets({ entryKey, contextToken }: AskNuvraRouteParams): void {
  Keyboard.dismiss();
  runGuarded(DOUBLE_TAP_MS, () => {
    clearAskNuvraPrivateContext(contextToken);
    clearAskNuvraOrigin(entryKey);
    router.replace(GLOBAL_DESTINATION_ROUTES.markets as Href);
  });
}
