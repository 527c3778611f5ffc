/*
 * Derives a feed of market events from trades, prices and end dates. `activitiesOf` takes the
 * trades from `bigTrades`, compares prices of the watched markets at fixed moments, and adds
 * markets in their last day. Nothing is stored: ids and times come from the data, so the same
 * happening looks the same at the next call. `shownActivity` flattens one for the answer.
 */
import { stableId } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { DAY, HOUR, type WorldMarket } from '../markets/catalogue/worldModel.ts';
import { marketNames } from '../markets/marketViews.ts';
import { tradingQuote } from '../markets/quotes.ts';
import { bigTrades, REACH_MS, watchedMarkets } from './bigTrades.ts';
import { rounded } from './records.ts';

export const ACTIVITY_TYPES = [
  'LARGE_TRADE',
  'PRICE_MOVE',
  'VOLUME_SPIKE',
  'CLOSING_SOON',
  'WHALE_ENTRY',
  'LARGE_ORDER',
] as const;
/** From the weakest up; the place is the weight. */
export const SEVERITIES = ['LOW', 'MEDIUM', 'HIGH'] as const;
export type Severity = (typeof SEVERITIES)[number];
export interface Activity {
  id: string;
  type: (typeof ACTIVITY_TYPES)[number];
  market: WorldMarket;
  severity: Severity;
  at: number;
  /**
   * Trades fill in value, side and price, price moves fill in price and change, and a closing
   * market leaves it empty.
   */
  detail: { valueUsd?: number; side?: string; price?: number; change?: number };
}

/**
 * The limits themselves belong to the lower step: exactly 5000 is MEDIUM.
 */
export const severityOf = (valueUsd: number): Severity =>
  valueUsd > 5000 ? 'HIGH' : valueUsd > 3000 ? 'MEDIUM' : 'LOW';
/** Prices are compared over spans of this length. */
const MOVE_MS = 6 * HOUR;

/** What happened on the busiest markets, newest first. */
export function activitiesOf(sandbox: Sandbox): Activity[] {
  const now = sandbox.now();
  const trades = bigTrades(sandbox).map(({ id, market, trade, valueUsd }): Activity => {
    // Only purchases can be a whale's entry. A sale for $4,500 stays a LARGE_TRADE, though its
    // severity is the same.
    const type = trade.side === 'BUY' && valueUsd > 4000 ? 'WHALE_ENTRY' : 'LARGE_TRADE';
    const { side, price, at } = trade;
    return { id, type, market, severity: severityOf(valueUsd), at, detail: { valueUsd, side, price } };
  });
  const markets = watchedMarkets(sandbox);
  const moves = markets.flatMap((market) => {
    const found: Activity[] = [];
    // No moves are looked for after the event's end.
    const end = Math.min(now, market.event.endsAt);
    // Moments are whole multiples of six hours, not counted back from now. At 14:30 UTC the first
    // is 12:00, and it stays so until 18:00, which keeps `at` and the id made from it steady
    // between calls.
    for (let at = Math.floor(end / MOVE_MS) * MOVE_MS; at > now - REACH_MS; at -= MOVE_MS) {
      const price = tradingQuote(market, at).price;
      const change = rounded(price - tradingQuote(market, at - MOVE_MS).price, 4);
      if (Math.abs(change) < 0.04) continue;
      // A move from 0.50 to 0.58 is a change of 0.08, so MEDIUM. Falls weigh as much as rises, but
      // `change` keeps its sign.
      const severity = Math.abs(change) > 0.12 ? 'HIGH' : Math.abs(change) > 0.07 ? 'MEDIUM' : 'LOW';
      const id = stableId('price move', market.conditionId, at);
      found.push({ id, type: 'PRICE_MOVE', market, severity, at, detail: { price, change } });
    }
    return found;
  });
  const closing = markets
    .filter(({ event }) => event.endsAt - DAY <= now && event.endsAt > now)
    .map((market): Activity => {
      // There is one such notice per market, so the id needs no time. It is dated to when the last
      // day began, not to now, and so keeps its place in the feed.
      const id = stableId('closing soon', market.conditionId);
      return {
        id,
        type: 'CLOSING_SOON',
        market,
        severity: 'MEDIUM',
        at: market.event.endsAt - DAY,
        detail: {},
      };
    });
  return [...trades, ...moves, ...closing].sort((one, other) => other.at - one.at);
}

/**
 * `market`, `at` and `detail` are taken out so that the spread doesn't pass them on as they are.
 * Priority runs from 1 for LOW to 3 for HIGH.
 */
export const shownActivity = ({ market, at, detail, ...activity }: Activity, origin: string) => ({
  ...activity,
  marketId: `polymarket:${market.id}`,
  ...marketNames(market, origin),
  priority: SEVERITIES.indexOf(activity.severity) + 1,
  timestamp: at,
  ...detail,
});
