import { type Href, router } from 'expo-router';
import { unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import { queryClient } from '@/core/query/queryClient';
import {
  type PredictionBuyInputActionPayload,
  presentPredictionBuyInputActionPayload,
} from '@/features/trade/predictionBuy';
import { giveWayTo } from '@/frame/goBack';
import { runGuarded } from '@/frame/navigationGuard';
import { t } from '@/ui/language';
import type { PredictionSmartSearchAction } from '../answers/searchRecords';
import { getPredictionNativeSearchResultHref, getPredictionSmartSearchResultHref } from '../searchRoutes';

/** A search that is a tab stays below what it opens; every other one gives way to it. */
export type SearchPresentation = 'modal' | 'tab';

const LOCK_MS = 1000;

function getTarget(action: PredictionSmartSearchAction, presentation?: SearchPresentation) {
  const getHref =
    presentation === 'tab' ? getPredictionNativeSearchResultHref : getPredictionSmartSearchResultHref;
  return getHref({ action });
}

/** What is said of a result whose screen is still to come. */
export function getMissingScreenNotice({ type }: PredictionSmartSearchAction): string | undefined {
  return type === 'unknown'
    ? t('prediction.search.noScreen', 'This can’t be opened in the app yet.')
    : undefined;
}

export function openSearchResult(
  action: PredictionSmartSearchAction,
  presentation?: SearchPresentation,
): void {
  const target = getTarget(action, presentation);
  if (!target) return;
  runGuarded(LOCK_MS, () => {
    // The market loads while its page comes in.
    if (action.type === 'open_prediction' && target.startsWith('/prediction/'))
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

function leaveFor(href: Href, presentation?: SearchPresentation): void {
  if (presentation === 'tab') router.push(href);
  else giveWayTo(href);
}
