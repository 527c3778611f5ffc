import { backend, notFound, numberOf } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { letterArt } from '../../world/markets/artPaths.ts';
import { bookSides } from '../../world/markets/marketViews.ts';
import { verdictDelay } from '../../world/markets/quotes.ts';
import {
  ROUND_ASSETS,
  ROUND_LENGTHS,
  type RoundLength,
  readRoundSlug,
  roundSlug,
  roundStart,
} from '../../world/markets/rounds.ts';
import { findEvent, isTrading, quoteOf, resolutionOf } from '../../world/markets/world.ts';
import { ASSETS, type AssetSymbol, assetPrice, isAsset } from '../../world/tokens/assets.ts';

const CANDLES: Record<RoundLength, string> = {
  '5m': '5m',
  '15m': '15m',
  '1h': '1h',
  '4h': '4h',
  daily: '1d',
};
const SERIES: Record<RoundLength, string> = {
  '5m': '5m',
  '15m': '15m',
  '1h': '1h',
  '4h': '4h',
  daily: 'Daily',
};

/** One round as the up-or-down screens read it. */
export function roundRecord(sandbox: Sandbox, slug: string, includeOrderbook = false) {
  const round = readRoundSlug(slug);
  const event = findEvent(sandbox, slug);
  const market = event?.markets[0];
  if (!round || !event || !market) return undefined;
  const now = sandbox.now();
  const { asset, length } = round;
  const resolution = resolutionOf(sandbox, market);
  const quote = quoteOf(sandbox, market);
  const started = now >= event.startsAt;
  const openPrice = started ? assetPrice(asset, event.startsAt) : null;
  const finalPrice = assetPrice(asset, Math.min(event.endsAt, now));
  const trading = isTrading(sandbox, market);
  const source = { resolutionSource: 'CHAINLINK_STREAMS', resolverWindowSeconds: verdictDelay(event) / 1000 };
  return {
    slug,
    conditionId: market.conditionId,
    marketId: market.id,
    tokenIds: market.tokenIds,
    title: event.title,
    asset,
    assetName: ASSETS[asset].name,
    candleInterval: CANDLES[length],
    candleStartTime: event.startsAt / 1000,
    candleEndTime: event.endsAt / 1000,
    timeRemaining: Math.max(Math.ceil((event.endsAt - now) / 1000), 0),
    ...source,
    lifecycle: resolution ? 'RESOLVED' : trading ? 'OPEN' : 'RESOLVING',
    ...(resolution && {
      resolution: {
        outcome: resolution.winner === 0 ? 'UP' : 'DOWN',
        targetPrice: openPrice,
        finalPrice,
        ...source,
      },
    }),
    upPrice: quote.price,
    downPrice: Number((1 - quote.price).toFixed(4)),
    openPrice,
    targetPrice: openPrice,
    currentPrice: finalPrice,
    hasLiquidity: trading,
    quotes: trading
      ? {
          up: { bestBid: quote.bid, bestAsk: quote.ask },
          down: {
            bestBid: quote.ask === null ? null : Number((1 - quote.ask).toFixed(4)),
            bestAsk: quote.bid === null ? null : Number((1 - quote.bid).toFixed(4)),
          },
        }
      : null,
    tradable: trading,
    tradableReason: trading ? null : 'ROUND_ENDED',
    volume: event.volume24h,
    ...(includeOrderbook && {
      orderbook: { up: bookSides(sandbox, market, 0), down: bookSides(sandbox, market, 1) },
    }),
  };
}

const coin = (origin: string, asset: AssetSymbol) => ({
  asset,
  assetName: ASSETS[asset].name,
  icon: `${origin}${letterArt('coin', asset, ASSETS[asset].color)}`,
  binancePair: `${asset}USDT`,
});

/** The short rounds of each coin, their past and their underlying prices. */
export function upOrDown(sandbox: Sandbox): void {
  const lengths = Object.keys(ROUND_LENGTHS) as RoundLength[];
  const wantedAssets = (asked: string | undefined) =>
    ROUND_ASSETS.filter((asset) => !asked || asset === asked.toUpperCase());
  const clock = () => ({ timestamp: new Date(sandbox.now()).toISOString(), serverTimeMs: sandbox.now() });

  backend(sandbox, (routes) => {
    routes.get('/up-or-down/live', (c) => {
      const { origin } = new URL(c.req.url);
      const data = wantedAssets(c.req.query('asset')).map((asset) => {
        const series = lengths.flatMap((length) => {
          const startsAt = roundStart(length, sandbox.now());
          const at = (start: number) => roundRecord(sandbox, roundSlug(asset, length, start));
          return [
            [`current${SERIES[length]}`, at(startsAt)],
            [`next${SERIES[length]}`, at(startsAt + ROUND_LENGTHS[length])],
          ];
        });
        return { ...coin(origin, asset), ...Object.fromEntries(series) };
      });
      return c.json({ data, ...clock() });
    });

    routes.get('/up-or-down/markets', (c) => {
      const { asset, timeframe, includeOrderbook } = c.req.query();
      const wanted = lengths.filter(
        (length) => !timeframe || timeframe === length || timeframe === CANDLES[length],
      );
      const data = wantedAssets(asset).map((symbol) => ({
        ...coin(new URL(c.req.url).origin, symbol),
        markets: wanted.flatMap((length) =>
          [-1, 0, 1].map((away) => {
            const startsAt = roundStart(length, sandbox.now()) + away * ROUND_LENGTHS[length];
            return roundRecord(sandbox, roundSlug(symbol, length, startsAt), includeOrderbook === 'true');
          }),
        ),
      }));
      return c.json({ data, ...clock() });
    });

    routes.get('/up-or-down/assets', (c) =>
      c.json({ data: ROUND_ASSETS.map((asset) => coin(new URL(c.req.url).origin, asset)) }),
    );

    routes.get('/up-or-down/markets/:slug', (c) => {
      const market = roundRecord(sandbox, c.req.param('slug'), true);
      if (!market) throw notFound('This round');
      return c.json({ market, ...clock() });
    });

    routes.get('/up-or-down/markets/:slug/underlying-history', (c) => {
      const event = findEvent(sandbox, c.req.param('slug'));
      const market = event?.markets[0];
      const asset = event?.odds.kind === 'round' ? event.odds.asset : '';
      if (!event || !market || !isAsset(asset)) throw notFound('This round');
      const end = Math.max(Math.min(sandbox.now(), event.endsAt), event.startsAt);
      const count = Math.max(numberOf(c, 'maxPoints', 400, 2000), 2);
      const step = Math.max((end - event.startsAt) / (count - 1), 1000);
      const points: { timestampMs: number; price: number }[] = [];
      for (let at = event.startsAt; at < end; at += step) {
        points.push({ timestampMs: Math.round(at), price: assetPrice(asset, at) });
      }
      points.push({ timestampMs: end, price: assetPrice(asset, end) });
      const targetPrice = assetPrice(asset, event.startsAt);
      const resolution = resolutionOf(sandbox, market);
      return c.json({
        startTimeMs: event.startsAt,
        endTimeMs: event.endsAt,
        targetPrice,
        points,
        resolverFeed: `CHAINLINK_${asset}_USD`,
        ...(resolution && {
          resolution: {
            outcome: resolution.winner === 0 ? 'UP' : 'DOWN',
            targetPrice,
            finalPrice: assetPrice(asset, event.endsAt),
            resolverFeed: `CHAINLINK_${asset}_USD`,
          },
        }),
      });
    });
  });
}
