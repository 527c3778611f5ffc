import { extractEventOutcomes } from '@/core/markets/outcomes/eventOutcomes';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import {
  getEventsLiveOddsTokenIds,
  MOST_LIVE_TOKENS,
  sortTokenIds,
} from '@/core/realtime/liveOdds/liveOddsTokens';
import { outcomesShown } from './CompactMarketCard';

/**
 * The tokens that a list of cards follows. One event can have more answers than there is room for: those that the
 * cards show come first.
 */
export function getCardsLiveOddsTokenIds(events: readonly UnifiedEvent[], max = MOST_LIVE_TOKENS): string[] {
  const all = new Set(getEventsLiveOddsTokenIds(events, Number.POSITIVE_INFINITY));
  const shown = events.flatMap((event) => extractEventOutcomes(event).slice(0, outcomesShown.card));
  const first = sortTokenIds(shown.map(({ tokenId }) => tokenId)).filter((tokenId) => all.has(tokenId));
  return [...new Set([...first, ...all])].slice(0, max);
}
