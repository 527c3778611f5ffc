import { usePositionRedemption } from '@/features/positions/redemption/usePositionRedemption';
import { useWinCollection } from '@/features/positions/win/useWinCollection';
import type { RedeemablePosition } from '../../model/useEventPositions';

const stay = () => undefined;

/** One press collects everything that was won, market after market. What was lost is cleared away one by one. */
export function useMarketRedeem({
  redeemablePositions,
}: {
  redeemablePositions: readonly RedeemablePosition[];
}) {
  const wins = useWinCollection(redeemablePositions, stay);
  const [first] = redeemablePositions;
  const { redeem, isPending } = usePositionRedemption(first);
  const hasWins = wins.collectable.length > 0;
  return {
    /** What the next press redeems. */
    payable: hasWins
      ? redeemablePositions.filter((position) => wins.collectable.includes(position))
      : redeemablePositions.slice(0, 1),
    async collect(): Promise<void> {
      // The redemption itself tells of a failure.
      if (hasWins) await wins.collect();
      else if (first) await redeem(first.value).catch(() => undefined);
    },
    isCollecting: wins.progress !== null || (!hasWins && isPending),
  };
}
