/*
 * Answers questions about one trader: scores, class, decay, alerts, profile, holdings by category
 * and a profit curve. Each route turns the address of the path into a TraderRecord and reshapes
 * it, and nothing is stored here. Times are measured from the record's own moment, not from a
 * clock, so the parts of an answer agree with each other. The label, skill and capital helpers are
 * exported because the performance answers use them as well.
 */
import { digest, type Json, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { tagLabel } from '../../../world/markets/catalogue/tags.ts';
import { DAY, HOUR, MINUTE, type WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { costOf, type Holding, LONGEST_WATCH_DAYS, profitOf } from '../../../world/traders/holdings.ts';
import {
  categoriesOf,
  halvesOf,
  isSmart,
  needRecord,
  profileIdOf,
  profitBy,
  rounded,
  sumOf,
  type TraderRecord,
} from '../../../world/traders/records.ts';
import { type Asked, insightsRoutes, oneOf } from '../asked.ts';

/** How far back each interval of a curve reaches. */
const INTERVALS = {
  '1d': DAY,
  '7d': 7 * DAY,
  '1w': 7 * DAY,
  '30d': 30 * DAY,
  '1m': 30 * DAY,
  all: LONGEST_WATCH_DAYS * DAY,
} as const;
const FIDELITIES = { '5m': 5 * MINUTE, '1h': HOUR, '6h': 6 * HOUR, '1d': DAY } as const;
/**
 * Compared with the span divided by the step. 30d in steps of 6h is 120 and passes, while 30d in
 * steps of 1h is 720 and is refused.
 */
const MOST_POINTS = 400;

/**
 * Zero gives null as well, just like a missing time.
 */
const iso = (at: number | null | undefined) => (at ? new Date(at).toISOString() : null);
const seconds = (at: number) => Math.floor(at / 1000);

/**
 * The performance list accepts these same words as its label filter. A new one also needs an entry
 * in CLASSES, which is looked up by label.
 */
export const LABELS = ['winner', 'loser', 'neutral', 'insufficient_data'] as const;

export function labelOf(record: TraderRecord): (typeof LABELS)[number] {
  // This comes first, so a trader with too little data is never called a winner or a loser,
  // whatever the other figures say. Further down, an evPerTrade of exactly 0 is neutral.
  if (record.skillLevel === 'INSUFFICIENT_DATA') return 'insufficient_data';
  if (isSmart(record)) return 'winner';
  return record.evPerTrade < 0 ? 'loser' : 'neutral';
}
/**
 * Too little data also reads as NEUTRAL here. The skillLevel sent beside the class keeps the two
 * cases apart.
 */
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

export const capitalProfile = (record: TraderRecord) => ({
  growthType: record.growthType,
  depositTier: record.depositTier,
  multiplier: rounded(record.multiplier),
});

/** From 0 to 100: how well it would have gone to do as this trader did. */
export function copyScoreOf({ confidence, decayStatus, roi, isBot }: TraderRecord): number {
  const fading = decayStatus === 'DECAYING' ? 20 : decayStatus === 'WARNING' ? 8 : 0;
  // A lowerBound of 0.6, a roi of 12 and the status WARNING give 42 + 18 - 8 = 52. The roi counts
  // up to 20, which is worth 30 points, and a negative one adds nothing but takes nothing away
  // either. Being a bot costs 30 points, and the result is then held between 0 and 100.
  const score = confidence.lowerBound * 70 + Math.min(Math.max(roi, 0), 20) * 1.5 - fading - (isBot ? 30 : 0);
  return Math.round(Math.min(Math.max(score, 0), 100));
}

function curveOf(record: TraderRecord, span: number, stepMs: number) {
  // The limit looks at the interval asked for, not at how long the trader has been active, so even
  // a newcomer's curve is refused when the pair is too fine.
  if (span / stepMs > MOST_POINTS) {
    throw new Refusal(400, 'INVALID_REQUEST', 'This interval is too long for so many points.');
  }
  // The first opening of any holding. Without holdings it is record.at itself, the loop below does
  // not run and the curve is a single point.
  const started = Math.min(record.at, ...[...record.open, ...record.closed].map(({ openedAt }) => openedAt));
  const points: { t: number; p: number }[] = [];
  // Stops short of record.at, which is added once after the loop, so the curve ends at the present
  // figure even when the last step is shorter than the others. One day in steps of 6h gives points
  // 24, 18, 12 and 6 hours back, and then the last one.
  for (let at = Math.max(record.at - span, started); at < record.at; at += stepMs) {
    points.push({ t: seconds(at), p: rounded(profitBy(record, at)) });
  }
  points.push({ t: seconds(record.at), p: rounded(profitBy(record, record.at)) });
  return points;
}

function alertsOf(record: TraderRecord): Json[] {
  const { at, open, trader, decayStatus } = record;
  // The id depends on type, wallet and market but not on the time, so the same alert can be
  // recognised when it is read again. Two holdings in one market that raise the same type share an
  // id.
  const alert = (type: string, severity: string, message: string, market?: WorldMarket) => ({
    id: `alert-${digest(type, trader.wallet, market?.conditionId).slice(0, 16)}`,
    type,
    severity,
    message,
    conditionId: market?.conditionId ?? null,
    timestamp: at,
  });
  // Strictly more than half: a holding that cost 100 counts at a loss of 51, not at 50.
  const losing = open.filter((holding) => profitOf(holding) < -0.5 * costOf(holding));
  // Events whose end has already passed are left out, even if the holding is still open.
  const ending = open.filter(({ market }) => market.event.endsAt > at && market.event.endsAt < at + 6 * HOUR);
  // One holding can raise both a loss and a closing alert. With nothing to tell, the list is
  // empty.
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
    // Three winners among 8 holdings give 37.5. Dividing by at least 1 makes an empty half read as
    // 0 rather than NaN.
    const part = (holdings: readonly Holding[]) => ({
      trades: holdings.length,
      winRate: rounded(
        (holdings.filter((one) => profitOf(one) > 0).length / Math.max(holdings.length, 1)) * 100,
        1,
      ),
      evPerTrade: rounded(sumOf(holdings, profitOf) / Math.max(holdings.length, 1)),
    });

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
    // Suggests half of the kelly fraction: 0.08 becomes 0.04.
    trader('copy-score', (record) => ({
      address: record.trader.wallet,
      copyScore: copyScoreOf(record),
      skillLevel: record.skillLevel,
      suggestedFraction: rounded(record.kelly / 2, 4),
    }));
    // Being a bot overrides the label, so a winning bot is still BOT.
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
    // The openings are sorted with a numeric comparison because sort compares as text by default.
    // A trader without holdings has no first element, and firstSeenAt is then null.
    trader('profile', ({ trader: who, tier, lastTradeAt, open, closed }, origin) => ({
      address: who.wallet,
      displayName: who.displayName,
      pseudonym: who.pseudonym,
      profileImage: who.image && `${origin}${who.image}`,
      nuvraProfileId: profileIdOf(sandbox, who.wallet),
      tier,
      firstSeenAt: iso([...open, ...closed].map(({ openedAt }) => openedAt).sort((a, b) => a - b)[0]),
      lastTradeAt: iso(lastTradeAt),
    }));
    // Open and closed holdings are counted together, so profitUsd mixes what is settled with what
    // can still change.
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

    // The allowed words are the keys of the tables, so the lookups for the curve cannot miss.
    const spans = oneOf(Object.keys(INTERVALS) as (keyof typeof INTERVALS)[]);
    const steps = oneOf(Object.keys(FIDELITIES) as (keyof typeof FIDELITIES)[]);
    get('/traders/:address/pnl-curve', { interval: spans, fidelity: steps }, (asked) => {
      // The defaults pass through the same limit on points: with steps of a day,
      // LONGEST_WATCH_DAYS above 400 would get a plain request refused.
      const { interval = 'all', fidelity = '1d' } = asked.query;
      const record = recordIn(asked);
      const points = curveOf(record, INTERVALS[interval], FIDELITIES[fidelity]);
      return { address: record.trader.wallet, interval, fidelity, points };
    });
  });
}
