import { messageOf } from '@/core/errorMessage';
import { isRecord, readText } from '@/core/records';
import { noteOwner, OwnerChangedError, type WorkOwner } from '@/core/session/owner';
import { MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import type { RelayStepItem } from '@/core/wallet/secure/relaySteps';
import { secureRelayService } from '@/core/wallet/secure/secureRelayService';
import { getRelayRequestId } from '@/features/send/relayQuoteSteps';
import { t } from '@/ui/language';
import { checkRelayQuote, isRelayQuoteFresh } from './checkRelayQuote';
import { followRelayTransfer, type RelayFollowing } from './followRelayTransfer';
import type { RelayOutcome, SentRelayTransfer } from './relayOutcome';
import type { RelayQuote, RelayQuoteRequest } from './relayRecords';
import { openUnsettledTransfers } from './unsettledTransfers';

/** With the outcome "unknown" the money may have left. */
export type RelayPayment =
  { success: true; txHash: string } | { success: false; error: string; outcome?: 'unknown'; txHash?: string };

export interface RelayRun extends RelayFollowing {
  quote: RelayQuote;
  /** What the person wants at this moment. A quote for anything else, or an old one, sends nothing. */
  request: RelayQuoteRequest;
  /**
   * Who remembers the transfer until Relay's last word. "device": the same transfer is then followed, never sent
   * again, also after a restart. "caller": the caller has a record of its own, written before this and asked first.
   */
  rememberedBy: 'device' | 'caller';
  /**
   * Pays in another way than by doing the quote's steps with the wallet (`payFromPolymarket`). A payment that gets a
   * request id of its own tells it before the money leaves.
   */
  pay?: (nameRequest: (requestId: string | undefined) => Promise<void>) => Promise<RelayPayment>;
  /** Told once, as soon as money may have left and before Relay is asked about it. */
  onSent?: (sent: SentRelayTransfer) => void;
}

/** Whose transfer is being signed and sent now. */
let sender: WorkOwner | undefined;

/**
 * Checks a quote, does what it asks, each thing once, and follows the money to Relay's last word. Only one transfer is
 * sent at a time. An expired wallet session (`MPCAuthExpiredError`) is thrown when nothing has been sent; a change of
 * person (`OwnerChangedError`) always.
 */
export async function runRelayQuote(run: RelayRun): Promise<RelayOutcome> {
  if (sender?.isCurrent()) {
    return notSent(t('relay.busy', 'Another transfer is being sent. Wait until it has left.'));
  }
  const owner = noteOwner();
  const memory = run.rememberedBy === 'device' ? openUnsettledTransfers() : undefined;
  sender = owner;
  let sent: SentRelayTransfer | NotSent;
  try {
    sent = await owner.settle(sendOnce(run, memory, owner));
  } finally {
    if (sender === owner) sender = undefined;
  }
  if ('error' in sent) return sent;
  run.onSent?.(sent);
  return memory ? memory.settle(run.request, sent, run) : followRelayTransfer(sent, run);
}

type Memory = ReturnType<typeof openUnsettledTransfers>;
type NotSent = Extract<RelayOutcome, { state: 'not-sent' }>;

const notSent = (error: string): NotSent => ({ state: 'not-sent', error });

async function sendOnce(
  { quote, request, pay }: RelayRun,
  memory: Memory | undefined,
  owner: WorkOwner,
): Promise<SentRelayTransfer | NotSent> {
  let requestId = getRelayRequestId(quote);
  try {
    const earlier = await memory?.findSame(request);
    if (earlier) return earlier;
    const refusal = whyRefused(quote, request);
    if (refusal) return notSent(refusal);
    await memory?.remember(request, { requestId, txHashes: [] });
  } catch {
    return notSent(t('relay.notSaved', 'Your device could not save this transfer, so nothing was sent.'));
  }
  owner.assertCurrent();
  const nameRequest = async (id: string | undefined) => {
    await memory?.remember(request, { requestId: id, txHashes: [] });
    requestId = id;
  };
  const forget = () => memory?.forget(request).catch(() => undefined);
  let paid: string[] | NotSent;
  try {
    paid = pay ? readPayment(await pay(nameRequest)) : await doSteps(quote, request.originChainId, owner);
  } catch (error) {
    if (error instanceof OwnerChangedError) throw error;
    // Nobody knows how far it came.
    if (!(error instanceof MPCAuthExpiredError)) return { requestId, txHashes: [] };
    await forget();
    throw error;
  }
  if ('error' in paid) {
    await forget();
    return paid;
  }
  const sent = { requestId, txHashes: paid };
  await memory?.remember(request, sent).catch(() => undefined);
  return sent;
}

function whyRefused(quote: RelayQuote, request: RelayQuoteRequest): string | undefined {
  if (!isRelayQuoteFresh(quote)) {
    return t('relay.oldQuote', 'This quote has expired. Refresh it and try again.');
  }
  const check = checkRelayQuote(quote, request);
  return check.valid ? undefined : check.message;
}

function readPayment(payment: RelayPayment): string[] | NotSent {
  if (payment.success) return [payment.txHash];
  if (payment.outcome !== 'unknown') return notSent(payment.error);
  return payment.txHash ? [payment.txHash] : [];
}

/** Stops at the first step that is not a proven success. Gives the payments' hashes once money may have left. */
async function doSteps(
  { steps }: RelayQuote,
  originChainId: number,
  owner: WorkOwner,
): Promise<string[] | NotSent> {
  const items = steps.flatMap((step) => step.items).filter(({ data }) => data);
  const txHashes: string[] = [];
  let mayHavePaid = false;
  for (const item of items) {
    let result: Awaited<ReturnType<typeof secureRelayService.executeRelayStep>>;
    try {
      result = await owner.settle(secureRelayService.executeRelayStep(item, originChainId));
    } catch (error) {
      if (mayHavePaid && error instanceof MPCAuthExpiredError) break;
      throw error;
    }
    if (movesMoney(item) && (result.success || result.broadcast)) {
      mayHavePaid = true;
      if (result.txHash) txHashes.push(result.txHash);
    }
    if (result.success) continue;
    if (mayHavePaid) break;
    return notSent(messageOf(result.error) ?? t('relay.transactionFailed', 'Transaction failed'));
  }
  return mayHavePaid ? txHashes : notSent(t('relay.emptyQuote', 'The quote has nothing to send.'));
}

/** The selector of the call by which an owner lets a contract take their tokens. */
const APPROVE = '0x095ea7b3';

/** Approvals, and what is only signed for Relay, let the money go but do not send it. */
function movesMoney({ data }: RelayStepItem): boolean {
  if (!isRecord(data)) return true;
  const isAuthorization = Boolean(data.sign && data.post);
  return !isAuthorization && !readText(data.data)?.toLowerCase().startsWith(APPROVE);
}
