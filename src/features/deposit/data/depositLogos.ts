/*
 * Builds the lookup tables from which destinations, tokens and chains get their pictures, once
 * when the module loads. Keys must be spelled as the tables hold them, symbols in capitals and
 * chain ids as decimal text; any other key finds undefined.
 */
import { coinLogo } from '@/core/chains/endpoints';
import { type ChainLogo, chainLogos } from '@/core/sdk/chainLogos';
import { env } from '@/core/sdk/environment';
import type { DepositDestination } from './depositOptions';

/** Shown where a destination has no logo. */
export const DESTINATION_ICONS = {
  crypto: 'wallet-outline',
  perps: 'stats-chart-outline',
  polymarket: 'flag-outline',
} as const satisfies Record<DepositDestination, string>;

/**
 * The type allows undefined, for which `DESTINATION_ICONS` has the substitute. Both records are
 * keyed by destination, so a new one does not compile until it has an entry in each.
 */
export const DESTINATION_LOGOS: Readonly<Record<DepositDestination, ChainLogo | undefined>> = {
  crypto: { uri: `${env.CDN_URL}/perp-logos/1.png` },
  perps: chainLogos.hyperliquid,
  polymarket: chainLogos.polymarket,
};

/**
 * Split at single spaces, so a double space would add an empty symbol. Aliases are entered
 * afterwards and would win over an equal symbol here; WSOL, for instance, gets the picture of SOL.
 */
const PICTURED =
  'AAVE ASTER AVAX BNB CAKE DOGE ETH EURC HYPE JUP LINK MORPHO ONDO PAXG PUSD RAY RENDER SOL TON TWT UNI USDC USDT VIRTUAL WBTC WETH WHYPE XAUT';
/** These wear the picture of another. */
const ALIASES = { WAVAX: 'AVAX', WBNB: 'BNB', WSOL: 'SOL', TONCOIN: 'TON', CBBTC: 'WBTC' };

/** By token symbol in capitals. */
export const TOKEN_LOGO_URIS: ReadonlyMap<string, string> = new Map([
  ...PICTURED.split(' ').map((symbol) => [symbol, coinLogo(symbol)] as const),
  ...Object.entries(ALIASES).map(([symbol, pictured]) => [symbol, coinLogo(pictured)] as const),
]);

/** By decimal chain id. Two ids name Solana. */
export const CHAIN_LOGOS_BY_ID: ReadonlyMap<string, ChainLogo | undefined> = new Map(
  Object.entries({
    1: chainLogos.ethereum,
    10: chainLogos.optimism,
    56: chainLogos.bsc,
    137: chainLogos.polygon,
    143: chainLogos.monad,
    999: chainLogos.hyperevm,
    4663: chainLogos.robinhood,
    8453: chainLogos.base,
    42161: chainLogos.arbitrum,
    57073: chainLogos.ink,
    8253038: chainLogos.bitcoin,
    728126428: chainLogos.tron,
    792703809: chainLogos.solana,
    1151111081099710: chainLogos.solana,
  }),
);
