import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { APP_CHAIN } from '@/core/sdk/chains';
import { isSponsoredSolanaAsset } from '@/core/wallet/secure/solanaTransfers';
import { formatFee } from '@/features/transfers/kit/feeTexts';
import { t } from '@/ui/language';
import { formatSendAmountForDisplay } from '../../sendAmounts';
import { isChainCoin } from './heldTokens';

/** What the network takes, for the eye. `isGasless` says that the backend pays for tokens on this chain. */
export function describeNetworkFee(
  token: PortfolioToken | null,
  fee: string | null,
  isGasless: boolean,
): string {
  if (!token) return '';
  const { chainID: chain } = token;
  if (chain === APP_CHAIN.SOLANA && isSponsoredSolanaAsset(token)) {
    return t('send.fee.covered', 'Covered by Nuvra');
  }
  const text = formatFee(fee ? formatSendAmountForDisplay(fee) : 0, chain);
  // When the backend can't, the person pays; the recipient then gets the whole amount.
  return isGasless && !isChainCoin(token)
    ? t('send.fee.usuallyCovered', 'Usually covered, else {{fee}}', { fee: text })
    : text;
}
