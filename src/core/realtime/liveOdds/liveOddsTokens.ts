import { extractEventOutcomes } from '@/core/markets/outcomes/eventOutcomes';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { cleanTokenIds } from '../marketChannel/polymarketWs';

/** How many tokens one screen follows at most. */
export const MOST_LIVE_TOKENS = 80;

/** Trimmed, each once, in one order: the same tokens are always the same list. */
export const sortTokenIds = (tokenIds: readonly unknown[]): string[] => cleanTokenIds(tokenIds).sort();

/** Both sides of every outcome. */
export function getOutcomeLiveOddsTokenIds(
  outcomes: readonly Pick<ParsedOutcome, 'tokenId' | 'noTokenId'>[],
): string[] {
  return sortTokenIds(outcomes.flatMap(({ tokenId, noTokenId }) => [tokenId, noTokenId]));
}

/** Only one venue has this feed; events of others have no tokens to follow. */
export function getEventLiveOddsTokenIds(event: UnifiedEvent | null | undefined): string[] {
  // Records without a platform are old ones, of this venue.
  if (!event || (event.platform ?? 'polymarket') !== 'polymarket') return [];
  return getOutcomeLiveOddsTokenIds(extractEventOutcomes(event));
}

export function getEventsLiveOddsTokenIds(
  events: readonly (UnifiedEvent | null | undefined)[],
  max = MOST_LIVE_TOKENS,
): string[] {
  return sortTokenIds(events.flatMap(getEventLiveOddsTokenIds)).slice(0, max);
}
