import { createStore } from 'zustand';
import { BusyWalletError, isWalletBusy, repeatWhileBusy } from '@/core/chains/venue/busyWallet';
import { messageOf } from '@/core/errorMessage';
import { noteOwner } from '@/core/session/owner';
import { inEnglish, type Translate } from '@/core/translate';
import { createIdempotencyKey } from '../../idempotency';
import type {
  LinkedPredictionAccount,
  PredictionTransfer,
  PredictionTransferPreparation,
} from '../linkedAccountRecords';
import { MANAGED_ACCOUNT_ID } from '../linkedAccountStore';
import type { TransferRequest } from '../linkedPredictionAccountsApi';
import { hearOfMove, isMoveOver, type MoveOutcome, refreshCash, showMove } from './followMoves';
import { dropMove, keepMove } from './openMoves';
import { submitMove } from './submitMove';
import {
  getTransferSubmissionErrorDisposition,
  isTransferPreparationExpired,
  shouldPollPredictionTransfer,
} from './transferRules';
import { transferSourceOf } from './transferSource';

interface TransferReview extends TransferRequest {
  preparation: PredictionTransferPreparation;
  /** Every submit of this preparation carries the same key and signature, so the backend knows it as the same. */
  key: string;
  signature?: string;
}

export interface TransferState {
  step: 'edit' | 'review' | 'submitting' | 'result';
  isPreparing: boolean;
  review: TransferReview | null;
  transfer: PredictionTransfer | null;
  error: string | null;
  /**
   * Set when the cash may have moved. There is then no way back to the amount. "unconfirmed" can be asked about
   * again; "locked" cannot.
   */
  doubt: 'unconfirmed' | 'locked' | null;
}

const FOLLOW_READS = 10;
const FOLLOW_WAIT_MS = 2000;

const editing: TransferState = {
  step: 'edit',
  isPreparing: false,
  review: null,
  transfer: null,
  error: null,
  doubt: null,
};

/**
 * One move of cash out of an account (null is the managed one), from the amount to the result. It belongs to whoever
 * is signed in when it is made, and stands still once they have gone.
 */
