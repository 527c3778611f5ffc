/*
 * Turns trader records into the JSON of a wallet and serves it for a filtered list, for a batch of
 * addresses and for a single address. The routes share one builder, so a wallet has the same form
 * in each of them. The list filters, sorts and pages the raw records first, and only the records
 * of the chosen page go through the builder. The builder works out its figures from the open and
 * closed holdings and rounds them on the way out. Its trades, its positions and the finished
 * wallet then pass through withGaps.
 */
import { type Json, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { withGaps } from '../../../world/gaps.ts';
import { marketNames } from '../../../world/markets/marketViews.ts';
import { costOf, type Holding, profitOf, worthOf } from '../../../world/traders/holdings.ts';
import {
  allRecords,
  categoriesOf,
  findRecord,
  GROWTH_TYPES,
  needRecord,
  rounded,
  sumOf,
  type TraderRecord,
} from '../../../world/traders/records.ts';
import { insightsRoutes, number, oneOf, pageOf, paging, text } from '../asked.ts';
import { METRICS } from './leaderboards.ts';
import { capitalProfile, LABELS, labelOf, skillOf } from './traderReads.ts';

/**
 * Every value is undefined, and JSON leaves out a property that is undefined, so a field replaced
 * from such a table vanishes from the answer instead of turning into null.
 */
const WALLET_GAPS: Json = {
  polymarketUsername: undefined,
  winRateShrunk: undefined,
  tradesTracked: undefined,
  netProfitUsd: undefined,
  totalVolumeUsd: undefined,
  lastTradeAt: undefined,
  bayesian: undefined,
  capitalProfile: undefined,
};
const TRADE_GAPS: Json = {
  title: undefined,
  icon: undefined,
  outcome: undefined,
  eventSlug: undefined,
  marketSlug: undefined,
};
const POSITION_GAPS: Json = {
  icon: undefined,
  eventSlug: undefined,
  marketSlug: undefined,
  currentPrice: undefined,
  unrealizedPnl: undefined,
};

/** Everything about one wallet, as its card and its page show it. */
function performanceOf(record: TraderRecord, origin: string): Json {
  const { trader, open, closed, trades } = record;
  // The first match is taken, which is the latest trade only while trades run from newest to
  // oldest. The slice for recentTrades below leans on the same order. The outcome is compared too,
  // since one market can be held on more than one outcome.
  const lastTradeIn = ({ market, outcome }: Holding) =>
    trades.find((trade) => trade.market === market && trade.outcome === outcome)?.at;
  // A holding that broke even is no win.
  const wins = closed.filter((holding) => profitOf(holding) > 0);
  // Value and profit are summed over all wins, while recentWins lists at most the last 12 of them,
  // so the summary can exceed what the list adds up to.
  const winsValue = sumOf(wins, worthOf);
  const winsProfit = sumOf(wins, profitOf);
  // Trades are told apart by transactionHash. Positions set none here, so their key falls back to
  // conditionId.
  const lacking = (gaps: Json) => (part: Json) =>
    withGaps(part, `${trader.wallet} ${part.transactionHash ?? part.conditionId}`, gaps);
  // winRateShrunk adds five wins and five losses, which pulls short records towards 50: 3 wins
  // among 4 closed holdings give (3 + 5) / (4 + 10) * 100 = 57.1, not 75. Without closed holdings
  // it is 50, with no division by zero. The rates in categoryBias are parts of one, while winRate
  // is a percentage. avgWinSize divides by at least 1, so a trader without wins gets 0.
  const wallet: Json = {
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
    // What open positions stand at is told apart, in the summary below.
    netProfitUsd: rounded(record.realizedUsd),
    totalVolumeUsd: rounded(record.volumeUsd),
    lastTradeAt: record.lastTradeAt ?? undefined,
    recentTrades: trades
      .slice(0, 10)
      .map(({ id, market, outcome, side, shares, price, at }) => ({
        ...marketNames(market, origin),
        side,
        valueUsd: rounded(shares * price),
        timestamp: at,
        asset: market.tokenIds[outcome],
        outcome: market.outcomes[outcome],
        transactionHash: id,
      }))
      .map(lacking(TRADE_GAPS)),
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
      activePositions: open
        .map((holding) => ({
          ...marketNames(holding.market, origin),
          position: holding.market.outcomes[holding.outcome],
          investedUsd: rounded(costOf(holding)),
          currentPrice: holding.price,
          currentValue: rounded(worthOf(holding)),
          unrealizedPnl: rounded(profitOf(holding)),
          lastTradeAt: lastTradeIn(holding) ?? holding.openedAt,
        }))
        .sort((one, other) => other.lastTradeAt - one.lastTradeAt)
        .map(lacking(POSITION_GAPS)),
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
  return withGaps(wallet, trader.wallet, WALLET_GAPS);
}

const USUAL_PAGE_SIZE = 50;
/**
 * A longer batch is refused as a whole, not cut short.
 */
const MOST_IN_A_BATCH = 100;

/** The records of wallets: one, several, or all of a kind. */
export function performance(sandbox: Sandbox): void {
  insightsRoutes(sandbox, ({ get, post }) => {
    const listQuery = {
      ...paging,
      label: oneOf(LABELS),
      category: text,
      behavior_tag: oneOf(GROWTH_TYPES),
      sort: oneOf(Object.keys(METRICS) as (keyof typeof METRICS)[]),
      /** Parts of one, unlike the rates of the records. */
      min_win_rate: number(0, 1),
      min_roi: number(-1, 1000),
    };
    get('/traders/performance', listQuery, ({ query, origin }) => {
      const { label, category, behavior_tag: tag, sort = 'pnl', limit = USUAL_PAGE_SIZE, offset } = query;
      // Records count in percent and the query in parts of one, hence the factor of 100:
      // min_win_rate=0.6 keeps records with a winRate of 60 or more. Traders who never traded are
      // left out of the list, though the other two routes can still show them. The filter makes a
      // new array, so sorting does not reorder what allRecords returned. The highest metric comes
      // first.
      const found = allRecords(sandbox)
        .filter(
          (record) =>
            record.lastTradeAt !== null &&
            (!label || labelOf(record) === label) &&
            (!category || record.category === category) &&
            (!tag || record.growthType === tag) &&
            record.winRate >= (query.min_win_rate ?? 0) * 100 &&
            record.roi >= (query.min_roi ?? Number.NEGATIVE_INFINITY) * 100,
        )
        .sort((one, other) => METRICS[sort](other) - METRICS[sort](one));
      const page = pageOf('data', found, { limit, offset });
      return { ...page, data: page.data.map((record) => performanceOf(record, origin)) };
    });
    post('/traders/performance/batch', ['addresses'], ({ addresses }, origin) => {
      if (!Array.isArray(addresses) || addresses.length > MOST_IN_A_BATCH) {
        throw new Refusal(400, 'INVALID_REQUEST', `Send up to ${MOST_IN_A_BATCH} addresses.`);
      }
      // The answers keep the order of the request, and an address sent twice is answered twice.
      return {
        traders: addresses.map((address) => {
          // When no record is found, the entry carries its address without data, so one unknown
          // wallet does not fail the batch.
          const record = findRecord(sandbox, String(address));
          return { address, ...(record && { data: { data: performanceOf(record, origin) } }) };
        }),
      };
    });
    get('/traders/:address/performance', {}, ({ named, person, origin }) => ({
      data: performanceOf(needRecord(sandbox, named('address'), person), origin),
    }));
  });
}
