import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { usePortfolioGateway } from '@/core/assets/portfolio/usePortfolioGateway';
import {
  areSameTokenSelectorIdentity,
  isPortfolioTokenVisible,
  type SelectorToken,
} from '@/core/assets/selector/selectorToken';
import { useAuth } from '@/core/auth/AuthProvider';
import { isTokenSelectorTokenEligible } from '@/features/assets/selector/eligibility';
import { ALL_CHAINS } from '@/features/assets/selector/selectorChains';
import { isProxyBackedPredictionCashToken } from './destinationPolicy';
import { getFundingAssetBalance, SEND_TOKEN_SELECTOR_CHAINS } from './useSendFlow';

const rules = { chainPresentation: SEND_TOKEN_SELECTOR_CHAINS, excludeStockTokens: true } as const;
const selectableChainKeys = new Set(SEND_TOKEN_SELECTOR_CHAINS.map(({ key }) => key));

/** The tokens in the person's wallets that they can send, and what the token selector has to be told about them. */
export function useSendableTokens() {
  const { user } = useAuth();
  const gateway = usePortfolioGateway();
  const tokens = gateway.getPortfolio().filter(
    (token) =>
      isPortfolioTokenVisible(token) &&
      !isProxyBackedPredictionCashToken(token, user?.polymarketProxyAddress) &&
      isTokenSelectorTokenEligible({
        token,
        request: rules,
        selectedChain: ALL_CHAINS,
        selectableChainKeys,
      }) &&
      getFundingAssetBalance(gateway, token) > 0,
  );
  /** The selector also lists what is only on offer. */
  const findHeld = (token: SelectorToken): PortfolioToken | undefined =>
    tokens.find((held) => areSameTokenSelectorIdentity(held, token));
  const selection = { ...rules, tokenFilter: (token: SelectorToken) => findHeld(token) !== undefined };
  return { gateway, tokens, findHeld, selection };
}
