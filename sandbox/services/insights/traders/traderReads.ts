import { digest, type Json, Refusal, stableId } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { tagLabel } from '../../../world/markets/catalogue/tags.ts';
import { DAY, HOUR, MINUTE, type WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { marketNames } from '../../../world/markets/marketViews.ts';
import {
  costOf,
  type Holding,
  LONGEST_WATCH_DAYS,
  profitOf,
  worthOf,
} from '../../../world/traders/holdings.ts';
import {
  categoriesOf,
  halvesOf,
  isSmart,
  needRecord,
  profitBy,
  rounded,
  sumOf,
  type TraderRecord,
} from '../../../world/traders/records.ts';
import { type Asked, insightsRoutes, oneOf, whole } from '../asked.ts';

/** How far back each interval of a curve reaches. */
export const INTERVALS = {
  '1d': DAY,
  '7d': 7 * DAY,
  '1w': 7 * DAY,
  '30d': 30 * DAY,
  '1m': 30 * DAY,
  all: LONGEST_WATCH_DAYS * DAY,
} as const;
const FIDELITIES = { '5m': 5 * MINUTE, '1h': HOUR, '6h': 6 * HOUR, '1d': DAY } as const;
const MOST_POINTS = 400;

const iso = (at: number | null | undefined) => (at ? new Date(at).toISOString() : null);
const seconds = (at: number) => Math.floor(at / 1000);

function labelOf(record: TraderRecord): 'winner' | 'loser' | 'neutral' | 'insufficient_data' {
  if (record.skillLevel === 'INSUFFICIENT_DATA') return 'insufficient_data';
  if (isSmart(record)) return 'winner';
  return record.evPerTrade < 0 ? 'loser' : 'neutral';
}
const CLASSES = {
  winner: 'WINNER',
  loser: 'LOSER',
  neutral: 'NEUTRAL',
  insufficient_data: 'NEUTRAL',
} as const;

/** How sure the service is of a trader, in the form that every list and record shares. */
export const skillOf = (record: TraderRecord) => ({
  skillLevel: record.skillLevel,
  confidence: record.confidence,
  sharpeRatio: rounded(record.sharpe),
  kellyFraction: rounded(record.kelly, 4),
  decayStatus: record.decayStatus,
  evPerTrade: rounded(record.evPerTrade),
});

const capitalProfile = (record: TraderRecord) => ({
  growthType: record.growthType,
  depositTier: record.depositTier,
  multiplier: rounded(record.multiplier),
});

/** From 0 to 100: how well it would have gone to do as this trader did. */
export function copyScoreOf({ confidence, decayStatus, roi, isBot }: TraderRecord): number {
  const fading = decayStatus === 'DECAYING' ? 20 : decayStatus === 'WARNING' ? 8 : 0;
  const score = confidence.lowerBound * 70 + Math.min(Math.max(roi, 0), 20) * 1.5 - fading - (isBot ? 30 : 0);
  return Math.round(Math.min(Math.max(score, 0), 100));
}

function performanceOf(record: TraderRecord, origin: string): Json {
  const { trader, open, closed } = record;
  const wins = closed.filter((holding) => profitOf(holding) > 0);
  const winsValue = sumOf(wins, worthOf);
  const winsProfit = sumOf(wins, profitOf);
  return {
    walletAddress: trader.wallet,
    label: labelOf(record),
    ...(trader.displayName !== null && { polymarketUsername: trader.displayName }),
    winRate: record.winRate,
    winRateRaw: record.winRate,
    winRateShrunk: rounded(((record.wins + 5) / (closed.length + 10)) * 100, 1),
    roi: rounded(record.roi),
    totalResolvedTrades: closed.length,
    marketsTraded: new Set([...open, ...closed].map(({ market }) => market.conditionId)).size,
    tradesTracked: closed.length + open.length,
    netProfitUsd: rounded(record.realizedUsd + record.unrealizedUsd),
    totalVolumeUsd: rounded(record.volumeUsd),
    lastTradeAt: record.lastTradeAt ?? undefined,
    recentTrades: [...open, ...closed]
      .sort((one, other) => other.openedAt - one.openedAt)
      .slice(0, 10)
      .map((holding) => ({
        ...marketNames(holding.market, origin),
        timestamp: holding.openedAt,
        outcome: holding.market.outcomes[holding.outcome],
        valueUsd: rounded(costOf(holding)),
      })),
    categoryBias: Object.fromEntries(
      categoriesOf(closed).map(({ category, holdings }) => [
        category,
        {
          total: holdings.length,
          winRate: rounded(holdings.filter((one) => profitOf(one) > 0).length / holdings.length, 4),
        },
      ]),
    ),
    intelligence: {
      activePositions: open.map((holding) => ({
        ...marketNames(holding.market, origin),
        position: holding.market.outcomes[holding.outcome],
        investedUsd: rounded(costOf(holding)),
        currentPrice: holding.price,
        currentValue: rounded(worthOf(holding)),
        unrealizedPnl: rounded(profitOf(holding)),
        lastTradeAt: holding.openedAt,
      })),
      recentWins: wins.slice(-12).map((holding) => ({
        ...marketNames(holding.market, origin),
        redeemedAt: holding.closedAt,
        profitUsd: rounded(profitOf(holding)),
      })),
      summary: {
        activePositionsCount: open.length,
        activePositionsValue: rounded(sumOf(open, worthOf)),
        recentWinsCount: wins.length,
        recentWinsValue: rounded(winsValue),
        avgWinSize: rounded(winsProfit / Math.max(wins.length, 1)),
        recentWinsProfit: rounded(winsProfit),
        totalUnrealizedPnl: rounded(record.unrealizedUsd),
      },
    },
    ...(record.skillLevel !== 'INSUFFICIENT_DATA' && { bayesian: skillOf(record) }),
    capitalProfile: capitalProfile(record),
  };
}

function highlightsOf({ closed, trader }: TraderRecord, limit: number, origin: string) {
  const shown = (holding: Holding) => ({
    id: stableId('highlight', trader.wallet, holding.market.conditionId, holding.outcome, holding.closedAt),
    ...marketNames(holding.market, origin),
    outcome: holding.market.outcomes[holding.outcome],
    costBasisUsd: rounded(costOf(holding)),
    realizedPnlUsd: rounded(profitOf(holding)),
    avgEntryPrice: rounded(holding.avgPrice, 4),
    closedAt: iso(holding.closedAt),
  });
  const byProfit = [...closed].sort((one, other) => profitOf(other) - profitOf(one));
  return {
    best: byProfit
      .filter((holding) => profitOf(holding) > 0)
      .slice(0, limit)
      .map(shown),
    worst: byProfit
      .filter((holding) => profitOf(holding) <= 0)
      .reverse()
      .slice(0, limit)
      .map(shown),
  };
}

function curveOf(record: TraderRecord, span: number, stepMs: number) {
  if (span / stepMs > MOST_POINTS) {
    throw new Refusal(400, 'INVALID_REQUEST', 'This interval is too long for so many points.');
  }
  const started = Math.min(record.at, ...[...record.open, ...record.closed].map(({ openedAt }) => openedAt));
  const points: { t: number; p: number }[] = [];
  for (let at = Math.max(record.at - span, started); at < record.at; at += stepMs) {
    points.push({ t: seconds(at), p: rounded(profitBy(record, at)) });
  }
  points.push({ t: seconds(record.at), p: rounded(profitBy(record, record.at)) });
  return points;
}

function alertsOf(record: TraderRecord): Json[] {
  const { at, open, trader, decayStatus } = record;
  const alert = (type: string, severity: string, message: string, market?: WorldMarket) => ({
    id: `alert-${digest(type, trader.wallet, market?.conditionId).slice(0, 16)}`,
    type,
    severity,
    message,
    conditionId: market?.conditionId ?? null,
    timestamp: at,
  });
  const losing = open.filter((holding) => profitOf(holding) < -0.5 * costOf(holding));
  const ending = open.filter(({ market }) => market.event.endsAt > at && market.event.endsAt < at + 6 * HOUR);
  return [
    ...(decayStatus === 'DECAYING' || decayStatus === 'WARNING'
      ? [alert('EDGE_DECAY', 'HIGH', 'Recent calls did worse than earlier ones.')]
      : []),
    ...losing.map(({ market }) =>
      alert('LARGE_LOSS', 'MEDIUM', `Down by half on ${market.question}`, market),
    ),
    ...ending.map(({ market }) => alert('CLOSING_SOON', 'LOW', `Decided soon: ${market.question}`, market)),
  ];
}

/** What the analytics API tells of one trader. */
export function traderReads(sandbox: Sandbox): void {
  insightsRoutes(sandbox, ({ get }) => {
    const recordIn = ({ named, person }: Asked<Record<never, never>>) =>
      needRecord(sandbox, named('address'), person);
    const trader = (part: string, tell: (record: TraderRecord, origin: string) => unknown) =>
      get(`/traders/:address/${part}`, {}, (asked) => tell(recordIn(asked), asked.origin));
    const part = (holdings: readonly Holding[]) => ({
      trades: holdings.length,
      winRate: rounded(
        (holdings.filter((one) => profitOf(one) > 0).length / Math.max(holdings.length, 1)) * 100,
        1,
      ),
      evPerTrade: rounded(sumOf(holdings, profitOf) / Math.max(holdings.length, 1)),
    });

    trader('performance', (record, origin) => ({ data: performanceOf(record, origin) }));
    trader('score', (record) => ({
      data: {
        address: record.trader.wallet,
        tradeCount: record.closed.length,
        winRate: record.winRate,
        evAdjusted: rounded(record.evAdjusted),
        sortinoRatio: rounded(record.sortino),
        ...skillOf(record),
      },
    }));
    trader('copy-score', (record) => ({
      address: record.trader.wallet,
      copyScore: copyScoreOf(record),
      skillLevel: record.skillLevel,
      suggestedFraction: rounded(record.kelly / 2, 4),
    }));
    trader('classify', (record) => ({
      address: record.trader.wallet,
      traderClass: record.isBot ? 'BOT' : CLASSES[labelOf(record)],
      skillLevel: record.skillLevel,
      tier: record.tier,
      ...capitalProfile(record),
    }));
    trader('decay', (record) => {
      const [older, newer] = halvesOf(record);
      const { decayStatus } = record;
      return { address: record.trader.wallet, decayStatus, earlier: part(older), recent: part(newer) };
    });
    trader('alerts', (record) => ({ address: record.trader.wallet, alerts: alertsOf(record) }));
    trader('profile', ({ trader: who, tier, lastTradeAt, open, closed }, origin) => ({
      address: who.wallet,
      displayName: who.displayName,
      pseudonym: who.pseudonym,
      profileImage: who.image && `${origin}${who.image}`,
      tier,
      firstSeenAt: iso([...open, ...closed].map(({ openedAt }) => openedAt).sort((a, b) => a - b)[0]),
      lastTradeAt: iso(lastTradeAt),
    }));
    trader('intelligence', (record) => ({
      address: record.trader.wallet,
      isBot: record.isBot,
      streak: record.streak,
      capitalProfile: capitalProfile(record),
      categories: categoriesOf([...record.open, ...record.closed]).map(({ category, holdings, costUsd }) => ({
        category,
        label: tagLabel(category),
        investedUsd: rounded(costUsd),
        profitUsd: rounded(sumOf(holdings, profitOf)),
        positions: holdings.length,
      })),
    }));

    get('/traders/:address/highlights', { limit: whole(1, 50) }, (asked) =>
      highlightsOf(recordIn(asked), asked.query.limit ?? 5, asked.origin),
    );
    const spans = oneOf(Object.keys(INTERVALS) as (keyof typeof INTERVALS)[]);
    const steps = oneOf(Object.keys(FIDELITIES) as (keyof typeof FIDELITIES)[]);
    get('/traders/:address/pnl-curve', { interval: spans, fidelity: steps }, (asked) => {
      const { interval = 'all', fidelity = '1d' } = asked.query;
      const record = recordIn(asked);
      const points = curveOf(record, INTERVALS[interval], FIDELITIES[fidelity]);
      return { address: record.trader.wallet, interval, fidelity, points };
    });
  });
}
