import { usePositionRedemption } from '@/features/positions/redemption/usePositionRedemption';
import type { RedeemablePosition } from '../../model/useEventPositions';
import { getRedeemableValue } from './positionModel';

/** Redeems the first of the positions with each press. */
export function useMarketRedeem({
  redeemablePositions: [position],
}: {
  redeemablePositions: readonly RedeemablePosition[];
}) {
  const { redeem, isPending } = usePositionRedemption(position);
  return {
    async collect(): Promise<void> {
      // The redemption itself tells of a failure.
      if (position) await redeem(getRedeemableValue([position])).catch(() => undefined);
    },
    isCollecting: isPending,
  };
}
