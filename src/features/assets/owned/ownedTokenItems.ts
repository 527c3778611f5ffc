import { normalizeAddress } from '@/core/assets/identity/assetKey';
import { getTokenIdentityKey } from '@/core/assets/identity/tokenIdentity';
import { uniqueBy } from '@/core/assets/selector/selectorList';
import { type TokenListItem, toSection, toTokenItems } from '../tokenListItem';
import { matchesSearch, toSearchText } from '../tokenTexts';
import type { OfferedToken } from './ownedTokenOptions';

type OwnedTokenSectionId = 'current' | 'recent' | 'owned' | 'popular' | 'all';
export type OwnedTokenSelectorItem<Token = OfferedToken> = TokenListItem<Token, OwnedTokenSectionId>;

export const DEFAULT_POPULAR_SYMBOLS: readonly string[] = ['USDC', 'USDT', 'BTC', 'ETH', 'SOL', 'BNB'];

export interface OwnedTokenItemsInput<Token> {
  tokens: readonly Token[];
  searchQuery?: string;
  selectedTokenAddress: string | null;
  /** Null matches any chain. */
  selectedTokenChainId: string | null;
  sectionLabels: Record<OwnedTokenSectionId, string>;
  /** Newest first. */
  recentTokens?: readonly OfferedToken[];
  getBalance: (token: Token) => number;
  popularSymbols?: readonly string[];
  includeAllSection?: boolean;
  getChainLabel: (chain: string) => string;
  getSearchAliases?: (token: Token) => readonly string[];
}

export const getOwnedTokenSelectorKey = (token: OfferedToken): string => getTokenIdentityKey(token);

/** An address in the form in which it is compared on the token's chain. */
export function toAddressKey(token: OfferedToken, address: string = token.address): string {
  return normalizeAddress(token.chainID.toLowerCase(), address?.trim() ?? '');
}

/** Whether a token is the flow's current choice. */
export function isOwnedTokenSelectorSelection(
  token: OfferedToken,
  selectedAddress: string | null,
  selectedChain: string | null,
): boolean {
  if (!selectedAddress) return false;
  if (selectedChain && token.chainID.toLowerCase() !== selectedChain.toLowerCase()) return false;
  return toAddressKey(token) === toAddressKey(token, selectedAddress);
}

/** The caller's own records as a list: a search's matches, or sections in which each token stands once. */
export function buildOwnedTokenSelectorItems<Token extends OfferedToken>({
  tokens,
  searchQuery,
  selectedTokenAddress,
  selectedTokenChainId,
  sectionLabels,
  recentTokens = [],
  getBalance,
  popularSymbols = DEFAULT_POPULAR_SYMBOLS,
  includeAllSection = true,
  getChainLabel,
  getSearchAliases,
}: OwnedTokenItemsInput<Token>): OwnedTokenSelectorItem<Token>[] {
  const pool = uniqueBy(tokens, getOwnedTokenSelectorKey);

  const query = toSearchText(searchQuery);
  if (query) {
    const textsOf = (token: Token) => [
      token.symbol,
      token.name,
      getChainLabel(token.chainID),
      ...(getSearchAliases?.(token) ?? []),
    ];
    return toTokenItems(inTokenOrder(pool.filter((token) => matchesSearch(query, textsOf(token)))));
  }

  const unplaced = new Set(pool);
  const section = (id: OwnedTokenSectionId, candidates: readonly Token[]) =>
    toSection(
      id,
      sectionLabels[id],
      candidates.filter((token) => unplaced.delete(token)),
    );
  const byKey = new Map(pool.map((token) => [getOwnedTokenSelectorKey(token), token]));
  const ordered = inTokenOrder(pool);
  const popularPlaces = new Map(popularSymbols.map((symbol, place) => [symbol.toUpperCase(), place]));
  const placeOf = (token: Token) => popularPlaces.get(token.symbol.toUpperCase()) ?? -1;

  const current = pool.filter((token) =>
    isOwnedTokenSelectorSelection(token, selectedTokenAddress, selectedTokenChainId),
  );
  const recent = recentTokens.flatMap((token) => byKey.get(getOwnedTokenSelectorKey(token)) ?? []);
  const owned = ordered.filter((token) => getBalance(token) > 0);
  const popular = ordered.filter((token) => placeOf(token) >= 0).sort((a, b) => placeOf(a) - placeOf(b));
  return [
    ...section('current', current),
    ...section('recent', recent),
    ...section('owned', owned),
    ...section('popular', popular),
    ...section('all', includeAllSection ? ordered : []),
  ];
}

function inTokenOrder<Token extends OfferedToken>(tokens: readonly Token[]): Token[] {
  const { compare } = new Intl.Collator(undefined, { sensitivity: 'base' });
  return [...tokens].sort(
    (a, b) =>
      compare(a.symbol, b.symbol) ||
      compare(a.name ?? '', b.name ?? '') ||
      a.chainID.localeCompare(b.chainID),
  );
}
