import { notifyManager } from '@tanstack/react-query';
import { queryClient } from '@/core/query';
import { LiveUpdates } from '@/core/query/liveUpdates';
import { isRecord } from '@/core/records';
import type { SportsMarket } from '../hubGame';
import { getSportsOutcomeFallbackPrice, isOpenPrice } from '../moneyline';

/**
 * Without the feed, screens show the prices of the games' records, which may be from before a goal. So what the feed told
 * last goes into every record that was asked for before that.
 */

/** What the feed last told of one token. */
interface LastPrice {
  tokenId: string;
  /** The best offer, and the middle between it and the best bid; null where there is none. */
  ask: number | null;
  midpoint: number | null;
  heardAt: number;
}

const told = new LiveUpdates<LastPrice>('last sports prices');

export function keepLastPrices(prices: readonly LastPrice[]): void {
  if (prices.length === 0) return;
  told.layOverAnswers(queryClient, 'sports', layOver);
  for (const price of prices) told.tell(price.tokenId, price, undefined, price.heardAt);
  notifyManager.batch(() => {
    for (const query of queryClient.getQueryCache().findAll({ queryKey: ['sports'] })) {
      const { data, dataUpdatedAt } = query.state;
      // A covered page holds prices that nobody follows any more: its record may be the newer one.
      const newer = prices.filter(({ heardAt }) => heardAt > dataUpdatedAt);
      const priced = newer.length > 0 ? layOver(data, newer) : data;
      // The data is still as old as the server's answer.
      if (priced !== data) query.setState({ data: priced });
    }
  });
}

const isMarket = (value: object): value is SportsMarket =>
  'clobTokenIds' in value && 'outcomePrices' in value;

/** Sports data of any shape, with these prices in its markets. What has none of them stays the same object. */
function layOver(data: unknown, updates: readonly LastPrice[]): unknown {
  const prices = new Map(updates.map((price) => [price.tokenId, price]));
  // A game lists each market twice.
  const done = new Map<object, unknown>();
  function visit(value: unknown): unknown {
    if (!Array.isArray(value) && !isRecord(value)) return value;
    if (!done.has(value)) done.set(value, isMarket(value) ? priceMarket(value, prices) : visitMembers(value));
    return done.get(value);
  }
  function visitMembers(value: object): unknown {
    const members = Object.entries(value);
    const changed = members.map(([name, member]) => [name, visit(member)] as const);
    if (changed.every(([, member], index) => member === members[index]?.[1])) return value;
    return Array.isArray(value) ? changed.map(([, member]) => member) : Object.fromEntries(changed);
  }
  return visit(data);
}

/** Subtracting leaves traces such as 0.5800000000000001. */
const difference = (one: number, other: number): number => Number((one - other).toFixed(12));

const bidOf = ({ ask, midpoint }: LastPrice): number | null =>
  ask === null || midpoint === null ? null : difference(2 * midpoint, ask);
const otherSideOf = (price: number | null): number | null => (price === null ? null : difference(1, price));

function priceMarket(market: SportsMarket, prices: ReadonlyMap<string, LastPrice>): SportsMarket {
  const [yes, no] = market.clobTokenIds.map((tokenId) => prices.get(tokenId));
  if (!yes && !no) return market;
  // Whoever offers one side bids for the other.
  const bestAsk = yes ? yes.ask : no ? otherSideOf(bidOf(no)) : null;
  const bestBid = no ? otherSideOf(no.ask) : yes ? bidOf(yes) : null;
  const offers = [bestAsk, bestBid].filter(isOpenPrice);
  const chance = offers.reduce((sum, price) => sum + price, 0) / offers.length;
  const { outcomePrices, oneDayPriceChange } = market;
  const before = getSportsOutcomeFallbackPrice(market, 0);
  return {
    ...market,
    bestAsk,
    bestBid,
    outcomePrices:
      offers.length > 0 && outcomePrices.length === 2
        ? [difference(chance, 0), difference(1, chance)]
        : outcomePrices,
    // The day's move was told with the record's own price, and goes on from there.
    oneDayPriceChange:
      oneDayPriceChange === undefined || bestAsk === null || before === null
        ? oneDayPriceChange
        : difference(oneDayPriceChange + bestAsk, before),
  };
}
