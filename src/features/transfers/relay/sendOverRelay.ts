import { noteOwner } from '@/core/session/owner';
import { MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import type { RelayOutcome } from './relayOutcome';
import { type RelayRun, runRelayQuote } from './runRelayQuote';
import { openUnsettledTransfers, type RelayTerms, type TransferLabel } from './unsettledTransfers';

/** What the person has confirmed. */
export interface RelayTransfer extends Pick<RelayRun, 'quote' | 'request' | 'prepare' | 'pay'> {
  /** When the wallet's session is over, that is told as any other reason why nothing was sent. */
  staysSignedIn?: boolean;
  label: TransferLabel;
}

/** A transfer with its latest outcome, or one that is being signed and sent. */
export type RelayProgress =
  | { state: 'sending' }
  | (RelayOutcome & {
      /** It takes longer than it should. */
      isLate?: boolean;
    });

const FIRST_WAIT = { timeoutMs: 180_000, intervalMs: 2500 };
/** By then the person knows that it takes long, and Relay is asked less often. An hour in all. */
const LONG_WAIT = { timeoutMs: 3 * 60_000, intervalMs: 15_000 };
const MOST_LONG_WAITS = 20;

/**
 * Sends a transfer, once, and tells of every change until it has ended. Throws only when the wallet's session is over,
 * before anything was sent, or when somebody else has signed in.
 */
export async function sendOverRelay(
  { staysSignedIn, ...run }: RelayTransfer,
  show: (progress: RelayProgress) => void,
): Promise<void> {
  show({ state: 'sending' });
  const outcome = await runRelayQuote({
    ...run,
    ...FIRST_WAIT,
    rememberedBy: 'device',
    onSent: (sent) => show({ ...sent, state: 'pending' }),
  }).catch((error): RelayOutcome => {
    if (staysSignedIn && error instanceof MPCAuthExpiredError)
      return { state: 'not-sent', error: error.message };
    throw error;
  });
  await followOn(run.request, outcome, show);
}

/** Tells how a transfer stands, and follows one that is still on its way. It may be from before the app was closed. */
export async function followOn(
  terms: RelayTerms,
  outcome: RelayOutcome,
  show: (progress: RelayProgress) => void,
): Promise<void> {
  show(toProgress(outcome));
  if (outcome.state !== 'pending' || !outcome.requestId) return;
  const owner = noteOwner();
  // After each wait it can turn out that nothing was ever paid.
  for (let waits = 0; waits < MOST_LONG_WAITS; waits += 1) {
    const latest = await owner.settle(openUnsettledTransfers().settle(terms, outcome, LONG_WAIT));
    if (latest.state !== 'pending') return show(latest);
  }
}

/** How a transfer stands after the first wait for it. */
export const toProgress = (outcome: RelayOutcome): RelayProgress =>
  outcome.state === 'pending' ? { ...outcome, isLate: true } : outcome;
