import { type AssetKey, formatAssetKey, normalizeAddress } from './assetKey';

/** What identifies a token. Portfolio rows, catalogue entries and looked-up tokens all have this shape. */
export interface TokenRecord {
  chainID?: string | null;
  /** For a native coin, its chain's marker address or its asset key. */
  address?: string | null;
  is_native?: boolean | null;
  symbol?: string | null;
  name?: string | null;
  /** The backend's id of the token's price, where it is not the asset's own. */
  priceAssetId?: string | null;
  extensions?: { assetKeyV2?: Partial<AssetKey> | null } | null;
}

type MaybeToken = TokenRecord | null | undefined;

/** The asset that a portfolio row was made from. */
export function readAssetKeyV2(token: MaybeToken): AssetKey | undefined {
  const { chain, kind, address } = token?.extensions?.assetKeyV2 ?? {};
  if (!chain) return undefined;
  if (kind === 'native') return { chain, kind };
  return kind === 'token' && address ? { chain, kind, address } : undefined;
}

/** The address in the form in which addresses of the token's own chain are compared; empty without one. */
export function getTokenAddressKey(token: MaybeToken): string {
  return normalizeAddress(token?.chainID, token?.address?.trim() ?? '');
}

/**
 * What a list of one source tells its tokens apart by. Only a portfolio row gives its asset key here, so the same
 * token from the catalogue has another key: lists that mix both use the token selector's identity.
 */
export function getTokenIdentityKey(token: MaybeToken, fallbackChain?: string | null): string {
  if (!token) return 'null';
  const chain = token.chainID ?? fallbackChain;
  if (!chain) return 'unknown';
  const asset = readAssetKeyV2(token);
  if (asset) return formatAssetKey(asset);
  const address = getTokenAddressKey(token);
  if (address) return `${chain}:${address}`;
  const symbol = token.symbol?.trim().toUpperCase();
  if (symbol) return `${chain}:symbol:${symbol}`;
  return `${chain}:name:${token.name?.trim().toUpperCase() || 'unknown'}`;
}

export function areSameTokenIdentity(a: MaybeToken, b: MaybeToken): boolean {
  if (!a || !b) return false;
  const chain = a.chainID ?? b.chainID;
  return getTokenIdentityKey(a, chain) === getTokenIdentityKey(b, chain);
}
