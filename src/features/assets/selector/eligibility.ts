import type { SelectorToken } from '@/core/assets/selector/selectorToken';
import { ALL_CHAINS } from './selectorChains';
import type { TokenSelectorOptions } from './tokenSelectorStore';

/** The catalogue's category of tokenized stocks. */
export const STOCK_TOKEN_CATEGORY_ID = 'a3257dea-bea7-4dc4-88d9-70a0e7025f95';

export interface Eligibility {
  token: SelectorToken;
  request: Pick<
    TokenSelectorOptions,
    'chainPresentation' | 'allowedChains' | 'excludeStockTokens' | 'tokenFilter'
  >;
  /** A chain key or "ALL". */
  selectedChain: string;
  selectableChainKeys: ReadonlySet<string>;
}

/** Whether a token may be listed for a request, and be handed to its flow. */
export function isTokenSelectorTokenEligible({
  token,
  request,
  selectedChain,
  selectableChainKeys,
}: Eligibility): boolean {
  if (!token.symbol?.trim() && !token.name?.trim()) return false;
  if (selectedChain !== ALL_CHAINS && token.chainID !== selectedChain) return false;
  if ((request.chainPresentation || request.allowedChains) && !selectableChainKeys.has(token.chainID)) {
    return false;
  }
  if (request.excludeStockTokens && isStock(token)) return false;
  return request.tokenFilter?.(token) ?? true;
}

const isStock = ({ categories }: SelectorToken) =>
  categories?.some((category) => category.toLowerCase() === STOCK_TOKEN_CATEGORY_ID) ?? false;

export async function selectTokenIfEligible({
  onSelectToken,
  ...eligibility
}: Eligibility & Pick<TokenSelectorOptions, 'onSelectToken'>): Promise<boolean> {
  if (!isTokenSelectorTokenEligible(eligibility)) return false;
  await onSelectToken(eligibility.token);
  return true;
}
