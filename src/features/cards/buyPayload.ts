import { buildHip4BuySheetPayload } from '@/core/hyperliquid/catalog/hip4UnifiedEvent';
import { extractImageUrl } from '@/core/markets/eventFacts';
import { findMarketByConditionId, selectPrimaryMarket } from '@/core/markets/outcomes/eventOutcomes';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { decimalOdds } from '@/core/markets/outcomes/odds';
import type { UnifiedEvent, UnifiedMarket } from '@/core/predictions/unifiedRecords';
import { openHip4BuyInputAction } from '@/features/trade/hip4Buy';
import {
  asksToSignIn,
  openPredictionBuyInputAction,
  type PredictionBuyInputActionPayload,
} from '@/features/trade/predictionBuy';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { openEvent } from '@/frame/routes/openMarket';
import { t } from '@/ui/language';

/** Where the card stands: in a feed, or among what was saved. */
type CardSurface = 'predict' | 'watchlist';

/** What the buy modal needs to know of an outcome that was pressed on a card. */
export function buildPredictionBuySheetPayload(
  event: UnifiedEvent,
  outcome: ParsedOutcome,
  fallbackTitle: string,
  surface: CardSurface = 'predict',
): PredictionBuyInputActionPayload {
  const market = resolveMarket(event, outcome);
  const conditionId = outcome.conditionId || market?.chain.conditionId;
  const sourceId = event.slug ?? event.id;
  return {
    eventTitle: event.title || market?.question || fallbackTitle,
    outcome: copyOutcome(outcome, market),
    // "No" is bought by its own token: the pressed outcome is always the side that is meant.
    side: 'YES',
    tokenId: outcome.tokenId ?? '',
    negRisk: market?.isNegRisk ?? event.markets?.some(({ isNegRisk }) => isNegRisk) ?? false,
    eventImageUrl: extractImageUrl(event, market),
    platform: 'polymarket',
    ...(conditionId && { conditionId }),
    comboSourceSurface: surface,
    ...(sourceId && { comboSourceId: sourceId }),
  };
}

function resolveMarket(event: UnifiedEvent, outcome: ParsedOutcome): UnifiedMarket | undefined {
  return (
    findMarketByConditionId(event, outcome.conditionId) ??
    event.markets?.find(({ id }) => id === outcome.marketId) ??
    selectPrimaryMarket(event)
  );
}

const carried = [
  'oppositeLabel',
  'conditionId',
  'comboPositionId',
  'comboSide',
  'comboOppositePositionId',
  'comboOppositeSide',
  'comboCatalogRevision',
  'comboCheckedAt',
] as const;

/** The odds follow from the chance handed in, which may be a live one. */
export function copyOutcome(outcome: ParsedOutcome, market?: UnifiedMarket): ParsedOutcome {
  const { id, label, probability, tokenId, noTokenId, marketId } = outcome;
  const known = Object.fromEntries(
    carried.map((field) => [field, outcome[field]]).filter(([, value]) => value),
  );
  const price = decimalOdds(probability);
  const outcomeIndex = trueIndex(outcome, market);
  return { id, label, probability, price, tokenId, noTokenId, marketId, outcomeIndex, ...known };
}

/** Orders name the side by its place in the market's own order, not by its place on the card. */
function trueIndex({ tokenId, outcomeIndex }: ParsedOutcome, market: UnifiedMarket | undefined) {
  const index = tokenId ? market?.outcomes.findIndex((outcome) => outcome.tokenId === tokenId) : undefined;
  return index === undefined || index < 0 ? outcomeIndex : index;
}

/** Starts the purchase of an outcome that was pressed on a card. */
export function onOutcomePress(event: UnifiedEvent, outcome: ParsedOutcome, surface?: CardSurface): void {
  if (event.platform === 'hyperliquid') {
    pressHip4Outcome(event, outcome);
    return;
  }
  const fallbackTitle = t('prediction.discovery.eventTitleFallback', 'Prediction market');
  const payload = buildPredictionBuySheetPayload(event, outcome, fallbackTitle, surface);
  // The card stays under the finger for a moment: a double tap buys once.
  runGuarded(DOUBLE_TAP_MS, () => openPredictionBuyInputAction(payload));
}

function pressHip4Outcome(event: UnifiedEvent, outcome: ParsedOutcome): void {
  const payload = buildHip4BuySheetPayload(event, outcome);
  // Only the event's own record tells what its outcomes trade as.
  if (!payload) openEvent(event);
  else runGuarded(DOUBLE_TAP_MS, () => asksToSignIn() || openHip4BuyInputAction(payload));
}
