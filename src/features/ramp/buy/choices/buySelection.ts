import { APP_CHAIN } from '@/core/sdk/chains';
import { selectDefaultRampBuyToken } from '../../catalog/defaultBuyToken';
import { matchesRampTokenRequest } from '../../catalog/rampAssets';
import type { CoinbaseRampAvailability, RampToken, RampTokenRequest } from '../../catalog/rampTypes';

/** The token that was asked for, and never another in its place. Only who asks for none gets the usual one. */
export function resolveBuyToken(
  tokens: readonly RampToken[],
  wanted: RampTokenRequest | undefined,
  availability: CoinbaseRampAvailability | null,
): RampToken | undefined {
  if (!wanted?.address && !wanted?.symbol)
    return selectDefaultRampBuyToken(tokens, availability) ?? undefined;
  return tokens.find((token) => matchesRampTokenRequest(token, wanted, { requireExactAddress: true }));
}

/** The person's own address on a chain; all chains but Solana share one. */
export function getOwnAddress(
  wallet: { solanaAddress: string; bnbAddress: string } | null,
  chain: string,
): string | undefined {
  return (chain === APP_CHAIN.SOLANA ? wallet?.solanaAddress : wallet?.bnbAddress) || undefined;
}

/** The typed amount as a number; 0 while it is none. */
export function readFiatAmount(text: string): number {
  const amount = Number(text);
  return Number.isFinite(amount) && amount > 0 ? amount : 0;
}
