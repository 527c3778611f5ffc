import type { UnifiedOrderResult } from '@/core/trading/orders/unifiedOrder';
import type { PendingAssistantOrder, SettledOutcome } from './pendingOrder';
import { type AssistantTradeSelection, type TradeAnswers, withTradeAnswers } from './tradeComposer';
import { isPositiveDecimal } from './tradeGrammar';
import type { TradeInputs, TradeReview } from './tradeOrder';

/** What an open inline trade remembers. */

type TradeQuestion = 'amount' | 'mode' | 'limit';

export interface TradeReceipt {
  outcome: SettledOutcome;
  result: UnifiedOrderResult;
}

export interface TradeState {
  /** As the screen last gave it. A new one brings answers that were typed in the composer. */
  given: AssistantTradeSelection;
  /** With the answers that were given on the card. */
  selection: AssistantTradeSelection;
  step: 'collecting' | 'review' | 'complete' | 'pending';
  question: TradeQuestion;
  /** The two fields as they are typed; the price in cents. */
  amountText: string;
  limitText: string;
  /** Everything is answered. The review starts once there are live prices. */
  isReviewDue: boolean;
  isReviewing: boolean;
  isSubmitting: boolean;
  notice: string | null;
  /** The notice is about a quote: a new one may be better. */
  isQuoteMissing: boolean;
  /** Something was typed while an order was out. */
  hasIgnoredText: boolean;
  submissionError: { message: string; needsCash?: boolean } | null;
  review: TradeReview | null;
  receipt: TradeReceipt | null;
  pending: PendingAssistantOrder | null;
  /** The last order that this card saw to its end: a mark that still names it is out of date. */
  endedOrderId?: string;
}

/** Dollars, unless an amount came without saying what it counts. */
function withUsualUnit(selection: AssistantTradeSelection): AssistantTradeSelection {
  const { initialAmount, initialUnit } = selection;
  return initialUnit || initialAmount ? selection : { ...selection, initialUnit: 'value' };
}

function getQuestion(selection: AssistantTradeSelection): TradeQuestion {
  const { initialAmount, initialUnit, initialMode, initialLimitPrice } = selection;
  if (!initialAmount || !initialUnit) return 'amount';
  if (!initialMode) return 'mode';
  return initialMode === 'limit' && initialLimitPrice === undefined ? 'limit' : 'amount';
}

const writeCents = (price: number | undefined): string =>
  price === undefined ? '' : String(Number((price * 100).toFixed(4)));

/** Takes over a selection with all its answers. A review that is shown stays until the next one is there. */
function withSelection(state: TradeState, selection: AssistantTradeSelection): TradeState {
  const isComplete = selection.autoReview === true;
  return {
    ...state,
    selection,
    question: getQuestion(selection),
    amountText: selection.initialAmount ?? '',
    limitText: writeCents(selection.initialLimitPrice),
    step: isComplete && state.step === 'review' ? 'review' : 'collecting',
    isReviewDue: isComplete,
    // One that still runs is for other answers.
    isReviewing: false,
    notice: null,
    submissionError: null,
  };
}

export function openTrade(given: AssistantTradeSelection): TradeState {
  const empty: TradeState = {
    given,
    selection: given,
    step: 'collecting',
    question: 'amount',
    amountText: '',
    limitText: '',
    isReviewDue: false,
    isReviewing: false,
    isSubmitting: false,
    notice: null,
    isQuoteMissing: false,
    hasIgnoredText: false,
    submissionError: null,
    review: null,
    receipt: null,
    pending: null,
  };
  return withSelection(empty, withUsualUnit(given));
}

/** For a selection that the screen has changed. While an order is out, it changes nothing: or "$10" would buy twice. */
export function takeGiven(
  state: TradeState,
  given: AssistantTradeSelection,
  isOrderOut: boolean,
): TradeState {
  const { selection } = state;
  // The card's own answers, which the screen has kept.
  if (given === selection) return { ...state, given };
  if (isOrderOut) return { ...state, given, hasIgnoredText: true };
  const isSameTrade =
    given.conditionId === selection.conditionId && given.initialSide === selection.initialSide;
  if (!isSameTrade) return openTrade(given);
  return { ...withSelection(state, withUsualUnit(given)), given };
}

/** What stands in a field, if it is an amount. "5." is a 5 that is still being typed. */
export function readTyped(text: string): string | undefined {
  const typed = text.replace(/\.$/, '');
  return isPositiveDecimal(typed) ? typed : undefined;
}

/** An answer that was given on the card. */
export function answerTrade(state: TradeState, answers: Partial<TradeAnswers>): TradeState {
  const { initialAmount, initialUnit, initialMode, initialLimitPrice } = state.selection;
  const before = { initialAmount, initialUnit, initialMode, initialLimitPrice };
  return withSelection(state, withTradeAnswers(state.selection, { ...before, ...answers }));
}

export const readInputs = (selection: AssistantTradeSelection): TradeInputs => ({
  amount: Number(selection.initialAmount),
  unit: selection.initialUnit,
  mode: selection.initialMode,
  limitPrice: selection.initialLimitPrice,
});
