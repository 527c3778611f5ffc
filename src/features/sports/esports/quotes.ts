import { formatTenthCents } from '@/core/figures';
import { isRecord, parseNumeric } from '@/core/records';
import type { SportsMarket } from '@/core/sports/hubGame';
import { isOpenPrice } from '@/core/sports/moneyline';
import { formatNumber } from '@/platform/formats';

/** What one share of an outcome costs, as somebody has seen it. */
export interface EsportsQuote {
  /** Between 0 and 1; null when nobody sells. */
  price: number | null;
  observedAt: number;
}

/** Nobody buys at a price that is older than this. */
export const ESPORTS_QUOTE_MAX_AGE = 20_000;

/** A price that a share can be bought at; null for anything else. */
export const toUsableAsk = (price: number | null | undefined): number | null =>
  isOpenPrice(price) ? price : null;

/** The best ask of an outcome's order book; null when nobody sells. */
export function esportsBookAsk(book: unknown, tokenId: string): number | null {
  if (!isRecord(book) || book.asset_id !== tokenId) {
    throw new Error('Order book does not match the selected outcome');
  }
  if (!Array.isArray(book.asks)) throw new Error('Order book is missing asks');
  const prices = book.asks.flatMap((level: unknown) => {
    if (!isRecord(level)) return [];
    const [price, size] = [parseNumeric(level.price), parseNumeric(level.size) ?? 0];
    return isOpenPrice(price) && Number.isFinite(size) && size > 0 ? price : [];
  });
  return prices.length > 0 ? Math.min(...prices) : null;
}

/** The newest quote that is not too old. Of two from the same moment the first one counts. */
export function latestEsportsQuote(
  quotes: readonly (EsportsQuote | undefined)[],
  now: number,
): EsportsQuote | undefined {
  return quotes
    .filter((quote): quote is EsportsQuote => {
      const age = quote ? now - quote.observedAt : Number.NaN;
      return age >= 0 && age <= ESPORTS_QUOTE_MAX_AGE;
    })
    .sort((one, other) => other.observedAt - one.observedAt)[0];
}

/** Stricter than for other games: a market that does not say so takes no orders. */
export const isEsportsMarketOpen = ({ active, acceptingOrders, closed, archived }: SportsMarket): boolean =>
  active && acceptingOrders === true && closed !== true && archived !== true;

/** "cents" says what a share costs, "return" what a dollar brings. */
export type EsportsPriceFormat = 'cents' | 'return';

/** "45.5¢" */
export const esportsPriceLabel = (price: number): string =>
  `${formatNumber(price * 100, { maximumFractionDigits: 1 })}¢`;

/** What a dollar brings if the outcome is right: "2.50×" */
export const formatReturn = (ask: number): string => `${(1 / ask).toFixed(2)}×`;

/** What a screen reader says of a button that buys an outcome. */
export const spokenQuote = (name: string, ask: number | null): string =>
  `${name}, ${ask === null ? 'quote unavailable' : `buy ask ${formatTenthCents(ask).replace('¢', ' cents')}`}`;
