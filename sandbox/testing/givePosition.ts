import { digest } from '../api.ts';
import type { Sandbox } from '../sandbox.ts';
import { DAY, type WorldMarket } from '../world/markets/catalogue/worldModel.ts';
import { allEvents, isTrading } from '../world/markets/world.ts';
import { LISTED_AFTER_MS } from '../world/venue/listings.ts';
import { positionsOf, venueAccountOf } from '../world/venue/venueAccount.ts';

export interface PositionWish {
  /** Without one: a market that stays open for a day at least, and of which the holder has nothing yet. */
  market?: WorldMarket;
  outcome?: 0 | 1;
  shares?: number;
  /** What one share cost. */
  price?: number;
  /** They were bought a moment ago: so long the venue doesn't let anybody sell them. */
  arrivesInMs?: number;
}

/** For tests: shares that were bought earlier, so no cash moves. `holder` is a person's id or an outside account's. */
export function givePosition(sandbox: Sandbox, holder: string, wish: PositionWish = {}) {
  const {
    market = unheldMarket(sandbox, holder),
    outcome = 0,
    shares = 10,
    price = 0.4,
    arrivesInMs = 0,
  } = wish;
  const tokenId = market.tokenIds[outcome];
  const { fills } = venueAccountOf(sandbox, holder);
  const hash = `0x${digest('fill', holder, fills.length)}`;
  const now = sandbox.now();
  const arrivesAt = now + arrivesInMs;
  fills.push({ side: 'BUY', tokenId, shares, price, at: now - LISTED_AFTER_MS, arrivesAt, hash });
  return { market, outcome, tokenId, shares, price };
}

/** For tests: so many positions, each in an outcome of its own, whether its market still trades or not. */
export function givePositions(sandbox: Sandbox, holder: string, count: number): void {
  const markets = allEvents(sandbox).flatMap((event) =>
    event.platform === 'polymarket' ? event.markets : [],
  );
  const wishes = markets.flatMap((market) => ([0, 1] as const).map((outcome) => ({ market, outcome })));
  if (wishes.length < count) throw new Error(`There are only ${wishes.length} outcomes`);
  for (const wish of wishes.slice(0, count)) givePosition(sandbox, holder, wish);
}

function unheldMarket(sandbox: Sandbox, holder: string): WorldMarket {
  const held = new Set(positionsOf(sandbox, holder).map(({ place }) => place.market.event));
  const market = allEvents(sandbox)
    .filter(
      (event) => event.platform === 'polymarket' && event.endsAt > sandbox.now() + DAY && !held.has(event),
    )
    .flatMap(({ markets }) => markets)
    .find((one) => isTrading(sandbox, one));
  if (!market) throw new Error('Every lasting event is held already: name a market.');
  return market;
}
