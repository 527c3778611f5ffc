import { noteOwner } from '@/core/session/owner';
import {
  REQUEST_TERMINAL_OUTCOME,
  subscribeToTrackedRequestTerminalEvents,
} from '@/frame/trackers/terminalEvents';
import { buildPendingSendRequestCorrelation, type PendingSendClaim } from '../../pending/pendingSendStore';
import { useSendContactsStore } from '../../sendContacts';
import type { TokenSend } from '../tokenSend';

const { SUCCESS, RETRY_BLOCKED } = REQUEST_TERMINAL_OUTCOME;

/** The attempts that are waited for here. */
const ownAttempts = new Set<string>();

/** Puts the recipient among the recents once the money has surely arrived, whatever screen is open by then. */
export function rememberWhenDelivered(claim: PendingSendClaim, send: TokenSend): void {
  const owner = noteOwner();
  const correlationKey = buildPendingSendRequestCorrelation(claim);
  ownAttempts.add(claim.attemptNonce);
  const stop = subscribeToTrackedRequestTerminalEvents((event) => {
    if (event.correlationKey !== correlationKey || event.outcome === RETRY_BLOCKED) return;
    stop();
    if (event.outcome === SUCCESS && owner.isCurrent()) record(send);
  });
}

/** The same for an attempt that has arrived, unless it is waited for already: an earlier run of the app made it. */
export function rememberDelivered({ attemptNonce }: PendingSendClaim, send: TokenSend): void {
  if (!ownAttempts.has(attemptNonce)) record(send);
}

const record = (send: TokenSend): void =>
  useSendContactsStore.getState().recordSend({
    address: send.recipientAddress,
    chain: send.chain,
    label: send.recipientLabel,
    tokenSymbol: send.token.symbol,
    note: send.memo,
    amountLabel: `${send.amountText} ${send.token.symbol}`,
  });
