/*
 * Registers GET routes that answer from two sources: the activities of the sandbox's markets and
 * the big trades of its traders. A handler reads its list anew, narrows it by the query or path,
 * and only then takes the part to show. /activities walks by its own cursor, the stream routes
 * return a first slice with a flag, and the other lists leave paging to pageOf. Both statistics
 * routes share one function.
 */
import { notFound, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { DAY, HOUR, type WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { marketNames, needMarket } from '../../../world/markets/marketViews.ts';
import { findMarket } from '../../../world/markets/world.ts';
import {
  ACTIVITY_TYPES,
  type Activity,
  activitiesOf,
  SEVERITIES,
  severityOf,
  shownActivity,
} from '../../../world/traders/activities.ts';
import { ALPHA_SIGNALS, alphaOf, type BigTrade, bigTrades } from '../../../world/traders/bigTrades.ts';
import { rounded, sumOf, TIERS } from '../../../world/traders/records.ts';
import { insightsRoutes, listOf, moment, number, oneOf, pageOf, paging, text, whole } from '../asked.ts';

/**
 * Serves both as the return type of whaleTypeOf and as the values the types query accepts, so the
 * two cannot drift apart.
 */
const WHALE_TYPES = [
  'WHALE_TRADE',
  'MEGA_WHALE',
  'GIGAWHALE',
  'WHALE_ACCUMULATION',
  'WHALE_DISTRIBUTION',
  'WHALE_REVERSAL',
  'CONTRARIAN_WHALE',
] as const;
const TIME_RANGES = { '1h': HOUR, '6h': 6 * HOUR, '24h': DAY, '7d': 7 * DAY } as const;

/**
 * The first match wins. A sale is judged by its value alone, and a purchase below 0.3 is
 * contrarian whatever its size. A purchase of 7000 at 0.25 is therefore CONTRARIAN_WHALE, while at
 * 0.5 it is GIGAWHALE. The bounds are strict: a purchase of exactly 4000 at 0.5 stays WHALE_TRADE.
 */
function whaleTypeOf({ trade, valueUsd }: BigTrade): (typeof WHALE_TYPES)[number] {
  if (trade.side === 'SELL') return valueUsd > 3000 ? 'WHALE_DISTRIBUTION' : 'WHALE_TRADE';
  if (trade.price < 0.3) return 'CONTRARIAN_WHALE';
  return valueUsd > 6000 ? 'GIGAWHALE' : valueUsd > 4000 ? 'MEGA_WHALE' : 'WHALE_TRADE';
}

/**
 * The fields of alphaOf are spread last, so they would win over a field of the same name above
 * them.
 */
const shownWhale = (big: BigTrade, origin: string) => ({
  id: big.id,
  type: whaleTypeOf(big),
  severity: severityOf(big.valueUsd),
  marketId: `polymarket:${big.market.id}`,
  ...marketNames(big.market, origin),
  outcome: big.market.outcomes[big.trade.outcome],
  side: big.trade.side,
  price: big.trade.price,
  valueUsd: big.valueUsd,
  timestamp: big.trade.at,
  trader: {
    address: big.record.trader.wallet,
    tier: big.record.tier,
    winRate: big.record.winRate,
    skillLevel: big.record.skillLevel,
  },
  ...alphaOf(big),
});

/**
 * A missing or empty list means no filter, so everything passes.
 */
const isOneOf = <Value>(value: Value, wanted: readonly Value[] = []) =>
  wanted.length === 0 || wanted.includes(value);

/**
 * A limit passed as undefined falls back to 20. With 25 found, the first 20 are shown and hasMore
 * is true; no cursor is given to go on from.
 */
const streamOf = (found: readonly Activity[], limit = 20, origin: string) => ({
  activities: found.slice(0, limit).map((one) => shownActivity(one, origin)),
  hasMore: found.length > limit,
});

/** Notable events of the markets, and the whales among them with who they are. */
export function activities(sandbox: Sandbox): void {
  insightsRoutes(sandbox, ({ get }) => {
    const type = oneOf(ACTIVITY_TYPES);
    const severity = oneOf(SEVERITIES);

    const listQuery = { limit: whole(1, 100), cursor: text, types: listOf(type), min_priority: whole(1, 3) };
    get('/activities', listQuery, ({ query, origin }) => {
      const { limit = 20, cursor, types = [], min_priority: least = 1 } = query;
      // min_priority counts from one along SEVERITIES, so 2 drops only its first entry. The order
      // of that table carries meaning here and in the other severity filters.
      const found = activitiesOf(sandbox).filter(
        (one) =>
          (types.length === 0 || types.includes(one.type)) && SEVERITIES.indexOf(one.severity) + 1 >= least,
      );
      // The cursor is the id of the last activity shown, and the next page starts right after it.
      // An unknown id gives -1 + 1 = 0, which no known id can give, so the check below can tell
      // the two apart. The lookup runs on the filtered list, so a cursor may be refused once the
      // filters change.
      const from = cursor === undefined ? 0 : found.findIndex(({ id }) => id === cursor) + 1;
      if (cursor !== undefined && from === 0) {
        throw new Refusal(400, 'INVALID_REQUEST', 'This cursor is not from this list.');
      }
      const shown = found.slice(from, from + limit);
      // With three found and a limit of 2, the first page ends at 2 < 3 and hands out a cursor.
      // The second starts at 2, reaches 4, and ends the walk with a null cursor.
      const hasMore = from + limit < found.length;
      return {
        activities: shown.map((one) => shownActivity(one, origin)),
        hasMore,
        cursor: hasMore ? shown.at(-1)?.id : null,
      };
    });
    const stats = () => {
      const found = activitiesOf(sandbox);
      // Starts from the names rather than the events, so a name without events is still listed,
      // with 0.
      const countBy = (names: readonly string[], of: (one: Activity) => string) =>
        Object.fromEntries(names.map((name) => [name, found.filter((one) => of(one) === name).length]));
      return {
        total: found.length,
        byType: countBy(ACTIVITY_TYPES, (one) => one.type),
        bySeverity: countBy(SEVERITIES, (one) => one.severity),
        volumeUsd: rounded(sumOf(found, ({ detail }) => detail.valueUsd ?? 0)),
      };
    };
    get('/activities/stats', {}, stats);
    get('/activities/:id', {}, ({ named, origin }) => {
      const found = activitiesOf(sandbox).find(({ id }) => id === named('id'));
      if (!found) throw notFound('This activity');
      return shownActivity(found, origin);
    });
    get('/markets/:id/activities', { limit: whole(1, 100), type }, ({ named, query, origin }) => {
      const market = needMarket(sandbox, named('id'));
      // Markets are compared by reference, which needs needMarket and activitiesOf to hand out the
      // same objects.
      const own = activitiesOf(sandbox).filter(
        (one) => one.market === market && (!query.type || one.type === query.type),
      );
      return pageOf(
        'activities',
        own.map((one) => shownActivity(one, origin)),
        query,
      );
    });

    // The same events for those who follow them.
    const streamQuery = {
      limit: whole(1, 100),
      types: listOf(type),
      marketIds: listOf(text),
      minSeverity: severity,
    };
    get('/activity-stream', streamQuery, ({ query, origin }) => {
      // A name that resolves to undefined stays in the list on purpose of the filter: the list is
      // then not empty, so the name matches no market instead of lifting the restriction.
      const markets = (query.marketIds ?? []).map((name) => findMarket(sandbox, name));
      const found = activitiesOf(sandbox).filter(
        (one) =>
          isOneOf(one.type, query.types) &&
          isOneOf<WorldMarket | undefined>(one.market, markets) &&
          SEVERITIES.indexOf(one.severity) >= SEVERITIES.indexOf(query.minSeverity ?? 'LOW'),
      );
      return streamOf(found, query.limit, origin);
    });
    get('/activity-stream/stats', {}, stats);
    get('/activity-stream/market/:id', { limit: whole(1, 100) }, ({ named, query, origin }) => {
      const market = needMarket(sandbox, named('id'));
      return streamOf(
        activitiesOf(sandbox).filter((one) => one.market === market),
        query.limit,
        origin,
      );
    });

    const whaleQuery = {
      ...paging,
      types: listOf(oneOf(WHALE_TYPES)),
      marketIds: listOf(text),
      conditionIds: listOf(text),
      minSeverity: severity,
      minAlphaScore: number(0, 100),
      since: moment,
      traderTiers: listOf(oneOf(TIERS)),
      timeRange: oneOf(Object.keys(TIME_RANGES) as (keyof typeof TIME_RANGES)[]),
      minPositionSize: number(),
      alphaSignals: listOf(oneOf(ALPHA_SIGNALS)),
      /** In percent. */
      minWinRate: number(0, 100),
    };
    get('/enriched-activities', whaleQuery, ({ query, origin }) => {
      // Both kinds of id end up in one list, so a trade passes if its market matches either of
      // them.
      const names = [...(query.marketIds ?? []), ...(query.conditionIds ?? [])];
      const markets = names.map((name) => findMarket(sandbox, name));
      // The later of the two bounds counts. A since of ten days ago with a timeRange of 24h gives
      // the last 24 hours, and without a timeRange nothing older than seven days is returned.
      const since = Math.max(query.since ?? 0, sandbox.now() - TIME_RANGES[query.timeRange ?? '7d']);
      // All conditions must hold together. Types, markets and tiers ask for a match with one of
      // the wanted values, whereas alphaSignals asks that the trade show every wanted sign.
      const found = bigTrades(sandbox).filter((big) => {
        const { alphaSignals, alphaScore } = alphaOf(big);
        const weight = SEVERITIES.indexOf(severityOf(big.valueUsd));
        return (
          isOneOf(whaleTypeOf(big), query.types) &&
          isOneOf<WorldMarket | undefined>(big.market, markets) &&
          weight >= SEVERITIES.indexOf(query.minSeverity ?? 'LOW') &&
          alphaScore >= (query.minAlphaScore ?? 0) &&
          big.trade.at >= since &&
          isOneOf(big.record.tier, query.traderTiers) &&
          big.valueUsd >= (query.minPositionSize ?? 0) &&
          (query.alphaSignals ?? []).every((sign) => alphaSignals.includes(sign)) &&
          big.record.winRate >= (query.minWinRate ?? 0)
        );
      });
      return pageOf(
        'activities',
        found.map((big) => shownWhale(big, origin)),
        query,
      );
    });
  });
}
