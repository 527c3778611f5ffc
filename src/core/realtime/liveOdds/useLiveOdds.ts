import { useSyncExternalStore } from 'react';
import { useShallow } from 'zustand/react/shallow';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { decimalOdds } from '@/core/markets/outcomes/odds';
import {
  LIVE_ODDS_MAX_AGE_MS,
  type LiveMarketResolution,
  type ProbabilityMode,
  selectLiveMarketResolution,
  selectLiveOddsProbability,
  selectResolvedProbability,
} from './liveOdds';
import { type LiveOddsState, useLiveOddsStore } from './liveOddsStore';

type Priced = Pick<ParsedOutcome, 'tokenId' | 'probability'>;

/** The chance of one token by everything the store knows. A verdict stands over every price. */
function probabilityOf(
  { prices, resolutions, isConnected, liveTokens }: LiveOddsState,
  tokenId: string | null | undefined,
  fallback: unknown,
  mode: ProbabilityMode,
  maxAgeMs: number,
): number | undefined {
  const decided = selectResolvedProbability(resolutions, tokenId);
  if (decided !== undefined) return decided;
  const entry = tokenId ? prices.get(tokenId) : undefined;
  const isLive = isConnected && entry !== undefined && liveTokens.has(entry.tokenId);
  return selectLiveOddsProbability(entry, fallback, mode, maxAgeMs, isLive);
}

/** One token's live chance; the caller draws again only when it changes. */
export function useLiveOutcomeProbability(
  tokenId: string | null | undefined,
  fallback?: number | null,
  mode: ProbabilityMode = 'mid',
  maxAgeMs = LIVE_ODDS_MAX_AGE_MS,
): number | undefined {
  return useLiveOddsStore((state) => probabilityOf(state, tokenId, fallback, mode, maxAgeMs));
}

const subscribeToNothing = () => () => {};

/** The live chances of a card's outcomes, in their order. Without `live` they are as of the last drawing. */
export function useLiveOutcomeProbabilities(
  outcomes: readonly Priced[],
  mode: ProbabilityMode = 'mid',
  maxAgeMs = LIVE_ODDS_MAX_AGE_MS,
  live = true,
): (number | undefined)[] {
  const select = useShallow((state: LiveOddsState) =>
    outcomes.map(({ tokenId, probability }) => probabilityOf(state, tokenId, probability, mode, maxAgeMs)),
  );
  const read = () => select(useLiveOddsStore.getState());
  return useSyncExternalStore(live ? useLiveOddsStore.subscribe : subscribeToNothing, read, read);
}

/** The verdict on the market of these tokens, once there is one. */
export function useLiveMarketResolution(
  tokenIds: readonly (string | null | undefined)[],
): LiveMarketResolution | undefined {
  return useLiveOddsStore(({ resolutions }) => selectLiveMarketResolution(resolutions, tokenIds));
}

/** A card's outcomes with live chances and odds. An outcome that stands as it was stays the same object. */
export function useLiveParsedOutcomes<Outcome extends Priced & Pick<ParsedOutcome, 'price'>>(
  outcomes: readonly Outcome[],
  mode: ProbabilityMode = 'mid',
  live = true,
): Outcome[] {
  const probabilities = useLiveOutcomeProbabilities(outcomes, mode, LIVE_ODDS_MAX_AGE_MS, live);
  return outcomes.map((outcome, index) => {
    const probability = probabilities[index];
    if (probability === undefined || probability === outcome.probability) return outcome;
    return { ...outcome, probability, price: decimalOdds(probability) };
  });
}
