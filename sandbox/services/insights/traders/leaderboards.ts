/*
 * Ranks and filters the trader records for several boards and for the search behind
 * emerging-winners. Most boards follow one path: pick a measure, let ranked order the records and
 * number them, turn them into rows and hand these to pageOf. The polymarket-leaderboard goes its
 * own way, since it measures over a period and category and can place a trader who is not on the
 * board. METRICS supplies both the measures and the names that queries may use for them.
 */
import type { Sandbox } from '../../../sandbox.ts';
import { DAY } from '../../../world/markets/catalogue/worldModel.ts';
import { tagCounts } from '../../../world/markets/eventLists.ts';
import { hashText } from '../../../world/noise.ts';
import { CATEGORIES, PERIODS, resultsOver } from '../../../world/social/callRecords.ts';
import { worthOf } from '../../../world/traders/holdings.ts';
import {
  allRecords,
  DECAY_STATUSES,
  DEPOSIT_TIERS,
  GROWTH_TYPES,
  needRecord,
  profileIdOf,
  rounded,
  SKILL_LEVELS,
  sumOf,
  type TraderRecord,
} from '../../../world/traders/records.ts';
import { flag, insightsRoutes, number, oneOf, pageOf, paging, text, whole } from '../asked.ts';
import { copyScoreOf, skillOf } from './traderReads.ts';

const ACTIVE_WITHIN = { '1d': DAY, '7d': 7 * DAY, '30d': 30 * DAY } as const;

/**
 * Object.keys is typed as plain strings; the cast keeps the exact names, so that a value read from
 * the query can index the table.
 */
const keysOf = <Table extends object>(table: Table) => Object.keys(table) as (keyof Table)[];

/** Values that traders can be ranked by. */
export const METRICS = {
  // Counts open positions at their present profit as well, so it can move without a trade being
  // closed.
  pnl: (record: TraderRecord) => record.realizedUsd + record.unrealizedUsd,
  volume: (record: TraderRecord) => record.volumeUsd,
  roi: (record: TraderRecord) => record.roi,
  win_rate: (record: TraderRecord) => record.winRate,
  sharpe: (record: TraderRecord) => record.sharpe,
  ev: (record: TraderRecord) => record.evPerTrade,
  // Closed positions only; open ones do not add to the count.
  trades: (record: TraderRecord) => record.closed.length,
  copy_score: copyScoreOf,
} as const;

const nameOf = ({ trader }: TraderRecord) => trader.displayName ?? trader.pseudonym;

/** Best first, each with its place. */
function ranked(records: readonly TraderRecord[], value: (record: TraderRecord) => number) {
  // The map makes a new array, so sorting does not disturb the caller's records. Equal values keep
  // their incoming order and still get different places: 5, 5 and 3 become 1, 2 and 3.
  return records
    .map((record) => ({ record, value: value(record) }))
    .sort((one, other) => other.value - one.value)
    .map((row, index) => ({ ...row, rank: index + 1 }));
}

/**
 * Takes a row from ranked and rounds only now, after the order is settled, so two rows may show
 * the same value and yet differ in place.
 */
const rankedRow = ({ record, value, rank }: ReturnType<typeof ranked>[number]) => ({
  rank,
  address: record.trader.wallet,
  name: nameOf(record),
  value: rounded(value),
  skillLevel: record.skillLevel,
  winRate: record.winRate,
  tradeCount: record.closed.length,
});

/**
 * Also the row for a basket's traders. Someone without a last trade gets the time of the record
 * itself as lastTradeAt, and a kelly of 0.2 is shown as a halfKelly of 0.1.
 */
export const toWinner = (record: TraderRecord) => ({
  walletAddress: record.trader.wallet,
  ...skillOf(record),
  winRate: record.winRate,
  tradeCount: record.closed.length,
  evAdjusted: rounded(record.evAdjusted),
  sortinoRatio: rounded(record.sortino),
  halfKelly: rounded(record.kelly / 2, 4),
  totalVolumeUsd: rounded(record.volumeUsd),
  category: record.category,
  lastTradeAt: new Date(record.lastTradeAt ?? record.at).toISOString(),
});

/** Ready-made searches for traders, in the names of the app's own filter. */
const PRESETS = [
  {
    id: 'steady-hands',
    name: 'Steady hands',
    tagline: 'Results that hardly swing',
    icon: 'shield-check',
    filters: { minSharpe: 1.3, profitableOnly: true, excludeBots: true },
  },
  {
    id: 'on-a-run',
    name: 'On a run',
    tagline: 'Right three times in a row',
    icon: 'fire',
    filters: { minStreak: 3, activeWithin: '7d' },
  },
  {
    id: 'growing',
    name: 'Growing',
    tagline: 'Made a tenth more of what they brought',
    icon: 'sprout',
    filters: { minMultiplier: 1.1, profitableOnly: true },
  },
] as const;

