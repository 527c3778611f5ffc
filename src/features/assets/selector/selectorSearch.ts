import { normalizeAddress } from '@/core/assets/identity/assetKey';
import { areSameTokenSelectorIdentity, type SelectorToken } from '@/core/assets/selector/selectorToken';
import type { TokenAddressLookup } from '@/core/assets/selector/useTokenAddressLookup';
import { getChainLabel } from '../chainLabels';
import { matchesSearch, toSearchText } from '../tokenTexts';

export function isTokenAtAddress({ chainID, address }: SelectorToken, asked: string): boolean {
  return asked !== '' && normalizeAddress(chainID, address) === normalizeAddress(chainID, asked);
}

/**
 * The tokens that a search text finds, in the list's order. An address counts only once it is validated, so a
 * wrong checksum finds nothing.
 */
export function searchSelectorTokens(
  tokens: readonly SelectorToken[],
  input: string,
  { validatedAddress, token: lookedUp }: Pick<TokenAddressLookup, 'validatedAddress' | 'token'>,
): readonly SelectorToken[] {
  const query = toSearchText(input);
  if (!query) return tokens;
  const found = tokens.filter(
    (token) =>
      isTokenAtAddress(token, validatedAddress) ||
      matchesSearch(query, [token.symbol, token.name, getChainLabel(token.chainID)]),
  );
  // The listed record wins: a looked-up one has no categories, and would slip through the flow's filters.
  const isNew = lookedUp && !tokens.some((token) => areSameTokenSelectorIdentity(token, lookedUp));
  return isNew ? [...found, lookedUp] : found;
}
