import { isAnySolMint, SOL_MINTS } from '@/core/chains/nativeSol';
import { type AssetKind, formatAssetKey, normalizeAddress, tryFormatAssetKey } from './assetKey';
import { readAssetKeyV2, type TokenRecord } from './tokenIdentity';

const TOKEN_KEY = /^([a-z][a-z0-9-]{0,31}):token:(.+)$/;
const BARE_EVM_ADDRESS = /^0x[\da-fA-F]{40}$/;

/** The key under which the price store holds an id. Only a mint in a Solana asset key keeps its letter case. */
export function normalizePriceIdentity(id: string, chain?: string | null, kind: AssetKind = 'token'): string {
  const text = id.trim();
  if (chain) {
    const key = chain.trim().toLowerCase();
    return kind === 'native' ? `${key}:native` : `${key}:token:${normalizeAddress(key, text)}`;
  }
  const [, ownChain, address] = TOKEN_KEY.exec(text) ?? [];
  return ownChain && address
    ? formatAssetKey({ chain: ownChain, kind: 'token', address })
    : text.toLowerCase();
}

/** An id as the server is asked for it: a bare Solana mint must keep its letter case there. */
export function normalizePriceAssetId(id: string | null | undefined): string | undefined {
  const text = id?.trim();
  if (!text) return undefined;
  return BARE_EVM_ADDRESS.test(text) ? text.toLowerCase() : text;
}

/** The ids in the server's form, without blanks and repeats, in their order. */
export function normalizePriceAssetIds(ids: readonly (string | null | undefined)[]): string[] {
  return [...new Set(ids.map(normalizePriceAssetId))].filter((id) => id !== undefined);
}

/** The one id to look a token's price up by; empty when it has none. */
export function getTokenPriceIdentityKey(
  token: TokenRecord | null | undefined,
  fallbackChain?: string | null,
): string {
  if (!token) return '';
  const given = token.priceAssetId?.trim();
  if (given) return given;
  const asset = readAssetKeyV2(token);
  if (asset) return formatAssetKey(asset);
  return keyOnChain(token.chainID ?? fallbackChain, token.is_native === true, token.address) ?? '';
}

/** Every id under which a token's price may arrive. The first one that has a price counts. */
export function priceAssetIdsForToken(token: TokenRecord): string[] {
  const asset = readAssetKeyV2(token);
  const isNative = token.extensions?.assetKeyV2?.kind === 'native' || token.is_native === true;
  const ids = normalizePriceAssetIds([
    token.priceAssetId,
    asset && formatAssetKey(asset),
    keyOnChain(token.chainID, isNative, token.address),
  ]);
  if (ids.length > 0) return ids;
  return normalizePriceAssetIds([
    isNative ? undefined : token.address,
    ...(isAnySolMint(token.address) ? SOL_MINTS : []),
  ]);
}

function keyOnChain(chain: string | null | undefined, isNative: boolean, address?: string | null) {
  return tryFormatAssetKey({
    chain: chain?.trim().toLowerCase() ?? '',
    kind: isNative ? 'native' : 'token',
    address: address?.trim(),
  });
}
