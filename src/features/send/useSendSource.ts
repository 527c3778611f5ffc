import { trackFlowStep } from '@/core/analytics';
import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { useAuth } from '@/core/auth/AuthProvider';
import { presentTokenSelectorModal } from '@/features/assets/selector/presentTokenSelector';
import { ALL_CHAINS } from '@/features/assets/selector/selectorChains';
import { useSendableTokens } from './sendableTokens';
import { SEND_COPY } from './sendCopy';
import { useSendFlowStore } from './sendFlowStore';
import { SEND_SOURCE } from './sendTypes';
import { resolveSendWalletAddress } from './useSendFlow';

/** Changes what is sent. */
export function useSendSource() {
  const { user, walletInfo } = useAuth();
  const { findHeld, selection } = useSendableTokens();
  const source = useSendFlowStore((state) => state.source);

  const chooseToken = (token: PortfolioToken) =>
    useSendFlowStore
      .getState()
      .setToken(token, token.chainID, resolveSendWalletAddress(token.chainID, walletInfo), {
        polymarketProxyAddress: user?.polymarketProxyAddress,
      });

  const chooseCash = () =>
    useSendFlowStore.getState().initSession({
      source: SEND_SOURCE.CASH,
      token: null,
      chain: null,
      senderAddress: null,
      enableTokenSelection: true,
    });

  function openTokenSelector(): void {
    const { token: currentToken, chain } = useSendFlowStore.getState();
    const report = (step: string, properties: object) =>
      void trackFlowStep('send', step, { feature: 'wallet', ...properties });
    report('token_selector_opened', { current_token_symbol: currentToken?.symbol, current_chain: chain });
    void presentTokenSelectorModal({
      ...selection,
      presentation: 'modal',
      title: SEND_COPY.tokenSelector.title,
      preferredChain: chain ?? ALL_CHAINS,
      currentToken,
      sortByValue: true,
      onSelectToken(selected) {
        const token = findHeld(selected);
        if (!token) return;
        chooseToken(token);
        report('token_selected', { token_symbol: token.symbol, chain: token.chainID });
      },
    });
  }

  return { source, chooseToken, chooseCash, openTokenSelector };
}
