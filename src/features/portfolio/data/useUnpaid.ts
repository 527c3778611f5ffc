import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { hasNoShares } from '@/features/positions/redemption/sharesLeft';
import { waitAtMost } from '@/platform/timeLimit';

/** Whoever has left more wins lying than this collects them by hand. */
const MOST_WINS = 20;
/** The total waits no longer for a slow node. */
const LONGEST_LOOK_MS = 2000;
const NONE: readonly string[] = [];

const isWin = ({ platform, status, isCombo, tokenId, potentialPayout }: PredictionPosition) =>
  platform === 'polymarket' && status === 'resolved' && !isCombo && Boolean(tokenId) && potentialPayout > 0;

async function findPaid(wins: readonly PredictionPosition[]): Promise<readonly string[]> {
  const looks = wins.map(async ({ id, tokenId = '', predictionAccount }) =>
    (await hasNoShares(tokenId, predictionAccount?.funderAddress).catch(() => false)) ? id : [],
  );
  return (await waitAtMost(LONGEST_LOOK_MS, Promise.all(looks)))?.flat() ?? NONE;
}

/**
 * Without the wins that have been paid already: the venue collects them by itself, and its list names them for minutes more.
 * The chain is asked whenever there is other cash than before.
 */
export function useUnpaid(listed: readonly PredictionPosition[], cash: number | undefined) {
  const wins = useMemo(() => listed.filter(isWin).slice(0, MOST_WINS), [listed]);
  const { data: paid = NONE, isFetching } = useQuery({
    queryKey: ['paid-wins', cash, wins.map(({ id }) => id)],
    queryFn: () => findPaid(wins),
    enabled: cash !== undefined && wins.length > 0,
    staleTime: Number.POSITIVE_INFINITY,
    placeholderData: keepPreviousData,
  });
  const unpaid = useMemo(() => {
    const isPaid = ({ id }: PredictionPosition) => paid.includes(id);
    return listed.some(isPaid) ? listed.filter((position) => !isPaid(position)) : listed;
  }, [listed, paid]);
  return { unpaid, isLooking: isFetching };
}
