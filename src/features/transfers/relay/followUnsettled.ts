import { noteOwner } from '@/core/session/owner';
import { useBridgeStatusStore } from '../bridge/bridgeStatusStore';
import { followOn } from './sendOverRelay';
import { findTeller, type HearProgress, type TellerOptions, TransferTeller } from './transferTeller';
import { type FoundTransfer, openUnsettledTransfers } from './unsettledTransfers';

export function createTeller(
  { transfer }: FoundTransfer,
  options?: Pick<TellerOptions, 'onChange' | 'keepPresentation'>,
): TransferTeller {
  const { requestId, label } = transfer;
  return new TransferTeller({ terms: transfer, requestId, label, ...options });
}

/** Tells how an earlier transfer stands, and follows it. */
export function tellOn(teller: TransferTeller, { transfer, outcome }: FoundTransfer): void {
  followOn(transfer, outcome, teller.show)
    // What can be thrown here means that somebody else has signed in: nothing of this is theirs.
    .catch(() => undefined)
    .finally(() => teller.rest());
}

/** A toast waits for a screen to close. */
export const isBeingTold = ({ requestId }: FoundTransfer['transfer']): boolean =>
  useBridgeStatusStore.getState().transactions.some(({ id }) => id === requestId);

/** Looks how those transfers have ended that nobody follows any more, and tells of it by toasts. Never fails. */
export async function tellOfEnds(onChange: HearProgress): Promise<void> {
  const found = await noteOwner()
    .settle(openUnsettledTransfers().lookUp((one) => !one.isTold && !findTeller(one) && !isBeingTold(one)))
    .catch(() => []);
  for (const one of found) {
    // A screen may have been faster.
    if (one.outcome.state === 'pending' || findTeller(one.transfer) || isBeingTold(one.transfer)) continue;
    tellOn(createTeller(one, { onChange, keepPresentation: true }), one);
  }
}
