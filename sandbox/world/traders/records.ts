import { notFound, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { CROWD_SIZE, type Trader, traderAt } from '../markets/crowd.ts';
import { addressesOf } from '../money/holdings.ts';
import { chanceAt, hashText, normalBelow } from '../noise.ts';
import type { Person } from '../people/people.ts';
import { memberByProfile, memberByWallet } from '../social/members.ts';
import { holderAt } from '../venue/venueAccount.ts';
import { costOf, crowdHoldings, type Holding, ownHoldings, profitAt, profitOf, worthOf } from './holdings.ts';
import { tradesOfCrowd, tradesOfHolder, type WalletTrade } from './walletTrades.ts';

export const SKILL_LEVELS = [
  'PROVEN_WINNER',
  'EMERGING_WINNER',
  'PROMISING',
  'NO_EDGE',
  'INSUFFICIENT_DATA',
] as const;
export const DECAY_STATUSES = ['IMPROVING', 'STABLE', 'WARNING', 'DECAYING', 'INSUFFICIENT_DATA'] as const;
export const TIERS = ['veteran', 'active', 'casual', 'new'] as const;
export const GROWTH_TYPES = ['organic_grower', 'whale_compounder', 'lucky_degen', 'systematic'] as const;
export const DEPOSIT_TIERS = ['small', 'medium', 'large', 'whale'] as const;
/** Dollars from which each tier but the first begins. */
const DEPOSIT_STEPS = [10_000, 800_000, 1_200_000];

/** Everything that the service knows of one wallet. All its reads are told from this. */
export interface TraderRecord {
  trader: Trader;
  /** The moment that the record is about. */
  at: number;
  open: Holding[];
  /** Oldest first. */
  closed: Holding[];
  /** Newest first. */
  trades: WalletTrade[];
  wins: number;
  /** In percent. */
  winRate: number;
  /** Wins in a row, up to the latest call. */
  streak: number;
  realizedUsd: number;
  unrealizedUsd: number;
  volumeUsd: number;
  /** In percent of what was paid. */
  roi: number;
  evPerTrade: number;
  /** Drawn towards nothing while there are few trades. */
  evAdjusted: number;
  sharpe: number;
  sortino: number;
  kelly: number;
  confidence: {
    pointEstimate: number;
    lowerBound: number;
    upperBound: number;
    level: 'HIGH' | 'MEDIUM' | 'LOW';
    sampleCount: number;
  };
  skillLevel: (typeof SKILL_LEVELS)[number];
  decayStatus: (typeof DECAY_STATUSES)[number];
  tier: (typeof TIERS)[number];
  growthType: (typeof GROWTH_TYPES)[number];
  depositTier: (typeof DEPOSIT_TIERS)[number];
  /** What the wallet is worth against what it began with. */
  multiplier: number;
  isBot: boolean;
  /** The category with the most money in it, by its tag. */
  category: string;
  lastTradeAt: number | null;
}

export const rounded = (value: number, digits = 2): number => Number(value.toFixed(digits));
export const sumOf = <Item>(items: readonly Item[], value: (item: Item) => number): number =>
  items.reduce((sum, item) => sum + value(item), 0);
const averageOf = (values: readonly number[]) => sumOf(values, (value) => value) / Math.max(values.length, 1);

/** Money by category, the largest first. */
export function categoriesOf(holdings: readonly Holding[]) {
  const groups = new Map<string, Holding[]>();
  for (const holding of holdings) {
    const tag = holding.market.event.tags[0] ?? 'general';
    groups.set(tag, [...(groups.get(tag) ?? []), holding]);
  }
  return [...groups]
    .map(([category, own]) => ({ category, holdings: own, costUsd: sumOf(own, costOf) }))
    .sort((one, other) => other.costUsd - one.costUsd);
}

/** The newer half of the closed calls against the older one. */
export function halvesOf({ closed }: Pick<TraderRecord, 'closed'>): [older: Holding[], newer: Holding[]] {
  const middle = Math.floor(closed.length / 2);
  return [closed.slice(0, middle), closed.slice(middle)];
}

function decayOf(closed: Holding[], spread: number): TraderRecord['decayStatus'] {
  if (closed.length < 12) return 'INSUFFICIENT_DATA';
  const [older, newer] = halvesOf({ closed }).map((half) => averageOf(half.map(profitOf)));
  const change = ((newer ?? 0) - (older ?? 0)) / (spread || 1);
  if (change > 0.25) return 'IMPROVING';
  if (change < -0.6) return 'DECAYING';
  return change < -0.3 ? 'WARNING' : 'STABLE';
}

/** A wallet's record, from nothing but what it holds, held and traded. */
function recordFrom(
  trader: Trader,
  holdings: readonly Holding[],
  trades: WalletTrade[],
  at: number,
): TraderRecord {
  const open = holdings.filter(({ closedAt }) => closedAt === undefined);
  const closed = holdings
    .filter(({ closedAt }) => closedAt !== undefined)
    .sort((one, other) => (one.closedAt ?? 0) - (other.closedAt ?? 0));
  const profits = closed.map(profitOf);
  const count = profits.length;
  const evPerTrade = averageOf(profits);
  const spread = Math.sqrt(averageOf(profits.map((profit) => (profit - evPerTrade) ** 2)));
  const downside = Math.sqrt(averageOf(profits.map((profit) => Math.min(profit, 0) ** 2)));
  const perTrades = Math.sqrt(count);
  const sharpe = spread > 0 ? (evPerTrade / spread) * perTrades : 0;
  const wins = profits.filter((profit) => profit > 0);
  const losses = profits.filter((profit) => profit <= 0);
  const winPart = count > 0 ? wins.length / count : 0;
  const payoff = averageOf(wins) / Math.max(-averageOf(losses), 1);
  const kelly = payoff > 0 ? Math.min(Math.max(winPart - (1 - winPart) / payoff, 0), 1) : 0;
  const pointEstimate = count > 0 ? normalBelow(sharpe) : 0.5;
  const reach = 0.5 / Math.sqrt(count + 4);
  const cost = sumOf(holdings, costOf);
  const realizedUsd = sumOf(closed, profitOf);
  const unrealizedUsd = sumOf(open, profitOf);
  const deposited = Math.max(sumOf(open, costOf) - realizedUsd, cost * 0.1, 1);
  const multiplier = 1 + (realizedUsd + unrealizedUsd) / deposited;
  const lastLoss = profits.findLastIndex((profit) => profit <= 0);
  const skill = (): TraderRecord['skillLevel'] => {
    if (count < 8) return 'INSUFFICIENT_DATA';
    if (pointEstimate < 0.7 || evPerTrade <= 0) return 'NO_EDGE';
    if (pointEstimate < 0.9) return 'PROMISING';
    return count >= 30 ? 'PROVEN_WINNER' : 'EMERGING_WINNER';
  };
  const growth = (): TraderRecord['growthType'] => {
    if (sharpe > 1.3) return 'systematic';
    if (evPerTrade > 0 && winPart < 0.5) return 'lucky_degen';
    return deposited > 1_000_000 ? 'whale_compounder' : 'organic_grower';
  };
  return {
    trader,
    at,
    open,
    closed,
    trades,
    wins: wins.length,
    winRate: rounded(winPart * 100, 1),
    streak: count - 1 - lastLoss,
    realizedUsd,
    unrealizedUsd,
    volumeUsd: cost + sumOf(closed, worthOf),
    roi: cost > 0 ? ((realizedUsd + unrealizedUsd) / cost) * 100 : 0,
    evPerTrade,
    evAdjusted: (evPerTrade * count) / (count + 10),
    sharpe,
    sortino: downside > 0 ? (evPerTrade / downside) * perTrades : 0,
    kelly,
    confidence: {
      pointEstimate: rounded(pointEstimate, 4),
      lowerBound: rounded(Math.max(pointEstimate - reach, 0), 4),
      upperBound: rounded(Math.min(pointEstimate + reach, 1), 4),
      level: count >= 30 ? 'HIGH' : count >= 15 ? 'MEDIUM' : 'LOW',
      sampleCount: count,
    },
    skillLevel: skill(),
    decayStatus: decayOf(closed, spread),
    tier: count >= 36 ? 'veteran' : count >= 22 ? 'active' : count >= 8 ? 'casual' : 'new',
    growthType: growth(),
    depositTier: DEPOSIT_TIERS[DEPOSIT_STEPS.filter((step) => deposited >= step).length] ?? 'small',
    multiplier,
    isBot: false,
    category: categoriesOf(holdings)[0]?.category ?? 'general',
    lastTradeAt: trades[0]?.at ?? null,
  };
}

/** Records are worked out together and stand for a while, so that all reads tell the same story. */
const RECORDS_STAND_MS = 30_000;

interface Records {
  at: number;
  byWallet: Map<string, TraderRecord>;
}
const held = defineState((): { latest?: Records } => ({}));

export function recordsOf(sandbox: Sandbox): Records {
  const now = sandbox.now();
  const { latest } = held(sandbox);
  if (latest && now >= latest.at && now - latest.at < RECORDS_STAND_MS) return latest;
  const holdings = crowdHoldings(sandbox);
  const byWallet = new Map<string, TraderRecord>();
  for (let index = 0; index < CROWD_SIZE; index++) {
    const trader = traderAt(index);
    const own = holdings.get(trader.wallet) ?? [];
    const record = recordFrom(trader, own, tradesOfCrowd(sandbox, trader.wallet, own), now);
    // Only some of the crowd are programs, never a person who has signed in.
    const isBot = chanceAt(hashText(trader.wallet), 22) < 0.06;
    byWallet.set(trader.wallet, { ...record, isBot });
  }
  held(sandbox).latest = { at: now, byWallet };
  return { at: now, byWallet };
}

export const allRecords = (sandbox: Sandbox): TraderRecord[] => [...recordsOf(sandbox).byWallet.values()];

/** What a wallet has done, whoever asks: one of the crowd's, or one that is proven to belong to somebody here. */
export function findRecord(sandbox: Sandbox, address: string): TraderRecord | undefined {
  const wallet = address.toLowerCase();
  const known = recordsOf(sandbox).byWallet.get(wallet);
  const holder = known ? undefined : holderAt(sandbox, wallet);
  if (!holder) return known;
  const owner = memberByWallet(sandbox, wallet);
  const trader = {
    wallet,
    displayName: owner?.username || null,
    pseudonym: 'Newcomer',
    image: owner?.avatarUrl || null,
  };
  return recordFrom(trader, ownHoldings(sandbox, holder), tradesOfHolder(sandbox, holder), sandbox.now());
}

/** The record behind a wallet address or a public profile. People also find their own by their private id. */
export function needRecord(sandbox: Sandbox, name: string, person: Person | undefined): TraderRecord {
  const profile = /^[0-9a-f]{24}$/.test(name) ? memberByProfile(sandbox, name) : undefined;
  const address = name === person?.id ? addressesOf(sandbox, person.id).venue : profile?.walletAddress;
  const record = findRecord(sandbox, address ?? name);
  if (record) return record;
  if (/^(0x[0-9a-f]{40}|[0-9a-f]{24}|auth\|[0-9a-f-]{36})$/i.test(name)) throw notFound('This trader');
  throw new Refusal(400, 'INVALID_REQUEST', 'This is no wallet address.');
}

/** The public profile that a wallet belongs to. People have none before they have chosen a name. */
export function profileIdOf(sandbox: Sandbox, wallet: string): string | null {
  const owner = memberByWallet(sandbox, wallet);
  return owner?.username ? owner.profileId : null;
}

export const profitBy = ({ open, closed, at: now }: TraderRecord, at: number): number =>
  sumOf([...closed, ...open], (holding) => profitAt(holding, at, now));

/** People whose record shows an edge. */
export const isSmart = ({ skillLevel }: TraderRecord): boolean =>
  skillLevel === 'PROVEN_WINNER' || skillLevel === 'EMERGING_WINNER';
