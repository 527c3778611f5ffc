import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { noteTrade } from '@/core/positions/freshTrades';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { hasNoShares } from '@/features/positions/redemption/sharesLeft';
import { waitAtMost } from '@/platform/timeLimit';

/** Whoever has left more wins lying than this collects them by hand. */
const MOST_WINS = 20;
/** The total waits no longer for a slow node. */
const LONGEST_LOOK_MS = 2000;
/** Where the chain has not said it of all of them. */
const ASK_AGAIN_MS = 5000;
const NONE: readonly string[] = [];

const isWin = ({ platform, status, isCombo, tokenId, potentialPayout }: PredictionPosition) =>
  platform === 'polymarket' && status === 'resolved' && !isCombo && Boolean(tokenId) && potentialPayout > 0;

async function findPaid(wins: readonly PredictionPosition[]) {
  const looks = wins.map(async ({ id, tokenId = '', predictionAccount }) => {
    const look = hasNoShares(tokenId, predictionAccount?.funderAddress);
    return { id, tokenId, isPaid: await waitAtMost(LONGEST_LOOK_MS, look).catch(() => undefined) };
  });
  const answers = await Promise.all(looks);
  // The list names them no longer, either.
  for (const { tokenId, isPaid } of answers) if (isPaid) noteTrade(tokenId, {});
  return {
    paid: answers.flatMap(({ id, isPaid }) => (isPaid ? id : [])),
    isWhole: answers.every(({ isPaid }) => isPaid !== undefined),
  };
}

/**
 * Without the wins that have been paid already: the venue collects them by itself, and its list names them for minutes more.
 * The chain is asked whenever there is other cash than before.
 */
export function useUnpaid(listed: readonly PredictionPosition[], cash: number | undefined) {
  const wins = useMemo(() => listed.filter(isWin).slice(0, MOST_WINS), [listed]);
  const { data, isLoading, isPlaceholderData } = useQuery({
    queryKey: ['paid-wins', cash, wins.map(({ id }) => id)],
    queryFn: () => findPaid(wins),
    enabled: cash !== undefined && wins.length > 0,
    staleTime: Number.POSITIVE_INFINITY,
    placeholderData: keepPreviousData,
    refetchInterval: ({ state }) => state.data?.isWhole === false && ASK_AGAIN_MS,
  });
  const paid = data?.paid ?? NONE;
  const unpaid = useMemo(() => {
    const isPaid = ({ id }: PredictionPosition) => paid.includes(id);
    return listed.some(isPaid) ? listed.filter((position) => !isPaid(position)) : listed;
  }, [listed, paid]);
  return { unpaid, isLooking: isLoading || isPlaceholderData };
}