/**
 * Gives the presets one common shape. Each sets different filters, so their exact types could not
 * be read field by field without it.
 */
interface PresetFilters {
  minSharpe?: number;
  minStreak?: number;
  minMultiplier?: number;
  activeWithin?: keyof typeof ACTIVE_WITHIN;
  profitableOnly?: boolean;
  excludeBots?: boolean;
}

/**
 * Sort names, periods and preset ids are taken from their tables, so a new entry there is accepted
 * here without another edit.
 */
const WINNER_QUERY = {
  ...paging,
  min_trades: whole(),
  max_trades: whole(),
  sort: oneOf(keysOf(METRICS)),
  skill_level: oneOf(SKILL_LEVELS),
  category: text,
  min_ev_per_trade: number(-1e9),
  decay_status: oneOf(DECAY_STATUSES),
  growth_type: oneOf(GROWTH_TYPES),
  min_multiplier: number(),
  deposit_tier: oneOf(DEPOSIT_TIERS),
  min_sharpe: number(-100, 100),
  min_sortino: number(-100, 100),
  /** A part of one, unlike the win rates that are shown. */
  min_win_rate: number(0, 1),
  min_streak: whole(),
  active_within: oneOf(keysOf(ACTIVE_WITHIN)),
  profitable_only: flag,
  exclude_bots: flag,
  has_profile: flag,
  preset: oneOf(PRESETS.map(({ id }) => id)),
};

