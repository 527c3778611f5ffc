import type { Sandbox } from '../../sandbox.ts';
import { isSideEvent } from '../markets/catalogue/gameDays.ts';
import { DAY, type WorldEvent, type WorldMarket } from '../markets/catalogue/worldModel.ts';
import { holdersOf } from '../markets/marketViews.ts';
import { tradingQuote } from '../markets/quotes.ts';
import { createRound, ROUND_ASSETS, roundStart } from '../markets/rounds.ts';
import { allEvents, opensAt, quoteOf, resolutionOf } from '../markets/world.ts';
import { chanceAt, hashText } from '../noise.ts';
import { positionsOf, venueAccountOf } from '../venue/venueAccount.ts';

/** Shares of one outcome that somebody holds, or held until `closedAt`. */
export interface Holding {
  market: WorldMarket;
  outcome: 0 | 1;
  shares: number;
  avgPrice: number;
  /** What a share is worth, or what it brought in the end. */
  price: number;
  openedAt: number;
  closedAt?: number;
}

export const costOf = ({ shares, avgPrice }: Holding): number => shares * avgPrice;
export const worthOf = ({ shares, price }: Holding): number => shares * price;
export const profitOf = (holding: Holding): number => worthOf(holding) - costOf(holding);

/** How many days back the service knows whom it watches; each wallet was found on a day of its own. */
export const LONGEST_WATCH_DAYS = 40;
const watchedDays = (wallet: string) =>
  5 + Math.floor((LONGEST_WATCH_DAYS - 5) * chanceAt(hashText(wallet), 11) ** 1.5);

/** The largest holders of each outcome are watched, as everybody sees them on the market's own screen. */
const WATCHED_HOLDERS = 10;

/**
 * What has been traded lately, without the side bets on games. Of the coin rounds only the daily ones count; they
 * reach back the furthest.
 */
function watchedEvents(sandbox: Sandbox): WorldEvent[] {
  const known = allEvents(sandbox).filter(
    (event) =>
      event.platform === 'polymarket' &&
      event.odds.kind !== 'round' &&
      !isSideEvent(event) &&
      opensAt(event) < sandbox.now(),
  );
  const today = roundStart('daily', sandbox.now());
  const rounds = ROUND_ASSETS.flatMap((asset) =>
    Array.from({ length: LONGEST_WATCH_DAYS }, (_, day) => createRound(asset, 'daily', today - day * DAY)),
  );
  return [...known, ...rounds];
}

/** What the crowd holds and held, by wallet. */
export function crowdHoldings(sandbox: Sandbox): Map<string, Holding[]> {
  const now = sandbox.now();
  const found = new Map<string, Holding[]>();
  for (const event of watchedEvents(sandbox)) {
    for (const market of event.markets) {
      const closedAt = resolutionOf(sandbox, market)?.at;
      const opened = opensAt(event);
      const age = Math.max(Math.min(now, event.endsAt) - opened, 0);
      for (const outcome of [0, 1] as const) {
        const seed = hashText(`entry/${market.conditionId}/${outcome}`);
        const holders = holdersOf(sandbox, market, outcome).slice(0, WATCHED_HOLDERS);
        for (const [rank, { wallet, shares, avgPrice, currentPrice }] of holders.entries()) {
          if (closedAt !== undefined && closedAt < now - watchedDays(wallet) * DAY) continue;
          const own = found.get(wallet) ?? [];
          found.set(wallet, own);
          const same = own.find((one) => one.market === market && one.outcome === outcome);
          if (same) {
            same.avgPrice = (costOf(same) + shares * avgPrice) / (same.shares + shares);
            same.shares += shares;
            continue;
          }
          const openedAt = Math.floor(opened + age * (0.1 + 0.6 * chanceAt(seed, rank)));
          own.push({ market, outcome, shares, avgPrice, price: currentPrice, openedAt, closedAt });
        }
      }
    }
  }
  return found;
}

/** What a person of this sandbox holds and held, from their own fills. */
export function ownHoldings(sandbox: Sandbox, personId: string): Holding[] {
  const { fills } = venueAccountOf(sandbox, personId);
  return positionsOf(sandbox, personId).flatMap((position) => {
    const { market, outcome } = position.place;
    const openedAt = fills.find(({ tokenId }) => tokenId === position.tokenId)?.at ?? position.lastAt;
    const first = quoteOf(sandbox, market).price;
    const holdings: Holding[] = [];
    if (position.shares > 0) {
      holdings.push({
        market,
        outcome,
        shares: position.shares,
        avgPrice: position.cost / position.shares,
        price: outcome === 0 ? first : 1 - first,
        openedAt,
        closedAt: resolutionOf(sandbox, market)?.at,
      });
    }
    const sold = position.bought - position.shares;
    if (sold > 1e-6) {
      const avgPrice = (position.spent - position.cost) / sold;
      const price = avgPrice + position.realized / sold;
      holdings.push({ market, outcome, shares: sold, avgPrice, price, openedAt, closedAt: position.lastAt });
    }
    return holdings;
  });
}

/** What a holding had brought by some moment up to `now`; it was bought over half a day. */
export function profitAt(holding: Holding, at: number, now: number): number {
  const { market, outcome, openedAt, closedAt, shares, avgPrice } = holding;
  if (at <= openedAt) return 0;
  if (at >= (closedAt ?? now)) return profitOf(holding);
  const { price } = tradingQuote(market, Math.min(at, market.event.endsAt));
  const bought = Math.min((at - openedAt) / Math.min(DAY / 2, now - openedAt), 1);
  return shares * bought * ((outcome === 0 ? price : 1 - price) - avgPrice);
}
