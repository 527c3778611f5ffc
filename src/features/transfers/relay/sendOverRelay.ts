import { messageOf } from '@/core/errorMessage';
import { OwnerChangedError } from '@/core/session/owner';
import { isMPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { t } from '@/ui/language';
import { clearBridge, startBridge, useBridgeStatusStore } from '../bridge/bridgeStatusStore';
import type { RelayOutcome } from './relayOutcome';
import type { RelayQuote } from './relayRecords';
import { type RelayRun, runRelayQuote } from './runRelayQuote';
import { openUnsettledTransfers, type UnsettledTransfer } from './unsettledTransfers';

/** What the person has confirmed. */
export interface RelayTransfer extends Pick<RelayRun, 'quote' | 'request' | 'pay'> {
  /** Gets the account ready to pay, and gives the quote that then counts. What it throws means that nothing was sent. */
  prepare?: () => Promise<RelayQuote>;
  /** For the app's toasts: "25.00", "Cash", "USDC on Base". */
  label: { amount: string; fromToken: string; toToken: string };
}

/** A transfer with its latest outcome, or one that is being signed and sent. */
export type RelayProgress =
  | { state: 'sending' }
  | (RelayOutcome & {
      /** It takes longer than it should. */
      isLate?: boolean;
    });

const FIRST_WAIT = { timeoutMs: 180_000, intervalMs: 2500 };
/** By then the person knows that it takes long, and Relay is asked less often. */
const LONG_WAIT = { timeoutMs: 60 * 60_000, intervalMs: 15_000 };

/**
 * Sends a transfer, once, and tells of every change until it has ended. Throws only when the wallet's session is over,
 * before anything was sent, or when somebody else has signed in.
 */
export async function sendOverRelay(
  { label, prepare, ...run }: RelayTransfer,
  show: (progress: RelayProgress) => void,
  { keepPresentation }: { keepPresentation?: boolean } = {},
): Promise<void> {
  show({ state: 'sending' });
  let quote: RelayQuote;
  try {
    quote = (await prepare?.()) ?? run.quote;
  } catch (error) {
    if (isMPCAuthExpiredError(error) || error instanceof OwnerChangedError) throw error;
    return show({
      state: 'not-sent',
      error: messageOf(error) ?? t('relay.notPrepared', 'The transfer could not be prepared.'),
    });
  }
  const outcome = await runRelayQuote({
    ...run,
    ...FIRST_WAIT,
    quote,
    rememberedBy: 'device',
    onSent(sent) {
      // Whoever leaves the screen is told by the app's own toasts.
      if (sent.requestId)
        startBridge({ id: sent.requestId, status: 'pending', ...label }, { keepPresentation });
      show({ ...sent, state: 'pending' });
    },
  });
  if (outcome.state !== 'pending') return show(outcome);
  show({ ...outcome, isLate: true });
  if (!outcome.requestId) return;
  const latest = await openUnsettledTransfers().settle(run.request, outcome, LONG_WAIT);
  if (latest.state !== 'pending') show(latest);
}

/** The latest transfer of this kind that was not seen to arrive, from before the screen or the app was closed. */
export async function findUnsettled(
  isWanted: (transfer: UnsettledTransfer) => boolean,
): Promise<UnsettledTransfer | undefined> {
  const transfers = openUnsettledTransfers();
  const transfer = await transfers.find(isWanted);
  if (!transfer) return undefined;
  const { state } = await transfers.settle(transfer, transfer, { timeoutMs: 0 });
  return state === 'pending' ? transfer : undefined;
}

/** Follows such a transfer as if it had just been sent. */
export async function followUnsettled(
  transfer: UnsettledTransfer,
  show: (progress: RelayProgress) => void,
): Promise<void> {
  const { requestId, txHashes } = transfer;
  show({ requestId, txHashes, state: 'pending', isLate: true });
  const latest = await openUnsettledTransfers().settle(transfer, transfer, LONG_WAIT);
  if (latest.state !== 'pending') show(latest);
}

/** For a screen that has told of the end itself: the toasts would tell of it once more. */
export function dropBridgeToast(requestId: string | undefined): void {
  if (requestId && useBridgeStatusStore.getState().activeTransaction?.id === requestId) clearBridge();
}
