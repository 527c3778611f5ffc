import type {
  AssistantActionDraftArtifact,
  AssistantMarketArtifact,
} from '@/core/predictions/assistant/assistantRecords';
import { isPositiveDecimal, readTradeAnswer } from './tradeGrammar';

/** A trade that was opened from an answer, with what the person has said about it so far. */

export type TradeSide = 'YES' | 'NO';
export type TradeUnit = 'value' | 'shares';
export type TradeMode = 'market' | 'limit';

export interface AssistantTradeSelection {
  title: string;
  imageUrl?: string;
  platform: string;
  unifiedMarketId: string;
  conditionId: string;
  /** The tokens of the market's first and second outcome, whatever those are called. */
  yesTokenId: string;
  noTokenId: string;
  /** As the answer had it; an order never uses it. */
  yesPrice?: number | null;
  /** What is bought. */
  initialSide: TradeSide;
  acceptingOrders: boolean;
  /** A positive decimal, as it was typed. */
  initialAmount?: string;
  /** What the amount counts: dollars or shares. */
  initialUnit?: TradeUnit;
  initialMode?: TradeMode;
  initialLimitPrice?: number;
  /** Nothing is missing: the review can follow at once. */
  autoReview?: boolean;
  missingFields?: string[];
  /** When the draft that it came from lapses. */
  expiresAt?: string;
}

/** For an outcome button; null when the market cannot be traded. */
export function selectionFromMarket(
  market: AssistantMarketArtifact,
  side: TradeSide,
): AssistantTradeSelection | null {
  const yes = market.outcomes.find(({ outcomeIndex }) => outcomeIndex === 0);
  const no = market.outcomes.find(({ outcomeIndex }) => outcomeIndex === 1);
  const conditionId = yes?.conditionId ?? no?.conditionId ?? market.conditionId;
  const isOpen = market.platform === 'polymarket' && market.status === 'open' && market.acceptingOrders;
  if (!isOpen || !conditionId || !yes?.outcomeTokenId || !no?.outcomeTokenId) return null;
  return {
    title: market.title,
    imageUrl: market.imageUrl ?? undefined,
    platform: 'polymarket',
    unifiedMarketId: market.unifiedMarketId,
    conditionId,
    yesTokenId: yes.outcomeTokenId,
    noTokenId: no.outcomeTokenId,
    yesPrice: yes.price,
    initialSide: side,
    acceptingOrders: true,
  };
}

/** For a trade that the assistant prepared; null when it cannot be opened. */
export function selectionFromDraft(draft: AssistantActionDraftArtifact): AssistantTradeSelection | null {
  const { platform, unifiedMarketId, conditionId, outcomeTokenId, ...payload } = draft.payload;
  const { oppositeOutcomeTokenId, eventTitle, outcomeSide, readiness, indicativePrice } = payload;
  if (draft.action !== 'review_prediction_trade' || platform !== 'polymarket') return null;
  if (payload.side !== 'BUY' || !payload.acceptingOrders || readiness === 'unavailable') return null;
  if (!unifiedMarketId || !conditionId || !outcomeTokenId || !oppositeOutcomeTokenId) return null;
  if (!eventTitle || !outcomeSide) return null;

  const amount = payload.amount?.trim() ?? '';
  const initialAmount = isPositiveDecimal(amount) ? amount : undefined;
  const initialLimitPrice = payload.limitPrice ?? undefined;
  const isPriced =
    payload.orderStrategy === 'MARKET' ||
    (payload.orderStrategy === 'LIMIT' && initialLimitPrice !== undefined);
  const isComplete = initialAmount !== undefined && Boolean(payload.sizeUnit) && isPriced;
  if (!readiness && !isComplete) return null;

  const isYes = outcomeSide === 'YES';
  return {
    title: eventTitle,
    imageUrl: payload.imageUrl ?? undefined,
    platform: 'polymarket',
    unifiedMarketId,
    conditionId,
    yesTokenId: isYes ? outcomeTokenId : oppositeOutcomeTokenId,
    noTokenId: isYes ? oppositeOutcomeTokenId : outcomeTokenId,
    yesPrice: indicativePrice == null ? null : isYes ? indicativePrice : 1 - indicativePrice,
    initialSide: outcomeSide,
    acceptingOrders: true,
    initialAmount,
    initialUnit: payload.sizeUnit ? UNITS[payload.sizeUnit] : undefined,
    initialMode: payload.orderStrategy ? MODES[payload.orderStrategy] : undefined,
    initialLimitPrice,
    autoReview: readiness === 'ready' && isComplete,
    missingFields: payload.missingFields ?? undefined,
    expiresAt: draft.expiresAt,
  };
}

const UNITS = { VALUE: 'value', SHARES: 'shares' } as const;
const MODES = { MARKET: 'market', LIMIT: 'limit' } as const;

/**
 * Adds what a typed sentence says about the open trade. Null when it says nothing about it, or names the other side:
 * then it is a question for the assistant.
 */
export function applyTradeComposerInput(
  selection: AssistantTradeSelection,
  text: string,
): AssistantTradeSelection | null {
  const answer = readTradeAnswer(text);
  if (!answer || (answer.side && answer.side !== selection.initialSide)) return null;
  return withTradeAnswers(selection, {
    initialAmount: answer.amount ?? selection.initialAmount,
    initialUnit: answer.unit ?? selection.initialUnit,
    initialMode: answer.mode ?? selection.initialMode,
    initialLimitPrice: answer.limitPrice ?? selection.initialLimitPrice,
  });
}

export type TradeAnswers = Pick<
  AssistantTradeSelection,
  'initialAmount' | 'initialUnit' | 'initialMode' | 'initialLimitPrice'
>;

/** The selection with these answers in place of its own, and what is still missing then. */
export function withTradeAnswers(
  selection: AssistantTradeSelection,
  answers: TradeAnswers,
): AssistantTradeSelection {
  const { initialAmount, initialUnit, initialMode } = answers;
  const initialLimitPrice = initialMode === 'limit' ? answers.initialLimitPrice : undefined;
  const missingFields = [
    ...(initialAmount ? [] : ['amount']),
    ...(initialUnit ? [] : ['sizeUnit']),
    ...(initialMode ? [] : ['orderStrategy']),
    ...(initialMode === 'limit' && initialLimitPrice === undefined ? ['limitPrice'] : []),
  ];
  return {
    ...selection,
    ...answers,
    initialLimitPrice,
    missingFields,
    autoReview: missingFields.length === 0,
  };
}
