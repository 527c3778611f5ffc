import * as v from 'valibot';
import { tryFormatAssetKey } from '../identity/assetKey';
import { getTokenIdentityKey, readAssetKeyV2, type TokenRecord } from '../identity/tokenIdentity';
import type { AssetVisibility, PortfolioToken } from '../portfolio/portfolioToken';
import { isNativeGasToken } from './constants';

const catalogToken = v.object({
  chainID: v.string(),
  address: v.string(),
  symbol: v.nullish(v.string()),
  name: v.nullish(v.string()),
  decimals: v.nullish(v.number()),
  logoURI: v.nullish(v.string()),
  categories: v.nullish(v.array(v.string())),
  priceAssetId: v.nullish(v.string()),
  is_native: v.nullish(v.boolean()),
  isNative: v.nullish(v.boolean()),
  verified: v.nullish(v.boolean()),
});
type CatalogToken = v.InferOutput<typeof catalogToken>;

/** A token that can be picked: a portfolio row, an entry of the catalogue, or one that was found by its address. */
export type SelectorToken = CatalogToken & Partial<Omit<PortfolioToken, keyof CatalogToken>>;

/** The entries of the catalogue that a row can be drawn from, as they are. */
export function readCatalogTokens(listed: readonly unknown[]): SelectorToken[] {
  return listed.filter((token) => v.is(catalogToken, token));
}

/** One key for one asset, whether its record comes from the portfolio or from the catalogue. */
export function getTokenSelectorIdentityKey(token: TokenRecord): string {
  const kind = isNativeGasToken(token) ? 'native' : 'token';
  const asset = readAssetKeyV2(token) ?? { chain: token.chainID ?? '', kind, address: token.address?.trim() };
  return tryFormatAssetKey(asset) ?? getTokenIdentityKey(token);
}

export function areSameTokenSelectorIdentity(a?: TokenRecord | null, b?: TokenRecord | null): boolean {
  return Boolean(a && b && getTokenSelectorIdentityKey(a) === getTokenSelectorIdentityKey(b));
}

export function getPortfolioTokenVisibility(token: Pick<SelectorToken, 'extensions'>): AssetVisibility {
  const visibility = token.extensions?.visibility;
  return visibility === 'hidden' || visibility === 'suspected_spam' ? visibility : 'visible';
}

export function isPortfolioTokenVisible(token: Pick<SelectorToken, 'extensions'>): boolean {
  return getPortfolioTokenVisibility(token) === 'visible';
}
