import base from '@assets/images/chains/base.png';
import bsc from '@assets/images/chains/bsc.png';
import hyperliquid from '@assets/images/chains/hyperliquid.png';
import polymarket from '@assets/images/chains/polymarket.png';
import robinhood from '@assets/images/chains/robinhood.png';
import solana from '@assets/images/chains/solana.png';
import usdc from '@assets/images/chains/usdc.png';
import { env } from './environment';

/** A picture that comes with the app, or the address of one. */
export type ChainLogo = number | { uri: string };

const remote = (chain: string): ChainLogo => ({ uri: `${env.CDN_URL}/chains/${chain}.png` });

/** The logo of each chain key, and of a few brands that stand beside chains. */
export const chainLogos: Readonly<Record<string, ChainLogo | undefined>> = {
  solana,
  bsc,
  base,
  robinhood,
  arbitrum: remote('arbitrum'),
  bitcoin: remote('bitcoin'),
  ethereum: remote('ethereum'),
  hyperevm: remote('hyperevm'),
  ink: remote('ink'),
  monad: remote('monad'),
  optimism: remote('optimism'),
  tron: remote('tron'),
  polygon: remote('polygon'),
  usdc,
  HL: hyperliquid,
  hyperliquid,
  HYPERLIQUID: hyperliquid,
  polymarket,
};
