/*
 * Takes one inline buy from its answers to its receipt: it turns the selection into a reviewed
 * order, sends that after a confirm, and follows it until its fate is known. Once the answers are
 * complete and live prices are loaded, a review starts by itself. A confirm checks expiry, cash
 * and quote, may renew the review, and only then submits. Reviewing and sending are asynchronous,
 * so refs hold the newest outcome, selection and review number, and late review results are
 * measured against them. While an order is out, the card is locked against new answers.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { serverNow } from '@/core/serverClock';
import { noteOwner } from '@/core/session/owner';
import { useUnifiedTrading } from '@/core/trading/orders/useUnifiedTrading';
import { getOrderCeiling } from '@/features/trade/buy/pricing/purchaseCost';
import { refetchAfterOrder } from '@/features/trade/order/afterOrder';
import { describeFeeRoom } from '@/features/trade/order/feeRoom';
import { readOrderError } from '@/features/trade/order/sendOrder';
import { useIsJustShown } from '@/ui/gestures/useIsJustShown';
import { useTranslation } from '@/ui/language';
import type { PendingAssistantOrder } from './pendingOrder';
import {
  getDraftProblem,
  getShortfallMessage,
  isAsGood,
  isOvertaken,
  needsFreshQuote,
  prepareReview,
  previewTrade,
} from './reviewTrade';
import { runAlone, useIsOrderRunning } from './runningOrder';
import { submitTrade, type TradeSubmission } from './submitTrade';
import { tellNotSent, tellReviewed, tellTradeEnd } from './tellTrade';
import type { AssistantTradeSelection, TradeAnswers, TradeUnit } from './tradeComposer';
import { getAssistantTradeErrorMessage, requiresQuoteRefresh } from './tradeMessages';
import { isAffordable, isLimitPrice, orderCost, type TradeInputs, type TradeReview } from './tradeOrder';
import { answerTrade, openTrade, readInputs, readTyped, type TradeState, takeGiven } from './tradeState';
import { usePlacedOrder } from './usePlacedOrder';
import { needNamedMarket, useTradedOutcome } from './useTradedOutcome';

/**
 * The selection is compared by identity. A parent should hand back the very object it got from
 * onSelectionChange: an equal copy counts as new answers, which clears the notice and starts a
 * complete trade's review again.
 */
export interface InlineTradeOptions extends Pick<TradeSubmission, 'onSubmissionPending'> {
  selection: AssistantTradeSelection;
  /** The mark that the source of this trade has: the card then shows what became of that order, and sends none. */
  pendingOrder?: PendingAssistantOrder;
  /** What was answered on the card, so that the composer goes on from there. */
  onSelectionChange?: (selection: AssistantTradeSelection) => void;
  /** The order's fate is known. Without an id, it never came as far as to be reported as pending. */
  onSubmissionSettled?: (orderId: string | undefined) => void;
}

export type InlineTrade = ReturnType<typeof useInlineTrade>;

