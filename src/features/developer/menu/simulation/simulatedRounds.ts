import type { UpOrDownMarket, UpOrDownSide } from '@/core/rounds/round';
import { readServerSeconds } from '@/core/serverClock';
import type { UpOrDownLiveBet } from '@/features/rounds/live/liveBet';
import type { UpOrDownPosition } from '@/features/rounds/orders/roundPositions';
import type { TimedPrice } from '@/features/rounds/priceBuffer/priceBuffer';

interface Simulation {
  scenario: string;
  label: string;
  value: string;
  icon: string;
  holds?: UpOrDownSide;
  /** Of a round that is over. */
  outcome?: UpOrDownSide;
}

export const SIMULATIONS: readonly [Simulation, ...Simulation[]] = [
  { scenario: 'live', label: 'Live round', value: 'No position', icon: 'timer-outline' },
  {
    scenario: 'live-position',
    label: 'Live round',
    value: 'Holds Up',
    icon: 'briefcase-outline',
    holds: 'UP',
  },
  {
    scenario: 'won',
    label: 'Won round',
    value: 'Held Up',
    icon: 'trophy-outline',
    holds: 'UP',
    outcome: 'UP',
  },
  {
    scenario: 'lost',
    label: 'Lost round',
    value: 'Held Up',
    icon: 'close-circle-outline',
    holds: 'UP',
    outcome: 'DOWN',
  },
];

const TARGET = 64_000;
/** Seconds. */
const LENGTH = 900;
const BETWEEN_PRICES = 3;

const CONDITION_ID = 'simulated-round';
const TOKENS = { up: 'simulated-up', down: 'simulated-down' };

/** What the round's screen gets in place of live trading. No id in it exists anywhere else. */
export function simulateRound({ scenario, holds, outcome }: Simulation, now = readServerSeconds()) {
  const elapsed = outcome ? LENGTH + 10 : LENGTH / 3;
  const candleStartTime = now - elapsed;
  const market: UpOrDownMarket = {
    slug: `simulated-${scenario}`,
    conditionId: CONDITION_ID,
    tokenIds: TOKENS,
    asset: 'BTC',
    candleInterval: '15m',
    candleStartTime,
    candleEndTime: candleStartTime + LENGTH,
    lifecycle: outcome ? 'RESOLVED' : 'OPEN',
    isResolved: outcome !== undefined,
    upPrice: 0.56,
    downPrice: 0.45,
    targetPrice: TARGET,
    tickSize: 0.01,
    minOrderSize: 5,
    ...(outcome && {
      resolution: { outcome, targetPrice: TARGET, finalPrice: TARGET + (outcome === 'UP' ? 38.4 : -38.4) },
    }),
  };
  const activePosition: UpOrDownPosition | undefined = holds && {
    side: holds,
    tokenId: holds === 'UP' ? TOKENS.up : TOKENS.down,
    marketSlug: market.slug,
    conditionId: CONDITION_ID,
    outcomeIndex: holds === 'UP' ? 0 : 1,
    // Nothing can be collected of it.
    redeemable: false,
    shares: 20,
    costBasis: 10,
    entryPrice: 0.5,
  };
  return { market, outcome, activePosition };
}

/** How many prices lead to the final one. */
const APPROACH = 20;

/** The coin's price from the start of the round until now: two waves around the price to beat. */
export function simulatePrices(market: UpOrDownMarket, now: number): TimedPrice[] {
  const { candleStartTime = now, candleEndTime = now, resolution } = market;
  const last = Math.floor((Math.min(now, candleEndTime) - candleStartTime) / BETWEEN_PRICES);
  return Array.from({ length: last + 1 }, (_, index) => {
    const price = TARGET + 40 * Math.sin(index / 19) + 12 * Math.sin(index / 4);
    const { finalPrice = price } = resolution ?? {};
    const nearness = Math.max(0, 1 - (last - index) / APPROACH);
    return {
      price: price + (finalPrice - price) * nearness,
      timestamp: (candleStartTime + index * BETWEEN_PRICES) * 1000,
    };
  });
}

export const SIMULATED_BETS: readonly UpOrDownLiveBet[] = [
  { name: 'maya', side: 'UP', amount: 25, price: 0.56 },
  { name: 'otto', side: 'DOWN', amount: 10, price: 0.45 },
  { name: 'a long name that has to be cut somewhere', side: 'UP', amount: 1250.5, price: 0.55 },
].map(({ name, ...bet }, index) => ({
  ...bet,
  id: name,
  marketSlug: CONDITION_ID,
  asset: 'BTC',
  timestamp: index,
  user: { address: name, displayName: name, avatar: undefined },
}));