export function createTransferFlow(
  userId: string,
  account: LinkedPredictionAccount | null,
  t: Translate = inEnglish,
) {
  const owner = noteOwner();
  const source = transferSourceOf(userId, account);
  const sourceId = account?.accountId ?? MANAGED_ACCOUNT_ID;
  const store = createStore<TransferState>(() => editing);
  let leave = () => {};
  const set = (change: Partial<TransferState>) => {
    if (owner.isCurrent()) store.setState(change);
  };
  const describeExpired = () =>
    t('accountTransfer.error.expired', 'The transfer review expired. Review it again.');
  const reasonOf = (error: unknown) =>
    messageOf(error) ?? t('accountTransfer.error.failed', 'Transfer failed.');

  async function prepare(request: TransferRequest): Promise<void> {
    const { step, isPreparing } = store.getState();
    if (step !== 'edit' || isPreparing || !owner.isCurrent()) return;
    set({ ...editing, isPreparing: true });
    try {
      const preparation = await source.prepare(request);
      const key = createIdempotencyKey(source.keyPrefix);
      set({ ...editing, step: 'review', review: { ...request, preparation, key } });
    } catch (error) {
      set({
        ...editing,
        error: messageOf(error) ?? t('accountTransfer.error.review', 'Transfer review failed.'),
      });
    }
  }

  function edit(): void {
    const { step, doubt } = store.getState();
    if (step === 'review' && !doubt) set(editing);
  }

  /** Settles with the backend's answer; following the transfer goes on by itself. */
  async function submit(): Promise<void> {
    const { step, review, doubt } = store.getState();
    if (step !== 'review' || !review || doubt === 'locked' || !owner.isCurrent()) return;
    // One that has left may have been made in time, and must not be reviewed anew.
    if (!doubt && isTransferPreparationExpired(review.preparation)) {
      return set({ ...editing, error: describeExpired() });
    }
    set({ step: 'submitting', error: null });
    let next = review;
    const attempt = async () => {
      try {
        await submitReview(next, doubt);
      } catch (busy) {
        // What was signed has lost its number to another transaction of the account.
        const { destinationAccountId, amountRaw } = next;
        const request = { destinationAccountId, amountRaw };
        const preparation = await owner.settle(source.prepare(request));
        next = { ...request, preparation, key: createIdempotencyKey(source.keyPrefix) };
        throw busy;
      }
    };
    try {
      // Whoever has linked an account unlocks its key for each signature.
      await (account ? attempt() : repeatWhileBusy(attempt));
    } catch (error) {
      const told = isWalletBusy(error) ? new BusyWalletError(error) : error;
      set({ step: 'review', review: next, error: reasonOf(told) });
    }
  }

  /** Fails only while the account is busy, and nothing of it has moved. */
  async function submitReview(review: TransferReview, doubt: TransferState['doubt']): Promise<void> {
    leave();
    leave = showMove(review.key, hear);
    const { key, preparation, destinationAccountId: destinationId, amountRaw } = review;
    const { preparationId, expiresAt } = preparation;
    let signature: string;
    try {
      signature = review.signature ?? (await owner.settle(sign(review)));
      keepMove({ sourceId, destinationId, amountRaw, preparationId, signature, key, expiresAt });
    } catch (error) {
      return set({ step: 'review', error: messageOf(error) ?? t('relay.notSent', 'Nothing was sent') });
    }
    set({ review: { ...review, signature } });
    const send = async () => {
      owner.assertCurrent();
      return source.submit({ preparationId, signature }, key);
    };
    try {
      const transfer = await owner.settle(doubt ? send() : submitMove(send));
      hearOfMove(key, transfer);
      void follow(key, transfer);
    } catch (error) {
      // Somebody else has heard meanwhile how it ended.
      if (store.getState().step !== 'submitting') return;
      if (!doubt && owner.isCurrent() && isWalletBusy(error)) {
        dropMove(key);
        throw error;
      }
      const failure = afterFailure(error, doubt !== null, isMoveOver(preparation));
      set(failure);
      if (!failure.doubt && owner.isCurrent()) dropMove(key);
    }
    if (owner.isCurrent()) refreshCash();
  }

  async function sign({ preparation, ...request }: TransferReview): Promise<string> {
    const signature = await source.sign(preparation.signingPayload, request);
    if (signature) return signature;
    throw new Error(
      t('accountTransfer.error.unsupported', 'This account action is not supported on this device.'),
    );
  }

  function afterFailure(error: unknown, hasLeftBefore: boolean, isOver: boolean): Partial<TransferState> {
    const disposition = getTransferSubmissionErrorDisposition(error);
    if (disposition === 'ambiguous') return { step: 'review', doubt: 'locked', error: reasonOf(error) };
    if (disposition === 'expired' && (isOver || !hasLeftBefore)) {
      return { ...editing, error: reasonOf(error) };
    }
    if (disposition === 'retryable' && !hasLeftBefore) return { step: 'review', error: reasonOf(error) };
    // The refusal of a second submit says nothing about the first.
    const advice = t(
      'accountTransfer.unconfirmed.body',
      'This transfer is not confirmed yet and may have gone through. Checking again never moves the cash twice.',
    );
    return { step: 'review', doubt: 'unconfirmed', error: advice };
  }

  function hear(outcome: MoveOutcome): void {
    if (outcome === 'not made') set({ ...editing, error: describeExpired() });
    else set({ step: 'result', transfer: outcome, doubt: null, error: null });
  }

  async function follow(key: string, { transferId, status }: PredictionTransfer): Promise<void> {
    if (!shouldPollPredictionTransfer(status)) return;
    for (let reads = 0; reads < FOLLOW_READS; reads++) {
      await new Promise((resolve) => setTimeout(resolve, FOLLOW_WAIT_MS));
      if (!owner.isCurrent()) return;
      const transfer = await source.read(transferId).catch(() => undefined);
      if (transfer?.transferId !== transferId || !owner.isCurrent()) continue;
      hearOfMove(key, transfer);
      if (!shouldPollPredictionTransfer(transfer.status)) return;
    }
  }

  return {
    store,
    prepare,
    edit,
    submit,
    /** For when its sheet closes. What is not told by then is told by a toast. */
    leave: () => leave(),
  };
}
