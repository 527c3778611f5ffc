import { type Href, router } from 'expo-router';
import { unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import { queryClient } from '@/core/query/queryClient';
import { getPredictionDetailRoute } from '@/features/market/routes/predictionRoutes';
import {
  type PredictionBuyInputActionPayload,
  presentPredictionBuyInputActionPayload,
} from '@/features/trade/predictionBuy';
import { runGuarded } from '@/frame/navigationGuard';
import { t } from '@/ui/language';
import type { PredictionSmartSearchAction } from '../answers/searchRecords';
import { getPredictionNativeSearchResultHref, getPredictionSmartSearchResultHref } from '../searchRoutes';

/** A search that is a tab stays below what it opens; every other one gives way to it. */
export type SearchPresentation = 'modal' | 'tab';

const LOCK_MS = 1000;

/** What a result leads to. Rounds have no screen of their own yet; the market page shows them. */
function getTarget(action: PredictionSmartSearchAction, presentation?: SearchPresentation) {
  const getHref =
    presentation === 'tab' ? getPredictionNativeSearchResultHref : getPredictionSmartSearchResultHref;
  const href = getHref({ action });
  return 'slug' in action && href?.startsWith('/up-or-down/') ? getPredictionDetailRoute(action.slug) : href;
}

/** What is said of a result whose screen is still to come. */
export function getMissingScreenNotice({ type }: PredictionSmartSearchAction): string | undefined {
  switch (type) {
    case 'open_sports_game':
      return t('prediction.search.noGames', 'Games can’t be opened in the app yet.');
    case 'open_sports_league':
      return t('prediction.search.noLeagues', 'Leagues can’t be opened in the app yet.');
    case 'open_trader':
      return t('prediction.search.noTraders', 'Traders’ profiles can’t be opened in the app yet.');
    case 'unknown':
      return t('prediction.search.noScreen', 'This can’t be opened in the app yet.');
    default:
      return undefined;
  }
}

export function openSearchResult(
  action: PredictionSmartSearchAction,
  presentation?: SearchPresentation,
): void {
  const target = getTarget(action, presentation);
  if (!target) return;
  runGuarded(LOCK_MS, () => {
    // The market loads while its page comes in.
    if (action.type === 'open_prediction')
      void queryClient.prefetchQuery(unifiedEventQueryOptions(action.slug));
    leaveFor(target as Href, presentation);
  });
}

export function openQuickBuy(
  payload: PredictionBuyInputActionPayload,
  presentation?: SearchPresentation,
): void {
  runGuarded(LOCK_MS, () => {
    const modalId = presentPredictionBuyInputActionPayload(payload);
    leaveFor({ pathname: '/input-action/prediction-buy/[modalId]', params: { modalId } }, presentation);
  });
}

/** Going back from the next screen leads to where the search was opened. */
function leaveFor(href: Href, presentation?: SearchPresentation): void {
  if (presentation === 'tab') router.push(href);
  else if (!router.canGoBack()) router.replace(href);
  else {
    // Replacing would take the screens below along when the next one stands in another stack.
    router.back();
    router.push(href);
  }
}
