import type { BalanceMap, PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import type { SHEET_IDS } from '@/frame/sheets/sheetIds';

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.OWNED_TOKEN_SELECTOR]: OwnedTokenSelectorOptions;
  }
}

type TokenName = Pick<PortfolioToken, 'chainID' | 'address' | 'symbol'>;

/** Something that the person holds, or a token that brings no figures of its own. */
export type OfferedToken = TokenName & Partial<Omit<PortfolioToken, keyof TokenName>>;

/** What a flow hands to the picker over its own list. The callbacks get the very records of `tokens`. */
export interface OwnedTokenSelectorOptions<Token extends OfferedToken = OfferedToken> {
  tokens: readonly Token[];
  selectedTokenAddress: string | null;
  selectedTokenChainId: string | null;
  title: string;
  subtitle?: string;
  emptyMessage: string;
  /** Shown in place of the list. */
  errorMessage?: string;
  isLoading?: boolean;
  /** Both are on unless said otherwise. */
  showBalance?: boolean;
  showValue?: boolean;
  popularSymbols?: readonly string[];
  /** By `getOwnedTokenSelectorKey` or by address. What is missing here is read from the portfolio. */
  balances?: BalanceMap;
  // Methods, so that the options for a flow's own kind of token are a payload too.
  getSearchAliases?(token: Token): readonly string[];
  /** Gives a fresh list, or fails with the text to show. */
  onRetry?(): Promise<readonly Token[]>;
  onSelectToken(token: Token): void;
}
