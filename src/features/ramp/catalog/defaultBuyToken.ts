import { APP_CHAIN } from '@/core/sdk/chains';
import { getCoinbaseRampCurrencyFromAvailability } from './coinbaseAvailability';
import { getRampDisplayTokenMeta } from './rampAssets';
import type { CoinbaseRampAvailability, RampToken } from './rampTypes';

const PREFERRED_SYMBOLS = ['USDC', 'SOL', 'ETH', 'USDT', 'BNB', 'POL'];

/** The token on which the buy flow opens: a well-known one, if possible one that Coinbase sells. */
export function selectDefaultRampBuyToken(
  tokens: readonly RampToken[],
  availability: CoinbaseRampAvailability | null | undefined,
): RampToken | null {
  const pickFrom = (candidates: readonly RampToken[]) =>
    candidates.find((token) => getCoinbaseRampCurrencyFromAvailability(availability, token)) ?? candidates[0];
  for (const symbol of PREFERRED_SYMBOLS) {
    const named = tokens.filter(
      (token) => (getRampDisplayTokenMeta(token).symbol ?? token.symbol)?.toUpperCase() === symbol,
    );
    const onBase = symbol === 'USDC' ? named.filter(({ chainID }) => chainID === APP_CHAIN.BASE) : [];
    const token = pickFrom(onBase.length > 0 ? onBase : named);
    if (token) return token;
  }
  return pickFrom(tokens) ?? null;
}

/** What a chain's wallet is funded with. */
export function getDefaultRampFundingAsset(
  chain: string,
): { cryptoCurrency: string; network: string } | null {
  if (chain === APP_CHAIN.SOLANA) return { cryptoCurrency: 'USDC', network: 'solana' };
  if (chain === APP_CHAIN.BASE) return { cryptoCurrency: 'ETH', network: 'base' };
  return chain === APP_CHAIN.BSC ? { cryptoCurrency: 'USDT', network: 'bsc' } : null;
}
