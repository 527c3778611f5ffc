import { normalizeAddress } from '../identity/assetKey';
import type { TokenRecord } from '../identity/tokenIdentity';
import type { BalanceReader } from '../prices/priceHooks';
import { isNativeGasToken, NATIVE_TOKEN_META } from './constants';

type HeldToken = TokenRecord & { isNative?: boolean | null };

const nativeCoins: Readonly<Record<string, { address: string } | undefined>> = NATIVE_TOKEN_META;

const isNative = (token: HeldToken, chain: string) =>
  token.isNative === true || isNativeGasToken(token, chain);

/** Every address under which a token's balance may stand: a native coin also goes by its chain's marker. */
export function getSwapTokenBalanceAddresses(
  token?: HeldToken | null,
  fallbackChain?: string | null,
): string[] {
  const chain = token?.chainID ?? fallbackChain;
  if (!token || !chain) return [];
  const own = token.address ? [token.address] : [];
  const marker = isNative(token, chain) ? nativeCoins[chain]?.address : undefined;
  if (!marker || normalizeAddress(chain, token.address ?? '') === normalizeAddress(chain, marker)) return own;
  return [...own, marker];
}

/** How much of a token is held, for display and ranking; never less than 0. */
export function getSwapTokenBalance(
  token: HeldToken | null | undefined,
  getTokenBalance: BalanceReader,
  fallbackChain?: string | null,
): number {
  const chain = token?.chainID ?? fallbackChain;
  if (!token || !chain) return 0;
  const kind = isNative(token, chain) ? 'native' : 'token';
  const addresses = getSwapTokenBalanceAddresses(token, chain);
  return Math.max(0, ...addresses.map((address) => getTokenBalance(address, chain, kind) || 0));
}

export function getTokenSelectorBalance(token: HeldToken, getTokenBalance: BalanceReader): number {
  return getSwapTokenBalance(token, getTokenBalance);
}