/** Lists of traders: the boards, and the search for people with an edge. */
export function leaderboards(sandbox: Sandbox): void {
  insightsRoutes(sandbox, ({ get }) => {
    get('/traders/emerging-winners', WINNER_QUERY, ({ query }) => {
      // Without a preset the filters are an empty object, and every fallback to them below yields
      // undefined.
      const preset: PresetFilters = PRESETS.find(({ id }) => id === query.preset)?.filters ?? {};
      // Each limit that is given must hold, so the stricter of query and preset decides:
      // min_sharpe 1 with a preset of 1.3 still asks for 1.3. A limit left undefined is ignored.
      const least = (value: number, ...limits: (number | undefined)[]) =>
        limits.every((limit) => limit === undefined || value >= limit);
      const is = <Value>(value: Value, wanted: Value | undefined) => wanted === undefined || value === wanted;
      // Here the query replaces the preset instead of adding to it. The fallback of 30 days means
      // that the activity filter is always on.
      const within = ACTIVE_WITHIN[query.active_within ?? preset.activeWithin ?? '30d'];
      // Traders with too little data are out from the start, even if skill_level asks for them.
      // Win rates are stored in percent and divided by 100 to fit the query, so 62 passes a
      // minimum of 0.6. A trader without a last trade counts as active at 0 and falls out of the
      // window. For profitable_only and exclude_bots an explicit false overrides the preset,
      // because ?? replaces only null and undefined.
      const found = allRecords(sandbox).filter(
        (one) =>
          one.skillLevel !== 'INSUFFICIENT_DATA' &&
          least(one.closed.length, query.min_trades) &&
          one.closed.length <= (query.max_trades ?? Number.POSITIVE_INFINITY) &&
          is(one.skillLevel, query.skill_level) &&
          is(one.category, query.category) &&
          least(one.evPerTrade, query.min_ev_per_trade) &&
          is(one.decayStatus, query.decay_status) &&
          is(one.growthType, query.growth_type) &&
          least(one.multiplier, query.min_multiplier, preset.minMultiplier) &&
          is(one.depositTier, query.deposit_tier) &&
          least(one.sharpe, query.min_sharpe, preset.minSharpe) &&
          least(one.sortino, query.min_sortino) &&
          least(one.winRate / 100, query.min_win_rate) &&
          least(one.streak, query.min_streak, preset.minStreak) &&
          least(one.lastTradeAt ?? 0, one.at - within) &&
          (!(query.profitable_only ?? preset.profitableOnly) || METRICS.pnl(one) > 0) &&
          (!(query.exclude_bots ?? preset.excludeBots) || !one.isBot) &&
          (!query.has_profile || one.trader.displayName !== null),
      );
      // Without a sort the order is by sharpe, whereas the leaderboard route below falls back to
      // pnl.
      const order = METRICS[query.sort ?? 'sharpe'];
      return pageOf(
        'traders',
        ranked(found, order).map(({ record }) => toWinner(record)),
        query,
      );
    });
    get('/traders/discovery/presets', {}, () => ({ presets: PRESETS }));

    // Applies no filter, so bots and traders with little data are ranked too.
    get('/traders/leaderboard', { ...paging, metric: oneOf(keysOf(METRICS)) }, ({ query }) =>
      pageOf('traders', ranked(allRecords(sandbox), METRICS[query.metric ?? 'pnl']).map(rankedRow), query),
    );

    const officialQuery = {
      ...paging,
      category: oneOf(keysOf(CATEGORIES)),
      timePeriod: oneOf(keysOf(PERIODS)),
      orderBy: oneOf(['PNL', 'VOL']),
      user: text,
      userName: text,
    };
    get('/traders/polymarket-leaderboard', officialQuery, ({ query, person, origin }) => {
      const { category = 'OVERALL', timePeriod = 'DAY', orderBy = 'PNL', user, userName } = query;
      // Used for the whole board and again for a single trader looked up later, so both are
      // measured over the same period and category.
      const results = (record: TraderRecord) => ({
        record,
        ...resultsOver(record, PERIODS[timePeriod], CATEGORIES[category]),
      });
      // One function decides both the order of the board and the places in it; the two must not
      // use different amounts.
      const amountOf = ({ pnl, vol }: { pnl: number; vol: number }) => (orderBy === 'PNL' ? pnl : vol);
      const board = allRecords(sandbox)
        .map(results)
        .sort((one, other) => amountOf(other) - amountOf(one));
      const rowOf = (row: (typeof board)[number]) => {
        const { wallet, image } = row.record.trader;
        // The place is one more than the number of rows with a strictly larger amount, so ties
        // share it: 5, 5 and 3 become 1, 1 and 3. This also works for a row that is not in the
        // board. Each row walks the whole board, so listing everybody takes quadratic time.
        return {
          rank: board.filter((other) => amountOf(other) > amountOf(row)).length + 1,
          proxyWallet: wallet,
          userName: row.record.trader.displayName,
          profileImage: image && `${origin}${image}`,
          xUsername: hashText(wallet) % 9 === 0 ? row.record.trader.displayName : null,
          pnl: rounded(row.pnl),
          vol: rounded(row.vol),
          nuvraProfileId: profileIdOf(sandbox, wallet),
        };
      };
      if (!user && !userName) return pageOf('traders', board.map(rowOf), query);
      // When both are given, user decides and userName is ignored. The wallet is put in lower case
      // before comparing, but a display name must match exactly.
      const named = board.find(({ record: { trader } }) =>
        user ? trader.wallet === user.toLowerCase() : trader.displayName === userName,
      );
      // Whoever is not on the board finds their own place in it.
      const own = !named && user && person ? results(needRecord(sandbox, user, person)) : undefined;
      // Yields one row or an empty list, so a name that is not found gives an empty page, not an
      // error.
      return pageOf(
        'traders',
        [named ?? own].flatMap((row) => (row ? [rowOf(row)] : [])),
        query,
      );
    });

    // Maps this route's lower-case names to the shared periods, and its keys are what the query
    // accepts.
    const periods = { day: PERIODS.DAY, week: PERIODS.WEEK, month: PERIODS.MONTH, all: PERIODS.ALL };
    get('/leaderboards/historical', { ...paging, period: oneOf(keysOf(periods)) }, ({ query }) => {
      const span = periods[query.period ?? 'all'];
      // Only the profit within the period is ranked; its volume plays no part.
      const value = (record: TraderRecord) => resultsOver(record, span).pnl;
      return pageOf('wallets', ranked(allRecords(sandbox), value).map(rankedRow), query);
    });
    // Ranks by the profit of open positions alone, leaving out what was already realized.
    get('/leaderboards/current-pnl', paging, ({ query }) =>
      pageOf(
        'wallets',
        ranked(allRecords(sandbox), ({ unrealizedUsd }) => unrealizedUsd).map(({ record, rank }) => ({
          rank,
          address: record.trader.wallet,
          positionCount: record.open.length,
          totalValue: rounded(sumOf(record.open, worthOf)),
          unrealizedPnl: rounded(record.unrealizedUsd),
        })),
        query,
      ),
    );
    get('/leaderboards/combined', paging, ({ query }) => {
      const records = allRecords(sandbox);
      // Keyed by the record object itself, so these places and the final ranking must use the same
      // records array. Among 10 traders, places 1, 2 and 6 have a mean of 3 and give a value of 7.
      const boards = [METRICS.pnl, METRICS.sharpe, METRICS.win_rate].map(
        (metric) => new Map(ranked(records, metric).map(({ record, rank }) => [record, rank])),
      );
      // The mean of a trader's places, turned so that more is better.
      const value = (record: TraderRecord) =>
        records.length - sumOf(boards, (board) => board.get(record) ?? records.length) / boards.length;
      // The value shown in each row is this turned mean, not an amount of money.
      return pageOf('wallets', ranked(records, value).map(rankedRow), query);
    });

    get('/categories/trending', { limit: whole(1, 100) }, ({ query }) => ({
      categories: tagCounts(sandbox).slice(0, query.limit ?? 10),
    }));
  });
}