/** A buy inside the conversation: what is missing, the review, one order, and what became of it. */
export function useInlineTrade(options: InlineTradeOptions) {
  const {
    selection: given,
    pendingOrder,
    onSelectionChange,
    onSubmissionPending,
    onSubmissionSettled,
  } = options;
  const { t } = useTranslation();
  const [state, setState] = useState(() => openTrade(given));
  // Merges into the newest state, so a change that arrives after an await doesn't undo what
  // happened in between.
  const change = (changes: Partial<TradeState>) => setState((before) => ({ ...before, ...changes }));
  const { selection, review, isSubmitting } = state;
  const trading = useUnifiedTrading(selection.platform);
  const isOrderRunning = useIsOrderRunning();
  const isReviewNew = useIsJustShown(review);
  const outcome = useTradedOutcome(selection);

  const isMarked = pendingOrder !== undefined && pendingOrder.orderId !== state.endedOrderId;
  // A mark is left aside while this card is itself sending, and once it shows a receipt. Otherwise
  // the step would jump to pending in the middle of a submission, or hide the result.
  const marked = isMarked && !isSubmitting && state.step !== 'complete' ? pendingOrder : undefined;
  const pending = state.pending ?? marked;
  const step = pending ? 'pending' : state.step;
  const isLocked = isSubmitting || step === 'pending';
  // Set during render, so that React renders again before anything of the old selection is
  // painted. It can't loop: takeGiven stores the new selection as given in each of its branches.
  if (given !== state.given) setState(takeGiven(state, given, isLocked));

  // What is typed while an order is out is no answer: the composer goes on from the card's own.
  const restoreAnswers = useEffectEvent(() => onSelectionChange?.(selection));
  // Hands the card's own selection back to the parent. When that same object returns as given, the
  // two are equal and the effect rests.
  useEffect(() => {
    if (isLocked && given !== selection) restoreAnswers();
  }, [isLocked, given, selection]);

  // Serves both an order this card has sent and one known only by its mark. Clearing isReviewDue
  // matters: a review still due would start as soon as the lock is gone and replace the receipt.
  usePlacedOrder(pending, (order, settled, result) => {
    change({
      step: 'complete',
      receipt: { outcome: settled, result },
      pending: null,
      endedOrderId: order.orderId,
      isReviewDue: false,
      notice: null,
    });
    refetchAfterOrder(noteOwner());
    onSubmissionSettled?.(order.orderId);
  });

  // A review ends long after it began: it needs the prices of then, and counts only if nothing was changed since.
  const live = useRef({ outcome, selection });
  // Runs after every commit. An async function keeps the values of the render it began in, and
  // reads this ref for the current ones.
  useEffect(() => {
    live.current = { outcome, selection };
  });
  const latestReview = useRef(0);
  const isOpen = useRef(false);
  // Set to true in the effect and not just at the start, because React's strict mode runs the
  // cleanup once and then mounts again.
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  /** Gives nothing when there is no new review: then the one before stays. Of several at once, the latest counts. */
  async function requestReview(inputs: TradeInputs, isSilent = false): Promise<TradeReview | null> {
    const number = ++latestReview.current;
    const owner = noteOwner();
    // Three things can outdate a review: a later request, a changed selection, or another owner of
    // the session. A late result is then dropped without touching the state.
    const isLatest = () =>
      number === latestReview.current && live.current.selection === selection && owner.isCurrent();
    if (!isSilent) change({ notice: null, submissionError: null });
    const expired = getDraftProblem(selection);
    const prepared = expired ? { problem: expired } : prepareReview(inputs, live.current.outcome);
    if (!prepared.order) {
      const { problem: notice, isPriceMissing: isQuoteMissing = false } = prepared;
      // A limit price outside the range for this tick size brings the card to the limit question,
      // where it can be corrected.
      const isPriceWrong = inputs.mode === 'limit' && !isLimitPrice(inputs.limitPrice, outcome.tickSize);
      change({ notice, isQuoteMissing, isReviewing: false, ...(isPriceWrong && { question: 'limit' }) });
      return null;
    }
    const { order } = prepared;
    change({ isReviewing: true });
    try {
      // Comes before the preview, so nothing is put up for review while its market can't be named.
      // A failure here lands in the same catch as a failed preview.
      await needNamedMarket(selection.conditionId, live.current.outcome.tokenId);
      const next = await previewTrade({ order, inputs, outcome: live.current.outcome }, trading.previewOrder);
      if (!isLatest()) return null;
      change({ review: next, step: 'review', receipt: null, notice: null, isReviewing: false });
      if (!isSilent) tellReviewed(next);
      return next;
    } catch (error) {
      if (!isLatest()) return null;
      // A review without an expiry counts as 0, thus as expired. If a silent renewal fails while
      // the old quote has, say, five seconds left, nothing is said; after that, or when the person
      // asked for it, the notice appears.
      const isOldQuoteGood = (review?.preview?.expiresAtMs ?? 0) > serverNow();
      const fallback = isSilent
        ? t(
            'assistant.trade.refreshFailed',
            'Couldn’t refresh the live quote. Tap Refresh quote to try again.',
          )
        : t('assistant.trade.reviewFailed', 'Couldn’t build a live review. Try again with a new amount.');
      const notice = getAssistantTradeErrorMessage(error, fallback);
      change({ isReviewing: false, ...(!(isSilent && isOldQuoteGood) && { notice, isQuoteMissing: true }) });
      return null;
    }
  }

  const startDueReview = useEffectEvent(() => {
    // Cleared first, so that isReviewReady falls back to false and the next complete set of
    // answers can trigger the effect again.
    change({ isReviewDue: false });
    void requestReview(readInputs(selection));
  });
  const isReviewReady = state.isReviewDue && !outcome.isLoading && !isLocked;
  useEffect(() => {
    if (isReviewReady) startDueReview();
  }, [isReviewReady]);

  // Holds the review itself and not a flag: the effect below runs once for a review while it stays
  // overtaken, even if its renewal fails, and again for a new one that is overtaken too.
  const overtaken = step === 'review' && !isLocked && review && isOvertaken(review, outcome) ? review : null;
  const renewReview = useEffectEvent((old: TradeReview) => void requestReview(old.inputs, true));
  useEffect(() => {
    if (overtaken) renewReview(overtaken);
  }, [overtaken]);

  /** Sends the reviewed order, unless something has to be looked at first. */
  async function submit(confirmed: TradeReview): Promise<void> {
    let reviewed = confirmed;
    const owner = noteOwner();
    // The card may be closed before the sending ends. The message then goes out through
    // tellNotSent, but only if the session still has the same owner.
    const tell = (changes: Partial<TradeState>) => {
      if (isOpen.current) change(changes);
      else if (owner.isCurrent()) tellNotSent();
    };
    const refuse = (message: string, needsCash = false) => tell({ submissionError: { message, needsCash } });
    const { order, inputs } = reviewed;
    const expired = getDraftProblem(selection);
    if (expired) return refuse(expired);
    const { balance, accountId, price } = outcome;
    const cost = orderCost(order);
    /** The venue takes its fee on top. */
    const describeFeeRoomLeft = (error: unknown) => {
      const end = readOrderError(error);
      // Any other failure gives undefined, so that the caller falls back to the general error
      // message.
      if (end.kind !== 'failed' || end.cause !== 'balance' || balance === undefined) return undefined;
      return describeFeeRoom({ amount: cost, cash: balance, most: getOrderCeiling(balance, price) });
    };
    // With 12.5 shares at a limit of 0.40 the cost is 5 dollars: a balance of 4.99 is refused
    // here, while an unknown one passes.
    if (balance !== undefined && !isAffordable(cost, balance)) {
      return refuse(getShortfallMessage(cost, balance), true);
    }
    if (needsFreshQuote(reviewed) || isOvertaken(reviewed, live.current.outcome)) {
      const renewed = await requestReview(inputs, true);
      if (!renewed?.preview?.quoteId) {
        return refuse(
          t(
            'assistant.trade.quoteNotRefreshed',
            'The live quote could not be refreshed. Tap Refresh quote to try again.',
          ),
        );
      }
      // The renewed review is already on the card. If it is as good as the confirmed one, and the
      // market hasn't overtaken that, the order goes on without a second tap; otherwise the new
      // numbers need their own confirm.
      if (isOvertaken(confirmed, live.current.outcome) || !isAsGood(renewed, confirmed)) {
        const notice = t(
          'assistant.trade.quoteRefreshed',
          'The quote was refreshed with current market data. Review the updated numbers, then confirm again.',
        );
        return tell({ notice });
      }
      reviewed = renewed;
    }

    const { placeOrder } = trading;
    const end = await submitTrade({ review: reviewed, accountId, placeOrder, onSubmissionPending });
    if (end.kind === 'dropped') return;
    if (end.kind === 'pending') {
      // From here usePlacedOrder follows the order, and the pending step keeps the card locked
      // after isSubmitting ends.
      change({ step: 'pending', pending: end.order });
      return tellTradeEnd(reviewed, end, isOpen.current);
    }
    // Noted before the parent is told, so that a mark still naming this order can't bring the card
    // back to pending.
    change({ endedOrderId: end.orderId });
    if (end.kind === 'settled') {
      change({ step: 'complete', receipt: end });
      tellTradeEnd(reviewed, end, isOpen.current);
      return onSubmissionSettled?.(end.orderId);
    }
    onSubmissionSettled?.(end.orderId);
    if (!isOpen.current || !requiresQuoteRefresh(end.error)) {
      const fallback = t(
        'assistant.trade.notSubmitted',
        'The order was not submitted. Review it and try again.',
      );
      return refuse(describeFeeRoomLeft(end.error) ?? getAssistantTradeErrorMessage(end.error, fallback));
    }
    const notice = t(
      'assistant.trade.rebuilt',
      'The market moved before signing, so Nuvra rebuilt the review. Check the updated numbers and confirm again.',
    );
    // The notice is set after the review, which clears notices when it succeeds. If it fails, its
    // own notice stays.
    if (await requestReview(inputs)) change({ notice });
  }

  /** Keeps what was answered on the card, here and in the composer. */
  function keep(next: TradeState): void {
    // Replaces the whole state with one built from this render, unlike change, which merges.
    if (isLocked) return;
    setState(next);
    onSelectionChange?.(next.selection);
  }

  return {
    ...state,
    notice:
      isLocked && state.hasIgnoredText
        ? t(
            'assistant.trade.locked',
            'Your order is on its way, so nothing was changed. Wait until its result is known.',
          )
        : state.notice,
    step,
    pending,
    outcome,
    accountLabel: trading.tradingAccountLabel,
    isBusy: state.isReviewing || state.isReviewDue,
    /** Also while another card's order is on its way. */
    isPlacing: isSubmitting || isOrderRunning,
    /** The second tap of a double tap must not buy what the first has only brought up. */
    isReviewNew,
    setAmountText: (amountText: string) => change({ amountText }),
    setLimitText: (limitText: string) => change({ limitText }),
    // Bypasses answerTrade: the typed amount, the question and the step stay as they are, and no
    // review becomes due.
    setUnit: (initialUnit: TradeUnit) =>
      keep({ ...state, selection: { ...selection, initialUnit }, notice: null }),
    answer: (answers: Partial<TradeAnswers>) => keep(answerTrade(state, answers)),
    tell: (notice: string) => change({ notice, isQuoteMissing: false }),
    /** Back to the questions, with their answers. */
    edit(): void {
      if (!isLocked) change({ step: 'collecting', question: 'amount', notice: null, submissionError: null });
    },
    /** Builds the review anew: from what it shows, or else from the answers, with the amount as it is typed by now. */
    refresh(): void {
      if (isLocked) return;
      if (step === 'collecting') keep(answerTrade(state, { initialAmount: readTyped(state.amountText) }));
      else if (review) void requestReview(review.inputs);
    },
    async confirm(): Promise<void> {
      if (!review || step !== 'review' || isReviewNew || state.isReviewing || state.isReviewDue) return;
      await runAlone(async () => {
        change({ isSubmitting: true, submissionError: null, notice: null, hasIgnoredText: false });
        // The lock must also end when submit throws, or the card would stay unusable.
        await submit(review).finally(() => change({ isSubmitting: false }));
      });
    },
  };
}
