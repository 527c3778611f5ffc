import type { UserProfile } from '@/core/auth/authStore';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { createPersonStore } from '@/core/stores/createStore';
import {
  buildPositionRedemptionParams,
  noteRedeemer,
  type PositionRedemptionParams,
} from '../redemption/redemptionParams';

interface WinCollection {
  /** While payouts are being collected, whether or not the sheet is still open. */
  progress: { done: number; total: number } | null;
}

export const useWinCollectionStore = createPersonStore<WinCollection>(() => ({ progress: null }));

interface Wins {
  positions: readonly PredictionPosition[];
  user: UserProfile | null;
  /** It tells the person itself when it fails. */
  redeem(params: PositionRedemptionParams): Promise<unknown>;
}

/**
 * Collects one payout after the other, also when one fails. It stops when somebody else is signed in, or signs with
 * another wallet. Gives how many were sent; none while a collection is running already.
 */
export async function collectWins({ positions, user, redeem }: Wins): Promise<number> {
  const { getState, setState } = useWinCollectionStore;
  if (getState().progress) return 0;
  const owner = noteRedeemer();
  let sent = 0;
  let progress = { done: 0, total: positions.length };
  setState({ progress });
  for (const position of positions) {
    const params = await buildPositionRedemptionParams(position, user, position.potentialPayout);
    if (params && owner.isCurrent()) {
      await redeem({ ...params, redemptionKind: 'claim' }).then(
        () => {
          sent += 1;
        },
        () => undefined,
      );
    }
    if (!owner.isCurrent()) break;
    progress = { ...progress, done: progress.done + 1 };
    setState({ progress });
  }
  // After a sign-out, this may be the next person's.
  if (getState().progress === progress) setState({ progress: null });
  return sent;
}
