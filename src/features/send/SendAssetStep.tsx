import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import type { PortfolioGateway } from '@/core/assets/portfolio/usePortfolioGateway';
import { getChainDisplayName } from '@/features/transfers/kit/feeTexts';
import { TransferAssetList, type TransferAssetOption } from '@/features/transfers/kit/TransferAssetList';
import { useSendableTokens } from './sendableTokens';
import { SEND_COPY } from './sendCopy';
import { getFundingAssetBalance } from './useSendFlow';

/** What there is to send. */
export function SendAssetStep({ onSelect }: { onSelect: (token: PortfolioToken) => void }) {
  const { gateway, tokens } = useSendableTokens();
  const select = (id: string) => {
    const token = tokens.find((one) => idOf(one) === id);
    if (token) onSelect(token);
  };
  return (
    <TransferAssetList
      title={SEND_COPY.tokenSelector.title}
      assets={tokens.map((token) => describe(token, gateway))}
      // Cash may be known before the wallet is.
      loading={!gateway.isComplete}
      hasFailed={gateway.hasFailed}
      onSelect={select}
      onRetry={() => void gateway.reloadPortfolioInStealth()}
    />
  );
}

const idOf = ({ chainID, address }: PortfolioToken) => `${chainID}:${address}`;

const describe = (token: PortfolioToken, gateway: PortfolioGateway): TransferAssetOption => ({
  id: idOf(token),
  symbol: token.symbol,
  name: token.name || token.symbol,
  network: getChainDisplayName(token.chainID),
  chain: token.chainID,
  logoURI: token.logoURI,
  balance: gateway.getTokenQuantity(token)?.formatted ?? String(getFundingAssetBalance(gateway, token)),
});
