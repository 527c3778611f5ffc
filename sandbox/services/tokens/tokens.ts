/*
 * Serves token prices, charts, search, metadata, holders, transfers and network fees from the
 * sandbox's catalogue. Most routes find their token through asked and add figures from marketOf or
 * candles. Prices depend on the token and the sandbox's time, while other figures come from
 * hashes, so nothing is stored and the same question at the same moment gets the same answer.
 */
import type { Context } from 'hono';
import { backend, digest, notFound, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import { chanceAt, hashText } from '../../world/noise.ts';
import {
  type ChainKey,
  dayChange,
  findToken,
  isChainKey,
  LISTED_TOKENS,
  type ListedToken,
  tokenPrice,
} from '../../world/tokens/catalogue.ts';
import { findStrayToken } from '../../world/tokens/strayTokens.ts';

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;

/** How long a chart reaches back, and how far apart its points stand. */
const FRAMES: Record<string, [reach: number, step: number]> = {
  '1H': [60 * MINUTE, MINUTE],
  '24H': [DAY, 15 * MINUTE],
  '1D': [DAY, 15 * MINUTE],
  '7D': [7 * DAY, 120 * MINUTE],
  '1W': [7 * DAY, 120 * MINUTE],
  '30D': [30 * DAY, 480 * MINUTE],
  '1M': [30 * DAY, 480 * MINUTE],
  '1Y': [365 * DAY, 5 * DAY],
};

/**
 * Wei in one gwei. It must stand above GAS, whose entries use it while the module loads.
 */
const GWEI = 1e9;

/** The network fees of each chain: price, usual tip and coins to keep back. */
const GAS = {
  /** In lamports: for a signature, and for each compute unit. */
  solana: {
    gasPrice: 5000,
    priorityLow: 0.001,
    priorityMedium: 0.01,
    priorityHigh: 0.1,
    recommendedReserve: 0.003,
  },
  /** These are in wei. */
  bsc: gasIn(GWEI, [0.1, 0.05, 0.1, 0.2], 0.0008),
  base: gasIn(GWEI, [0.012, 0.001, 0.002, 0.01], 0.00005),
  polygon: gasIn(GWEI, [32, 30, 31, 40], 0.2),
  robinhood: gasIn(GWEI, [0.02, 0.01, 0.01, 0.02], 0.00005),
};

const CHAIN_KEYS = Object.keys(GAS) as ChainKey[];

/**
 * Can be called in GAS above because function declarations are hoisted; as a constant arrow
 * function it would fail on load. The prices are the gas price and then the low, medium and high
 * tips. Rounding keeps them whole: 0.1 gwei becomes 100000000 wei. The reserve is not multiplied,
 * as it is counted in coins.
 */
function gasIn(unit: number, prices: [number, number, number, number], recommendedReserve: number) {
  const [gasPrice, priorityLow, priorityMedium, priorityHigh] = prices.map((price) =>
    Math.round(price * unit),
  );
  return { gasPrice, priorityLow, priorityMedium, priorityHigh, recommendedReserve };
}

export function tokens(sandbox: Sandbox): void {
  const marketOf = (token: ListedToken) => {
    const price = tokenPrice(token, sandbox.now());
    // Market cap follows from an assumed supply: at a price of 2, a token that is no meme gets 800
    // million.
    const supply = token.categories.includes('meme') ? 7e13 : 4e8;
    return {
      price,
      priceUsd: price,
      priceChange24h: dayChange(token, sandbox.now()),
      marketCap: Math.round(price * supply),
      volume24h: 1_000_000 + (hashText(token.address) % 90_000_000),
      liquidity: 500_000 + (hashText(token.symbol) % 40_000_000),
    };
  };
  // The address comes from the query unless a route passes one from its path. The chain falls back
  // to solana, and an unknown token ends the request.
  const asked = (c: Context, address = c.req.query('address')): ListedToken => {
    const token = findToken(c.req.query('chain') ?? 'solana', address);
    if (!token) throw notFound('This token');
    return token;
  };
  const candles = (c: Context) => {
    const token = asked(c);
    // Case does not matter, and an unknown frame gets the one-day chart with 15-minute steps.
    const [reach, step] = FRAMES[(c.req.query('timeFrame') ?? '24H').toUpperCase()] ?? [DAY, 15 * MINUTE];
    // Rounded down to a whole step, so the points stay in place between requests and move on only
    // when a step is complete.
    const end = Math.floor(sandbox.now() / step) * step;
    // The number of points is reach divided by step: 96 for a day and 84 for a week. Both must
    // therefore divide evenly.
    return Array.from({ length: reach / step }, (_, index) => {
      // Marks the end of a candle, so the last of 96 lands exactly on end.
      const at = end - reach + (index + 1) * step;
      // Five prices from the start of the step to its end. High and low are taken from these, so
      // they always enclose open and close, and each candle opens at the price where the one
      // before it closed.
      const inside = [0, 0.25, 0.5, 0.75, 1].map((part) => tokenPrice(token, at - step * (1 - part)));
      return {
        unixTime: Math.floor(at / 1000),
        o: inside[0],
        h: Math.max(...inside),
        l: Math.min(...inside),
        c: tokenPrice(token, at),
        v: Math.round(chanceAt(hashText(token.address), at / step) * 500_000),
      };
    });
  };

  backend(sandbox, (routes) => {
    routes.get('/listedTokens', (c) => {
      const chain = c.req.query('chain');
      return c.json(chain ? LISTED_TOKENS.filter(({ chainID }) => chainID === chain) : LISTED_TOKENS);
    });
    routes.get('/trending-tokens', (c) => {
      const chain = c.req.query('chain');
      const trending = LISTED_TOKENS.filter(
        (token) => (!chain || token.chainID === chain) && !token.categories.includes('stablecoin'),
      );
      const rows = trending.map((token) => ({ ...token, ...marketOf(token) }));
      // Biggest gain first. Sorting in place is harmless, as rows was made by map and is not the
      // catalogue's own list.
      return c.json({ trendingTokens: rows.sort((a, b) => b.priceChange24h - a.priceChange24h) });
    });
    routes.get('/token-info', (c) => {
      const token = asked(c);
      return c.json({ ...token, ...marketOf(token) });
    });
    routes.get('/history-price', (c) =>
      c.json(candles(c).map(({ unixTime, c: value }) => ({ unixTime, value }))),
    );
    routes.get('/price-ohlcv', (c) => c.json(candles(c)));
    routes.get('/token-security', (c) => {
      const address = c.req.query('address');
      // The request names no chain, so the address is tried on the chain of each listed token, and
      // the first that leads back to itself wins.
      const token = LISTED_TOKENS.find((listed) => findToken(listed.chainID, address) === listed);
      if (!token) throw notFound('This token');
      return c.json({
        address: token.address,
        isVerified: token.verified,
        mintable: false,
        freezable: false,
        risk: 'low',
      });
    });
    routes.get('/birdeye-token-search', (c) => {
      const { query = '', chain, limit = '20', offset = '0' } = c.req.query();
      const matching = LISTED_TOKENS.filter(
        (token) =>
          (!chain || token.chainID === chain) &&
          `${token.symbol} ${token.name} ${token.address}`.toLowerCase().includes(query.toLowerCase()),
      );
      const page = matching.slice(Number(offset), Number(offset) + Number(limit));
      return c.json({ success: true, data: page.map((token) => ({ ...token, ...marketOf(token) })) });
    });
    routes.get('/token-metadata', (c) => {
      // Stray tokens are tried first, because asked throws for a token that it cannot find. The
      // undefined logo gives both kinds the same fields to unpack.
      const stray = findStrayToken(c.req.query('chain') ?? '', c.req.query('address'));
      const token = stray ? { ...stray, logoURI: undefined } : asked(c);
      const { chainID: chain, address, name, symbol, decimals, logoURI } = token;
      const data = withGaps({ address, name, symbol, chain, decimals, logoURI }, address, {
        name: undefined,
        logoURI: undefined,
      });
      return c.json({ success: true, data });
    });
    routes.get('/tokens/:address/holders', (c) => {
      const token = asked(c, c.req.param('address'));
      // Shares fall with rank: 12 / 1.5 is 8 percent for the first, then 4.8 and 3.43. All twenty
      // together hold about 36 percent, which leaves room for the remaining holders.
      const holders = Array.from({ length: 20 }, (_, rank) => ({
        address: `0x${digest('holder', token.address, rank).slice(0, 40)}`,
        percentage: Number((12 / (rank + 1.5)).toFixed(2)),
      }));
      return c.json({ total: token.holders, holders });
    });
    routes.get('/tokens/:address/transfers', (c) => {
      const token = asked(c, c.req.param('address'));
      // Minutes since the epoch serve as block numbers, with one transfer in each. Hash and amount
      // depend on the block, so a transfer keeps them as it grows older; times 60, the block gives
      // its timestamp in seconds.
      const block = Math.floor(sandbox.now() / MINUTE);
      const transfers = Array.from({ length: 20 }, (_, age) => ({
        txHash: `0x${digest('transfer', token.address, block - age)}`,
        from: `0x${digest('holder', token.address, age % 7).slice(0, 40)}`,
        to: `0x${digest('holder', token.address, age % 5).slice(0, 40)}`,
        amount: Number((chanceAt(hashText(token.address), block - age) * 1000).toFixed(4)),
        timestamp: (block - age) * 60,
      }));
      return c.json({ transfers });
    });

    const gasOf = (chain: ChainKey) =>
      withGaps(GAS[chain], chain, { priorityMedium: undefined, recommendedReserve: undefined });
    routes.get('/gas/all', (c) =>
      c.json(Object.fromEntries(CHAIN_KEYS.map((chain) => [chain, gasOf(chain)]))),
    );
    routes.get('/gas/:chain', (c) => {
      const chain = c.req.param('chain');
      // The check also narrows the text to ChainKey, which gasOf needs to find an entry in GAS.
      if (!isChainKey(chain)) throw new Refusal(400, 'CHAIN_NOT_SUPPORTED', 'This chain is not supported.');
      return c.json(gasOf(chain));
    });
  });
}
