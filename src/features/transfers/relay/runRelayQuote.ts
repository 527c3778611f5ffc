import type { NoteLeaving } from '@/core/chains/sendTrace';
import { messageOf } from '@/core/errorMessage';
import { isRecord, readText } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { noteOwner, OwnerChangedError, type WorkOwner } from '@/core/session/owner';
import { isMPCAuthExpiredError, MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { reviewRelaySteps } from '@/core/wallet/secure/relay/reviewRelaySteps';
import type { RelayStepItem } from '@/core/wallet/secure/relaySteps';
import { secureRelayService } from '@/core/wallet/secure/secureRelayService';
import type { Reviewed } from '@/core/wallet/signing/review';
import { t } from '@/ui/language';
import { checkRelayQuote, isRelayQuoteFresh, toPayment } from './checkRelayQuote';
import { followRelayTransfer, type RelayFollowing } from './followRelayTransfer';
import type { RelayOutcome, SentRelayTransfer } from './relayOutcome';
import { getRelayRequestId, listRelayItems } from './relayQuoteSteps';
import type { RelayQuote, RelayQuoteRequest } from './relayRecords';
import { openUnsettledTransfers, type TransferLabel } from './unsettledTransfers';
import { describeNeverPaid } from './whyNeverPaid';
import { whyNotSent } from './whyNotSent';

/** With the outcome "unknown" the money may have left. */
export type RelayPayment =
  { success: true; txHash: string } | { success: false; error: string; outcome?: 'unknown'; txHash?: string };

/** What a payment has written down. When that fails, nothing may leave. */
export interface PaymentNotes {
  /** For a payment that gets a request id of its own, before it is signed. */
  nameRequest: (requestId: string | undefined) => Promise<void>;
  /** Once it is signed, before it can leave. */
  noteLeaving: NoteLeaving;
}

export interface RelayRun extends RelayFollowing {
  quote: RelayQuote;
  /** What the person wants at this moment. A quote for anything else, or an old one, sends nothing. */
  request: RelayQuoteRequest;
  /**
   * Who remembers the transfer until Relay's last word. "device": the same transfer is then followed, never sent
   * again, also after a restart. Or the caller has a record of its own, written before this and asked first, and notes
   * there that the money may have left.
   */
  rememberedBy: 'device' | { noteLeaving: NoteLeaving };
  /** Remembered with the transfer. */
  label?: TransferLabel;
  /** Gets the account ready to pay, and gives the quote that then counts. What it throws means that nothing was sent. */
  prepare?: () => Promise<RelayQuote>;
  /**
   * Pays in another way than by doing the quote's steps with the wallet (`payFromPolymarket`).
   */
  pay?: (notes: PaymentNotes) => Promise<RelayPayment>;
  /** Told once, as soon as money may have left and before Relay is asked about it. */
  onSent?: (sent: SentRelayTransfer) => void;
}

/** Whose transfer is being signed and sent now, and since when. */
let sender: { owner: WorkOwner; startedAt: number } | undefined;
/** One that takes longer holds up nobody else: it is remembered, and the same can't be sent again. */
const MOST_SENDING_MS = 60_000;

/**
 * Checks a quote, does what it asks, each thing once, and follows the money to Relay's last word. Only one transfer is
 * sent at a time. An expired wallet session (`MPCAuthExpiredError`) is thrown when nothing has been sent; a change of
 * person (`OwnerChangedError`) always.
 */
export async function runRelayQuote(run: RelayRun): Promise<RelayOutcome> {
  if (sender?.owner.isCurrent() && Date.now() - sender.startedAt < MOST_SENDING_MS) {
    return notSent(t('relay.busy', 'Another transfer is being sent. Wait until it has left.'));
  }
  const owner = noteOwner();
  const memory = run.rememberedBy === 'device' ? openUnsettledTransfers() : undefined;
  const own = { owner, startedAt: Date.now() };
  sender = own;
  let sent: SentRelayTransfer | NotSent;
  try {
    sent = await owner.settle(sendOnce(run, memory, owner));
  } finally {
    if (sender === own) sender = undefined;
  }
  if ('error' in sent) return sent;
  run.onSent?.(sent);
  return memory ? memory.settle(run.request, sent, run) : followRelayTransfer(sent, run);
}

type Memory = ReturnType<typeof openUnsettledTransfers>;
type NotSent = Extract<RelayOutcome, { state: 'not-sent' }>;

const notSent = (error: string): NotSent => ({ state: 'not-sent', error });

/** Whoever asks for the same again may not have heard that the first one has arrived. */
const describeArrivedBefore = () =>
  t(
    'relay.arrivedBefore',
    'Your earlier transfer of this amount has arrived. Nothing was sent again. Confirm once more only to send the same again.',
  );

/** What has become of the same transfer, if one was under way. */
async function findEarlier(
  request: RelayQuoteRequest,
  memory: Memory | undefined,
): Promise<SentRelayTransfer | NotSent | undefined> {
  const earlier = await memory?.lookUpSame(request);
  // What the chain has undone is sent anew.
  if (!earlier || earlier.outcome.state === 'not-sent') return undefined;
  const { requestId, txHashes, startedAt } = earlier.transfer;
  if (earlier.outcome.state !== 'delivered') return { requestId, txHashes, startedAt, isEarlier: true };
  await memory?.forget(request, requestId);
  return notSent(describeArrivedBefore());
}

async function getReady({ quote, prepare }: RelayRun): Promise<RelayQuote | NotSent> {
  try {
    return (await prepare?.()) ?? quote;
  } catch (error) {
    if (isMPCAuthExpiredError(error) || error instanceof OwnerChangedError) throw error;
    return notSent(messageOf(error) ?? t('relay.notPrepared', 'The transfer could not be prepared.'));
  }
}

async function sendOnce(
  run: RelayRun,
  memory: Memory | undefined,
  owner: WorkOwner,
): Promise<SentRelayTransfer | NotSent> {
  const { request, rememberedBy, pay, label } = run;
  const earlier = await findEarlier(request, memory).catch(() => notSent(describeUnsaved()));
  if (earlier) return earlier;
  // Not before: while the account is made ready, an earlier one can end, and the person has not read it at their slide.
  const quote = await owner.settle(getReady(run));
  if ('error' in quote) return quote;
  let requestId = getRelayRequestId(quote);
  let steps: readonly Reviewed<RelayStepItem>[] = [];
  try {
    const refusal = whyRefused(quote, request);
    if (refusal) return notSent(refusal);
    const compared = pay ? [] : await compareSteps(quote, request);
    if ('error' in compared) return compared;
    steps = compared;
    await memory?.remember(request, { requestId, txHashes: [] }, label);
  } catch {
    return notSent(describeUnsaved());
  }
  owner.assertCurrent();
  const nameRequest = async (id: string | undefined) => {
    await memory?.remember(request, { requestId: id, txHashes: [] }, label);
    requestId = id;
  };
  let mayHaveLeft = false;
  const noteLeaving = async () => {
    if (mayHaveLeft) return;
    if (rememberedBy !== 'device') await rememberedBy.noteLeaving();
    else {
      await memory?.noteLeaving(request, requestId).catch(() => {
        throw new Error(describeUnsaved());
      });
    }
    mayHaveLeft = true;
  };
  let paid: string[] | NotSent;
  let expired: MPCAuthExpiredError | undefined;
  try {
    paid = pay
      ? readPayment(await pay({ nameRequest, noteLeaving }))
      : await doSteps(steps, request.originChainId, owner, noteLeaving);
  } catch (error) {
    if (error instanceof OwnerChangedError) throw error;
    if (error instanceof MPCAuthExpiredError) expired = error;
    // Nobody knows how far it came, but nothing leaves before that is noted.
    paid = mayHaveLeft ? [] : notSent(whyNotSent(error));
  }
  if ('error' in paid) {
    await memory?.forget(request, requestId).catch(() => undefined);
    if (expired) throw expired;
    return paid;
  }
  const sent = { requestId, txHashes: paid, startedAt: serverNow() };
  await memory?.remember(request, sent, label, false).catch(() => undefined);
  return sent;
}

const describeUnsaved = () =>
  t('relay.notSaved', 'Your device could not save this transfer, so nothing was sent.');

function whyRefused(quote: RelayQuote, request: RelayQuoteRequest): string | undefined {
  if (!isRelayQuoteFresh(quote)) {
    return t('relay.oldQuote', 'This quote has expired. Refresh it and try again.');
  }
  const check = checkRelayQuote(quote, request);
  return check.valid ? undefined : check.message;
}

/** The quote's steps, after a look at all of them together. */
async function compareSteps(
  quote: RelayQuote,
  request: RelayQuoteRequest,
): Promise<readonly Reviewed<RelayStepItem>[] | NotSent> {
  try {
    return await reviewRelaySteps(listRelayItems(quote), toPayment(quote, request));
  } catch (error) {
    return notSent(whyNotSent(error));
  }
}

function readPayment(payment: RelayPayment): string[] | NotSent {
  if (payment.success) return [payment.txHash];
  if (payment.outcome !== 'unknown') return notSent(whyNotSent(payment.error, describeNeverPaid()));
  return payment.txHash ? [payment.txHash] : [];
}

/** Stops at the first step that is not a proven success. Gives the payments' hashes once money may have left. */
async function doSteps(
  steps: readonly Reviewed<RelayStepItem>[],
  originChainId: number,
  owner: WorkOwner,
  noteLeaving: NoteLeaving,
): Promise<string[] | NotSent> {
  const txHashes: string[] = [];
  let mayHavePaid = false;
  for (const step of steps) {
    const isPayment = movesMoney(step.request);
    let result: Awaited<ReturnType<typeof secureRelayService.executeRelayStep>>;
    try {
      result = await owner.settle(
        secureRelayService.executeRelayStep(step, originChainId, isPayment ? noteLeaving : undefined),
      );
    } catch (error) {
      if (mayHavePaid && error instanceof MPCAuthExpiredError) break;
      throw error;
    }
    if (isPayment && (result.success || result.broadcast)) {
      mayHavePaid = true;
      if (result.txHash) txHashes.push(result.txHash);
    }
    if (result.success) continue;
    if (mayHavePaid) break;
    return notSent(whyNotSent(result.error));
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
