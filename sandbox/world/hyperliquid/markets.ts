import type { Sandbox } from '../../sandbox.ts';
import type { WorldEvent, WorldMarket } from '../markets/catalogue/worldModel.ts';
import { allEvents, findToken, type TokenPlace } from '../markets/world.ts';
import { drift, hashText } from '../noise.ts';
import { assetPrice } from '../tokens/assets.ts';

/** What can be traded. Orders name a market by its `asset` number, everything else by its `coin`. */
interface Listing {
  coin: string;
  asset: number;
  sizeDecimals: number;
}

/** The main dex has no name. */
export const DEXES = ['', 'xyz'] as const;
export type Dex = (typeof DEXES)[number];

export interface PerpMarket extends Listing {
  kind: 'perp';
  dex: Dex;
  maxLeverage: number;
  priceAt(at: number): number;
}

interface SpotMarket extends Listing {
  kind: 'spot';
  token: string;
  priceAt(at: number): number;
}

/** One side of an outcome; it is held like a spot token. */
interface OutcomeMarket extends Listing {
  kind: 'outcome';
  token: string;
  place: TokenPlace;
}

export type Market = PerpMarket | SpotMarket | OutcomeMarket;

/** Coins that questions are asked about cost here what they cost there. */
const like = (symbol: string) => (at: number) => assetPrice(symbol, at);

const around = (name: string, usual: number, volatility: number) => (at: number) =>
  usual * Math.exp(drift(hashText(`asset/${name}`), at, 0.35) * 0.045 * volatility);

type PerpRow = [coin: string, sizeDecimals: number, maxLeverage: number, priceAt: (at: number) => number];

const perpsFrom = (dex: Dex, firstAsset: number, rows: PerpRow[]): PerpMarket[] =>
  rows.map(([coin, sizeDecimals, maxLeverage, priceAt], index) => ({
    kind: 'perp',
    dex,
    coin,
    asset: firstAsset + index,
    sizeDecimals,
    maxLeverage,
    priceAt,
  }));

const PERPS = [
  ...perpsFrom('', 0, [
    ['BTC', 5, 40, like('BTC')],
    ['ETH', 4, 25, like('ETH')],
    ['SOL', 2, 20, like('SOL')],
    ['XRP', 0, 20, like('XRP')],
    ['DOGE', 0, 10, like('DOGE')],
    ['BNB', 3, 10, like('BNB')],
    ['HYPE', 2, 10, like('HYPE')],
    ['kPEPE', 0, 10, around('kPEPE', 0.0094, 2.2)],
  ]),
  ...perpsFrom('xyz', 110_000, [
    ['xyz:GOLD', 4, 20, like('xyz:GOLD')],
    ['xyz:SILVER', 2, 20, like('xyz:SILVER')],
  ]),
];

export const perpsOf = (dex: Dex): PerpMarket[] => PERPS.filter((market) => market.dex === dex);

/** A token's number is its place in this list. */
export const TOKENS = [
  { name: 'USDC', fullName: null, szDecimals: 8, weiDecimals: 8, isCanonical: true },
  { name: 'PURR', fullName: null, szDecimals: 0, weiDecimals: 5, isCanonical: true },
  { name: 'HYPE', fullName: 'Hyperliquid', szDecimals: 2, weiDecimals: 8, isCanonical: false },
  { name: 'UBTC', fullName: 'Unit Bitcoin', szDecimals: 5, weiDecimals: 10, isCanonical: false },
] as const;

export const tokenNumber = (token: string): number => TOKENS.findIndex(({ name }) => name === token);

export const USDC_TOKEN_ID = '0x6d1e7cde53ba9467b783cb7c530ce054';
/** USDC as a transfer names it. */
export const USDC_TOKEN = `USDC:${USDC_TOKEN_ID}`;

/** All against USDC. Only the first pair has a name; the others go by their number. */
export const SPOT_PAIRS: readonly SpotMarket[] = (
  [
    [TOKENS[1], around('PURR', 0.183, 2.4)],
    [TOKENS[2], like('HYPE')],
    [TOKENS[3], like('BTC')],
  ] as const
).map(([{ name, szDecimals }, priceAt], index) => ({
  kind: 'spot',
  coin: index === 0 ? `${name}/USDC` : `@${index}`,
  asset: 10_000 + index,
  token: name,
  sizeDecimals: szDecimals,
  priceAt,
}));

const FIRST_OUTCOME_ASSET = 100_000_000;

export function outcomeSide(place: TokenPlace): OutcomeMarket {
  const encoding = (place.market.outcomeId ?? 0) * 10 + place.outcome;
  return {
    kind: 'outcome',
    coin: `#${encoding}`,
    token: `+${encoding}`,
    asset: FIRST_OUTCOME_ASSET + encoding,
    sizeDecimals: 0,
    place,
  };
}

export const outcomeSides = (market: WorldMarket): OutcomeMarket[] =>
  ([0, 1] as const).map((outcome) => outcomeSide({ market, outcome }));

/** Whose outcomes they are. Those about anything but prices have pictures. */
export const outcomeVenue = ({ odds }: WorldEvent): string => ('asset' in odds ? 'hyperliquid' : 'out');

export const outcomeEvents = (sandbox: Sandbox) =>
  allEvents(sandbox).filter(({ platform }) => platform === 'hyperliquid');

/** What a lever offers to choose from. */
export const outcomeOptions = (sandbox: Sandbox) =>
  outcomeEvents(sandbox)
    .flatMap(({ markets }) => markets)
    .map(({ outcomeId, question }) => ({ value: String(outcomeId), label: question }));

const LISTED = [...PERPS, ...SPOT_PAIRS];

/** Spelling counts: there is a kPEPE, and no KPEPE. */
export function marketByCoin(sandbox: Sandbox, coin: string): Market | undefined {
  if (!coin.startsWith('#')) return LISTED.find((market) => market.coin === coin);
  const place = findToken(sandbox, coin);
  return place && outcomeSide(place);
}

export function marketByAsset(sandbox: Sandbox, asset: number): Market | undefined {
  if (asset >= FIRST_OUTCOME_ASSET) return marketByCoin(sandbox, `#${asset - FIRST_OUTCOME_ASSET}`);
  return LISTED.find((market) => market.asset === asset);
}

/** Where a balance of this token is traded. */
export function marketByToken(sandbox: Sandbox, token: string): Market | undefined {
  if (token.startsWith('+')) return marketByCoin(sandbox, `#${token.slice(1)}`);
  return SPOT_PAIRS.find((pair) => pair.token === token);
}

/** Spot and outcome orders are listed with those of the main dex. */
export const dexOf = (market: Market): Dex => (market.kind === 'perp' ? market.dex : '');
