import { isYesNoName } from '@/core/markets/outcomes/marketOutcomes';
import { readProbability } from '@/core/markets/outcomes/odds';
import { copyOutcome } from '@/features/cards/buyPayload';
import type { PredictionBuyInputActionPayload } from '@/features/trade/predictionBuy';
import type { PredictionSmartSearchResult, QuickOutcome } from '../answers/searchRecords';
import { isRound } from './resultKinds';

/** What the buy modal needs to know of an outcome that was pressed in a row; nothing when the row must be opened. */
export function buildQuickBuyPayload(
  result: PredictionSmartSearchResult,
  outcome: QuickOutcome,
): PredictionBuyInputActionPayload | undefined {
  const { tokenId, conditionId, marketId } = outcome;
  // Without its condition an order can't be placed, whatever else is known.
  if (!tokenId || !conditionId) return undefined;
  // The venue's own page has what its trades are entered with.
  if (result.platform?.toLowerCase() === 'hyperliquid') return undefined;
  return {
    eventTitle: result.title,
    eventImageUrl: result.imageUrl,
    outcome: copyOutcome({
      ...outcome,
      oppositeLabel: findRival(result, outcome)?.label,
      probability: readProbability(outcome.probability ?? outcome.price),
      comboCheckedAt: outcome.comboCatalogCheckedAt ?? outcome.comboCheckedAt,
      // Copied as odds, which follow from the chance.
      price: 0,
    }),
    // An outcome is bought by its own token: the pressed one is always the side that is meant.
    side: 'YES',
    tokenId,
    // Rounds are traded there, too. Its rules, self-exclusion among them, go by the exact name.
    platform: (!isRound(result) && result.platform?.toLowerCase()) || 'polymarket',
    conditionId,
    marketId: marketId && /^\d{1,15}$/.test(marketId) ? Number(marketId) : undefined,
    shareProductLabel: result.type === 'up_or_down_market' ? 'Up or Down' : undefined,
    comboSourceSurface: 'search',
    comboSourceId: result.id,
  };
}

/** Of two teams, or of "Up" and "Down", the other one: whoever switches sides in the modal must see what they buy. */
const findRival = ({ quickOutcomes }: PredictionSmartSearchResult, { label, noTokenId }: QuickOutcome) =>
  isYesNoName(label) || !noTokenId ? undefined : quickOutcomes?.find(({ tokenId }) => tokenId === noTokenId);
