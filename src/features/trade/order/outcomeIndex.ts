import { useQuery } from '@tanstack/react-query';
import { toUnifiedEventId, unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { withTimeLimit } from '@/platform/timeLimit';

/**
 * Orders name a token by its place in its market. A label or a side says nothing about that place: "No" may be the
 * first outcome, and a team either. Where it stays unknown, the order goes without one, and is signed only if the
 * backend has prepared it for the right token.
 */

type OutcomeIndex = 0 | 1;

interface IndexedToken {
  tokenId: string;
  conditionId?: string;
  /** This very token's, where the opener knew it. */
  outcomeIndex?: number;
}

const asOutcomeIndex = (index: number | undefined): OutcomeIndex | undefined =>
  index === 0 || index === 1 ? index : undefined;

function findInEvent(event: UnifiedEvent | undefined, tokenId: string): OutcomeIndex | undefined {
  const places = event?.markets?.map(({ outcomes }) => outcomes.findIndex((one) => one.tokenId === tokenId));
  return asOutcomeIndex(places?.find((place) => place >= 0));
}

/** The price on screen does not hold for long. */
const LOOKUP_MS = 3000;

/** For an order that waits for it; never throws. */
export async function resolveOutcomeIndex(token: IndexedToken): Promise<OutcomeIndex | undefined> {
  const known = asOutcomeIndex(token.outcomeIndex);
  const { conditionId } = token;
  if (known !== undefined || !conditionId) return known;
  return withTimeLimit(LOOKUP_MS, (signal) =>
    discoveryClient.getEvent(toUnifiedEventId(conditionId), { signal }),
  )
    .then((event) => findInEvent(event, token.tokenId))
    .catch(() => undefined);
}

/** Looks it up while the person is still typing. Hand the result to `resolveOutcomeIndex` at the slide. */
export function useOutcomeIndex({
  tokenId,
  conditionId,
  outcomeIndex,
}: IndexedToken): OutcomeIndex | undefined {
  const known = asOutcomeIndex(outcomeIndex);
  const { data } = useQuery({
    ...unifiedEventQueryOptions(conditionId ?? ''),
    enabled: known === undefined && Boolean(conditionId),
  });
  return known ?? findInEvent(data, tokenId);
}
