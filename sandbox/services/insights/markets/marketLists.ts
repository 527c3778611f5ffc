/*
 * Ranks, filters and pages markets, and sums up whole events. The ranked market lists start from
 * openMarkets, join the names from row with figures from views.ts, then sort or filter before
 * pageOf cuts the page, so totals count the whole filtered list. Routes with a body find their
 * markets through marketsIn, and event routes pass needEvent before any figure is gathered.
 * Nothing is kept here between requests.
 */
import { type Json, notFound, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import type { WorldEvent, WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { listedEvents } from '../../../world/markets/eventLists.ts';
import { marketNames } from '../../../world/markets/marketViews.ts';
import { findEvent, findMarket, isTrading } from '../../../world/markets/world.ts';
import { allRecords, isSmart, recordsOf, rounded, sumOf } from '../../../world/traders/records.ts';
import { insightsRoutes, moment, number, oneOf, pageOf, paging, whole } from '../asked.ts';
import { toWinner } from '../traders/leaderboards.ts';
import { shownSmartMoney } from './marketReads.ts';
import {
  alphaOfMarket,
  edgeOf,
  MARKET_TIERS,
  shownPosition,
  smartMoneyOf,
  smartPositions,
  spreadOf,
  tierOf,
  tradeScoreOf,
  volumeAnomalyOf,
} from './views.ts';

/**
 * Each named market costs its own pass over the trader records, so this bounds the work of one
 * request.
 */
const MOST_MARKETS = 50;

/** Lists of markets by what the analytics say of them, and the same for whole events. */
export function marketLists(sandbox: Sandbox): void {
  /** Each open event's leading market. */
  const openMarkets = () =>
    listedEvents(sandbox, ['polymarket'])
      .flatMap(({ markets }) => markets.slice(0, 1))
      .filter((market) => isTrading(sandbox, market));
  // Shared head of a list row. Callers spread their figures after it, so a figure with the same
  // name would replace the one given here.
  const row = (market: WorldMarket, origin: string) => ({
    ...marketNames(market, origin),
    marketId: `polymarket:${market.id}`,
    tier: tierOf(market),
    volume24h: market.event.volume24h,
    endDate: new Date(market.event.endsAt).toISOString(),
  });
  /** The markets that a body names; ones that nobody knows are left out. */
  const marketsIn = ({ conditionIds }: Json): WorldMarket[] => {
    // The list check must come first: the element check below calls every, which a value that
    // isn't a list may not have. An empty list passes and leads to an empty answer.
    const isList = Array.isArray(conditionIds) && conditionIds.length <= MOST_MARKETS;
    if (!isList || !conditionIds.every((id) => typeof id === 'string')) {
      throw new Refusal(
        400,
        'INVALID_REQUEST',
        `conditionIds must be a list of at most ${MOST_MARKETS} texts.`,
      );
    }
    // The order of the body is kept and a repeated id gives a repeated row. Three ids of which one
    // is unknown give two rows, so callers must match rows by conditionId, not by place.
    return conditionIds.map((id) => findMarket(sandbox, id)).filter((market) => market !== undefined);
  };
  const needEvent = (id: string): WorldEvent => {
    const event = findEvent(sandbox, id);
    if (!event) throw notFound('This event');
    return event;
  };
  // Positions are taken out of each market's summary, which keeps raw trader records out of the
  // answer. The event's total adds up market totals that are already rounded.
  const eventMoney = ({ id, platform, markets }: WorldEvent) => {
    const all = markets.map((market) => {
      const { positions: _, ...summary } = smartMoneyOf(sandbox, market);
      return summary;
    });
    const totalValueUsd = rounded(sumOf(all, (one) => one.totalValueUsd));
    return { eventId: `${platform}:${id}`, totalValueUsd, markets: all };
  };
  const eventAlpha = ({ id, platform, markets }: WorldEvent) => {
    const all = markets.map((market) => alphaOfMarket(sandbox, market));
    // An event is as strong as its best market: scores of 10, 40 and 25 give 40, not their
    // average.
    const alphaScore = Math.max(...all.map((one) => one.alphaScore));
    return { eventId: `${platform}:${id}`, alphaScore, markets: all };
  };

  insightsRoutes(sandbox, ({ get, post }) => {
    const limit = whole(1, 100);

    get('/markets/efficiency-rankings', { limit, sort: oneOf(['spread', 'volume']) }, ({ query, origin }) => {
      // A market without a spread counts as 1, so it sorts behind one at 0.02. Without a sort
      // parameter the narrowest spread comes first; volume puts the largest first.
      const all = openMarkets()
        .map((market) => ({ ...row(market, origin), spread: spreadOf(sandbox, market).spread ?? 1 }))
        .sort((one, other) =>
          query.sort === 'volume' ? other.volume24h - one.volume24h : one.spread - other.spread,
        );
      return pageOf('markets', all, query);
    });
    get('/markets/volume-anomalies', { limit, min_anomaly: number() }, ({ query, origin }) => {
      // The filter needs the computed anomaly, so that is worked out for each open market before
      // paging.
      const all = openMarkets()
        .map((market) => ({ ...row(market, origin), ...volumeAnomalyOf(sandbox, market) }))
        .filter(({ anomaly }) => anomaly >= (query.min_anomaly ?? 0))
        .sort((one, other) => other.anomaly - one.anomaly);
      return pageOf('markets', all, query);
    });
    get('/markets/tiers', { limit }, ({ query, origin }) => {
      const all = openMarkets();
      return {
        tiers: MARKET_TIERS.map((tier) => {
          // Counted before the cut: a tier with 34 markets reports 34 even when 10 are shown. The
          // limit holds for each tier separately.
          const own = all.filter((market) => tierOf(market) === tier);
          const shown = own.slice(0, query.limit ?? 10).map((market) => row(market, origin));
          return { tier, total: own.length, markets: shown };
        }),
      };
    });
    const screen = { ...paging, tier: oneOf(MARKET_TIERS), min_volume: number(), max_end_date: moment };
    get('/markets/screener', screen, ({ query, origin }) => {
      // An absent parameter falls back to a bound that lets everything through: no tier check, a
      // least volume of 0 and an endless end date. Both bounds are inclusive.
      const all = openMarkets().filter(
        (market) =>
          (!query.tier || tierOf(market) === query.tier) &&
          market.event.volume24h >= (query.min_volume ?? 0) &&
          market.event.endsAt <= (query.max_end_date ?? Number.POSITIVE_INFINITY),
      );
      const shown = all.map((market) => ({ ...row(market, origin), ...tradeScoreOf(sandbox, market) }));
      return pageOf('markets', shown, query);
    });
    post('/markets/edge-scores', ['conditionIds'], (body) => ({
      scores: marketsIn(body).map((market) => edgeOf(sandbox, market)),
    }));

    get('/events/:id/smart-money', {}, ({ named }) => eventMoney(needEvent(named('id'))));
    get('/event/:id/alpha', {}, ({ named }) => eventAlpha(needEvent(named('id'))));
    // The order of the spread matters: eventAlpha brings a markets list of its own, and the later
    // markets key replaces it with trade scores. The alphaScore and eventId remain.
    get('/events/:id/intelligence', {}, ({ named }) => {
      const event = needEvent(named('id'));
      return {
        ...eventAlpha(event),
        smartMoney: eventMoney(event),
        markets: event.markets.map((market) => tradeScoreOf(sandbox, market)),
      };
    });
    post('/events/smart-money', ['conditionIds'], (body) => ({
      markets: marketsIn(body).map((market) => shownSmartMoney(sandbox, market)),
    }));

    get('/smart-money/whales', { limit }, ({ query, origin }) => {
      // No sort is needed, as smartPositions already puts the largest first. One trader can fill
      // several rows, one for each open position.
      const all = smartPositions(sandbox).map((position) => ({
        ...marketNames(position.holding.market, origin),
        ...shownPosition(position),
      }));
      return pageOf('positions', all, query);
    });
    get('/smart-money/top-traders', { limit }, ({ query }) => {
      // The filter makes a new array, so sorting in place leaves the order of the records from
      // allRecords alone.
      const all = allRecords(sandbox)
        .filter(isSmart)
        .sort((one, other) => other.sharpe - one.sharpe);
      return pageOf('traders', all.map(toWinner), query);
    });
    get('/health', {}, () => ({
      status: 'ok',
      recordsAt: new Date(recordsOf(sandbox).at).toISOString(),
    }));
  });
}
