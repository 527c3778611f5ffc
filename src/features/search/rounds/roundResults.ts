/*
 * Turns a query and the catalogue of coin groups into scored rows. The query is reduced to
 * lower-case words, which decide both whether rounds are asked for and which coins count. The
 * builder then walks the timeframes of the wanted coins, takes the current and the next round of
 * each, drops what is over or already listed, and scores the rest. The time is read once per call,
 * so all rows are judged by the same second.
 */
import type { UpOrDownAssetGroup, UpOrDownMarket } from '@/core/rounds/round';
import { readServerSeconds } from '@/core/serverClock';
import type { PredictionSmartSearchResult } from '../answers/searchRecords';

/** Rows for the short price rounds of coins, made from the app's own live catalogue. */

const ASSET_WORDS = new Map([
  ['BTC', ['btc', 'bitcoin']],
  ['ETH', ['eth', 'ethereum']],
  ['SOL', ['sol', 'solana']],
  ['XRP', ['xrp', 'ripple']],
  ['HYPE', ['hype', 'hyperliquid']],
  ['BNB', ['bnb', 'binance']],
  ['DOGE', ['doge', 'dogecoin']],
]);
/**
 * Matched as whole words: "around" does not count as "round", and the plural needs its own entry.
 */
const ROUND_WORDS = ['up or down', 'updown', 'round', 'rounds'];
/** Shorter rounds come first. */
const TIMEFRAMES = ['5m', '15m', '1h', '4h', 'daily'];

/** "BTC: up or down?" becomes " btc up or down ", in which whole words can be found. */
const toWords = (query: string) =>
  ` ${query
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, ' ')
    .trim()} `;
const hasWord = (words: string, phrases: readonly string[]) =>
  phrases.some((phrase) => words.includes(` ${phrase} `));

/**
 * The coins come in the order of the map, not of the query. An empty list means that no coin was
 * named, which the builder takes as leave to use all groups.
 */
function findAssets(query: string): string[] {
  const words = toWords(query);
  return [...ASSET_WORDS].filter(([, names]) => hasWord(words, names)).map(([asset]) => asset);
}

export const isUpOrDownSmartSearchQuery = (query: string): boolean =>
  hasWord(toWords(query), ROUND_WORDS) || findAssets(query).length > 0;

export function buildUpOrDownSmartSearchResults({
  groupedMarkets,
  query,
  nowSeconds = readServerSeconds(),
  limit = 20,
}: {
  groupedMarkets: readonly UpOrDownAssetGroup[] | undefined;
  query: string;
  nowSeconds?: number;
  limit?: number;
}): PredictionSmartSearchResult[] {
  const requested = findAssets(query);
  // Keyed by slug, as one round can stand under several timeframes; the first to bring it sets its
  // label and score.
  const rows = new Map<string, PredictionSmartSearchResult>();
  for (const group of groupedMarkets ?? []) {
    if (requested.length > 0 && !requested.includes(group.asset)) continue;
    for (const [timeframe, { current, upcoming }] of Object.entries(group.timeframes)) {
      for (const round of [current, upcoming[0]]) {
        // A catalogue that is a little old still lists rounds that are over.
        const { candleStartTime = 0, candleEndTime = 0 } = round ?? {};
        // A round that ends at this very second is over, and one without an end time is read as
        // ending at 0.
        if (!round || round.isResolved || candleEndTime <= nowSeconds || rows.has(round.slug)) continue;
        const isLive = candleStartTime <= nowSeconds;
        const rank = TIMEFRAMES.includes(timeframe) ? TIMEFRAMES.indexOf(timeframe) : TIMEFRAMES.length;
        // Running outweighs any timeframe: the lowest live score without a named coin is 100 + 10
        // - 5 = 105, the highest upcoming one 100. The 20 goes to all rows of a call or to none.
        const score = 100 + (requested.length > 0 ? 20 : 0) + (isLive ? 10 : 0) - rank;
        rows.set(round.slug, { ...toRow(round, group, timeframe, isLive), score });
      }
    }
  }
  // Cut only after sorting, so the limit drops the lowest scores; equal scores keep the
  // catalogue's order.
  return [...rows.values()].sort((one, other) => other.score - one.score).slice(0, limit);
}

function toRow(
  round: UpOrDownMarket,
  group: UpOrDownAssetGroup,
  timeframe: string,
  isLive: boolean,
): Omit<PredictionSmartSearchResult, 'score'> {
  const { asset } = group;
  const { slug, upPrice, downPrice, volume24h, liquidity, candleEndTime = 0 } = round;
  const assetName = round.assetFullName || group.assetName;
  // Only a missing price becomes null; a price of 0 is kept and counts in the difference.
  const currentPrice = round.currentPrice ?? null;
  const targetPrice = round.openPrice ?? null;
  return {
    id: slug,
    type: 'up_or_down_market',
    platform: 'up_or_down',
    badge: 'Up or Down',
    title: `${assetName} Up or Down`,
    subtitle: `${asset} · ${timeframe} round`,
    imageUrl: round.icon || round.image || group.icon,
    volume24h,
    liquidity,
    status: isLive ? 'live' : 'open',
    reason: isLive ? 'live' : undefined,
    upOrDown: {
      asset,
      assetName,
      timeframe,
      currentPrice,
      targetPrice,
      priceDelta: currentPrice !== null && targetPrice !== null ? currentPrice - targetPrice : null,
      upProbability: upPrice,
      downProbability: downPrice,
      candleEndTime,
    },
    // Without tokens: a press opens the round, which is over too soon to be bought from a list.
    quickOutcomes: [
      { id: `${slug}:up`, label: 'Up', probability: upPrice, price: upPrice },
      { id: `${slug}:down`, label: 'Down', probability: downPrice, price: downPrice },
    ],
    action: { type: 'open_up_or_down', slug },
  };
}
