import { messageOf } from '@/core/errorMessage';
import { formatUsd } from '@/core/figures';
import { isRecord } from '@/core/records';
import {
  PolymarketSafeMigrationRequiredError,
  TradingSetupRequiredError,
} from '@/core/trading/orders/orderErrors';
import { MARKET_BUY_MINIMUM_VALUE_USD } from '@/core/trading/orders/unifiedOrder';
import { PredictionSelfExcludedError, tellPredictionSelfExclusion } from '@/core/trading/selfExclusion';
import { formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';
import type { TradeMode, TradeUnit } from './tradeComposer';

/** What an inline trade says about inputs, errors and previews. */

/** Forgives what binary fractions lose. */
const TOLERANCE = 1e-9;

const isPositive = (value: number | null | undefined): value is number =>
  value != null && Number.isFinite(value) && value > 0;

export function humanizeTradeMissingFields(fields: readonly string[] = []): string {
  const needsSize = fields.includes('amount') || fields.includes('sizeUnit');
  const phrases = [
    needsSize && t('assistant.trade.missing.amount', 'the amount (Value or Shares)'),
    fields.includes('side') && t('assistant.trade.missing.side', 'Buy direction'),
    fields.includes('orderStrategy') && t('assistant.trade.missing.mode', 'Buy now or Set a price'),
    fields.includes('limitPrice') && t('assistant.trade.missing.limitPrice', 'the limit price'),
  ].filter((phrase) => phrase !== false);
  const last = phrases.pop();
  if (last === undefined) return t('assistant.trade.missing.details', 'the missing details');
  if (phrases.length === 0) return last;
  return t('assistant.trade.missing.list', '{{first}} and {{last}}', { first: phrases.join(', '), last });
}

const marketMinimumMessage = () =>
  t('assistant.trade.marketMinimum', 'Market orders start at {{minimum}}.', {
    minimum: `$${MARKET_BUY_MINIMUM_VALUE_USD}`,
  });

interface OrderSize {
  mode: TradeMode;
  unit: TradeUnit;
  amount: number;
  /** The limit price, or what a share is expected to cost. */
  price: number;
  /** The market's smallest order, where it is known. */
  minimumLimitShares?: number;
  /** A limit order that reaches it fills at once. */
  bestAsk?: number;
}

/** Why the order is too small; null when it isn't, or when nobody can tell. */
export function assistantOrderMinimumMessage(order: OrderSize): string | null {
  const { mode, unit, amount, price, minimumLimitShares, bestAsk } = order;
  if (!isPositive(amount) || !isPositive(price)) return null;
  const value = unit === 'value' ? amount : amount * price;
  const isTooLittle = value + TOLERANCE < MARKET_BUY_MINIMUM_VALUE_USD;
  if (mode === 'market') return isTooLittle ? marketMinimumMessage() : null;
  if (isTooLittle && isPositive(bestAsk) && price >= bestAsk) {
    return t('assistant.trade.atOnceMinimum', 'Orders that fill at once start at {{minimum}}.', {
      minimum: `$${MARKET_BUY_MINIMUM_VALUE_USD}`,
    });
  }
  const shares = unit === 'shares' ? amount : amount / price;
  if (!isPositive(minimumLimitShares) || shares + TOLERANCE >= minimumLimitShares) return null;
  const facts = {
    minimum: formatNumber(minimumLimitShares),
    cost: formatUsd(minimumLimitShares * price),
  };
  return t(
    'assistant.trade.limitMinimum',
    'Limit orders require at least {{minimum}} shares, about {{cost}} at this price.',
    facts,
  );
}

const MAX_DEPTH = 4;

/** All that an error says, in itself and in what caused it. */
export function collectTradeErrorText(error: unknown, depth: number): string {
  if (depth > MAX_DEPTH) return '';
  if (typeof error === 'string') return error;
  const inner = (part: unknown) => collectTradeErrorText(part, depth + 1);
  const joined = (parts: readonly string[]) => parts.filter(Boolean).join(' ');
  if (error instanceof Error) return joined([error.message, inner(error.cause)]);
  if (!isRecord(error)) return '';
  return joined(
    ['message', 'reason', 'code', 'details', 'error', 'data', 'cause'].map((name) => inner(error[name])),
  );
}

const saysQuoteIsGone = (text: string) =>
  text.includes('quote') && (text.includes('changed') || text.includes('expired'));

export function getAssistantTradeErrorMessage(error: unknown, fallback: string): string {
  // The words of these are English in every language.
  if (error instanceof PredictionSelfExcludedError) return tellPredictionSelfExclusion(t);
  if (error instanceof TradingSetupRequiredError) {
    return getAssistantTradeErrorMessage(error.originalError, fallback);
  }
  if (error instanceof PolymarketSafeMigrationRequiredError) {
    return t('oldSafe.found', 'Old Polymarket Safe funds are still there.');
  }
  // Codes and causes say what has happened, but not to people.
  const text = collectTradeErrorText(error, 0).toLowerCase();
  if (text.includes('platform_creds_missing') || text.includes('platform auth required')) {
    return t(
      'assistant.trade.error.authorization',
      'Prediction trading needs a one-time secure authorization. Confirm again to continue setup.',
    );
  }
  if (saysQuoteIsGone(text)) {
    return t('assistant.trade.error.quote', 'The live quote changed. Refresh the review before signing.');
  }
  if (text.includes('trading restricted in your region') || text.includes('geoblock')) {
    return t('assistant.trade.error.region', 'Prediction trading isn’t available in your current region.');
  }
  return messageOf(error)?.trim() || fallback;
}

/** The order was refused only because its quote is old: a new review mends that. */
export function requiresQuoteRefresh(error: unknown): boolean {
  const text = collectTradeErrorText(error, 0).toLowerCase();
  return text.includes('refresh_execution_preview') || saysQuoteIsGone(text);
}

interface UnavailablePreview {
  /** In the backend's words. */
  reason: string | null;
  minimumShares?: number;
  minimumCost?: number;
}

/** Why a market order can't be executed now. */
export function assistantPreviewUnavailableMessage(preview: UnavailablePreview): string {
  const { reason, minimumShares, minimumCost } = preview;
  switch (reason) {
    case 'BELOW_MIN_ORDER_SIZE':
      return minimumSizeMessage(minimumShares, minimumCost);
    case 'NO_MARKETABLE_DEPTH':
      return t(
        'assistant.trade.preview.noDepth',
        'No shares are available within the protected price. Try a Limit order or refresh.',
      );
    case 'INSUFFICIENT_DEPTH':
      return t(
        'assistant.trade.preview.littleDepth',
        'There is not enough live depth for this amount. Try a smaller amount or a Limit order.',
      );
    case 'ORDERBOOK_UNAVAILABLE':
    case 'ORDERBOOK_ID_MISSING':
    case 'ORDERBOOK_STALE':
      return t(
        'assistant.trade.preview.noBook',
        'The live orderbook is not ready. Refresh in a moment or use a Limit order.',
      );
    case 'NON_IMMEDIATE_ORDER':
      return t(
        'assistant.trade.preview.notImmediate',
        'This order does not have an immediate execution preview.',
      );
    default:
      return t('assistant.trade.preview.none', 'An executable quote is not available for this order.');
  }
}

function minimumSizeMessage(minimumShares: number | undefined, minimumCost: number | undefined): string {
  if (!isPositive(minimumShares)) {
    return t('assistant.trade.preview.belowMinimum', 'This amount is below the market’s minimum order size.');
  }
  const minimum = formatNumber(minimumShares);
  return isPositive(minimumCost)
    ? t(
        'assistant.trade.preview.minimumWithCost',
        'This market requires at least {{minimum}} shares (about {{cost}} at the current ask).',
        { minimum, cost: formatUsd(minimumCost) },
      )
    : t('assistant.trade.preview.minimum', 'This market requires at least {{minimum}} shares.', { minimum });
}

/** A market order that the preview can't execute. Only the venue's smallest buy has words of its own. */
export const marketPreviewMessage = (preview: UnavailablePreview): string =>
  preview.reason === 'BELOW_MIN_ORDER_SIZE'
    ? marketMinimumMessage()
    : assistantPreviewUnavailableMessage(preview);
