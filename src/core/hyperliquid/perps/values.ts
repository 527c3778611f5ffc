import { isRecord, type UnknownRecord } from '@/core/records';
import { formatDateAs } from '@/platform/formats';

export type PerpsSide = 'long' | 'short';
export type PerpsProtectionType = 'takeProfit' | 'stopLoss';

/** The form of a symbol in keys: "BTC", "xyz:GOLD". Not for requests: the exchange knows "kPEPE", not "KPEPE". */
export function normalizeSymbol(symbol: string): string {
  const [first = '', coin] = symbol.split(':');
  return coin === undefined ? first.toUpperCase() : `${first.toLowerCase()}:${coin.toUpperCase()}`;
}

/** The side of the trade: closing a long position sells. */
export function parseSide(value: unknown): PerpsSide | undefined {
  if (typeof value !== 'string') return undefined;
  const text = value.toLowerCase();
  if (text.includes('close long')) return 'short';
  if (text.includes('close short')) return 'long';
  if (/^b|buy|long/.test(text)) return 'long';
  if (/^s|sell|short|ask/.test(text)) return 'short';
  return undefined;
}

/** A finite number, when the whole value is one. Null and blank text count as 0, as the exchange means them. */
export function normalizeNumber(value: unknown): number | undefined {
  const converts = value === null || ['number', 'string', 'boolean'].includes(typeof value);
  const number = converts ? Number(value) : Number.NaN;
  return Number.isFinite(number) ? number : undefined;
}

/** Orders name their trigger in one of three places, depending on whether they were sent or received. */
interface TriggerFields {
  orderType?: unknown;
  type?: unknown;
  tpsl?: unknown;
  triggerPx?: unknown;
  trigger?: unknown;
  t?: unknown;
  isPositionTpsl?: unknown;
  isTrigger?: unknown;
}

export function derivePerpsOrderProtectionType(order: TriggerFields): PerpsProtectionType | undefined {
  const orderType = foldText(order.orderType);
  const types = [orderType, foldText(order.type)];
  const tag = readTriggerField(order, 'tpsl').map(foldText).find(Boolean);
  if (tag === 'tp' || types.some((type) => type.includes('take profit'))) return 'takeProfit';
  if (tag === 'sl' || types.some((type) => type.includes('stop'))) return 'stopLoss';
  return order.isPositionTpsl === true && order.isTrigger === true ? 'takeProfit' : undefined;
}

export function derivePerpsOrderTriggerPrice(order: TriggerFields): number | undefined {
  return readTriggerField(order, 'triggerPx')
    .map(normalizeNumber)
    .find((price) => price !== undefined);
}

function readTriggerField(order: TriggerFields, field: 'tpsl' | 'triggerPx'): unknown[] {
  return [order[field], asRecord(order.trigger)[field], asRecord(asRecord(order.t).trigger)[field]];
}

const asRecord = (value: unknown): UnknownRecord => (isRecord(value) ? value : {});
const foldText = (value: unknown) => (typeof value === 'string' ? value.trim().toLowerCase() : '');

/** What went wrong with an action that either answers `success: false` or throws. */
export function extractErrorMessage(
  result: { success?: boolean; error?: string | null } | null | undefined,
  failed: boolean,
  error: { message?: string } | null | undefined,
  fallback: string,
): string | undefined {
  if (result?.success === false) return result.error || fallback;
  return failed ? error?.message || fallback : undefined;
}

const CLOCK = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const;

export function formatTimestamp(time: number | null | undefined, mode: 'time' | 'datetime' = 'time'): string {
  if (!time || !Number.isFinite(time)) return '--';
  return formatDateAs(
    time,
    mode === 'datetime' ? { month: 'short', day: 'numeric', ...CLOCK } : { ...CLOCK, second: '2-digit' },
  );
}

export function parseLiquidity(crossed: unknown): 'taker' | 'maker' | undefined {
  if (typeof crossed !== 'boolean') return undefined;
  return crossed ? 'taker' : 'maker';
}

interface PnlInput {
  side: PerpsSide;
  sizeAbs: number;
  entryPrice: number;
  currentPrice: number;
  marginUsed: number;
  unrealizedPnl?: number;
  /** A fraction: 0.05 is five per cent. */
  returnOnEquity?: number;
}

/** A position's profit at the live price, or as the exchange last reported it when there is no price. */
export function calculatePnl(position: PnlInput): { pnl: number; pnlPercent: number } {
  const { side, sizeAbs, entryPrice, currentPrice, marginUsed, unrealizedPnl = 0, returnOnEquity } = position;
  const reportedPercent = (returnOnEquity ?? (marginUsed === 0 ? 0 : unrealizedPnl / marginUsed)) * 100;
  const move = (side === 'long' ? currentPrice - entryPrice : entryPrice - currentPrice) * sizeAbs;
  if (!(currentPrice > 0 && entryPrice > 0 && Number.isFinite(move))) {
    return { pnl: unrealizedPnl, pnlPercent: reportedPercent };
  }
  return { pnl: move, pnlPercent: marginUsed > 0 ? (move / marginUsed) * 100 : reportedPercent };
}
