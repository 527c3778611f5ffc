import type { ListedToken } from '@/core/sdk/listedTokens';
import { tryFormatAssetKey } from '../identity/assetKey';
import { getTokenIdentityKey, readAssetKeyV2, type TokenRecord } from '../identity/tokenIdentity';
import type { AssetVisibility, PortfolioToken } from '../portfolio/portfolioToken';
import { isNativeGasToken } from './constants';

/** A token that can be picked: a portfolio row, an entry of the catalogue, or one that was found by its address. */
export type SelectorToken = ListedToken & Partial<Omit<PortfolioToken, keyof ListedToken>>;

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
