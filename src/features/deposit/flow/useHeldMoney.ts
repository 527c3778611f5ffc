import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { isPredictionCashToken } from '@/core/assets/portfolio/predictionCash';
import { usePortfolioGateway } from '@/core/assets/portfolio/usePortfolioGateway';
import { useWorth } from '@/core/assets/prices/useWorth';
import { isPortfolioTokenVisible } from '@/core/assets/selector/selectorToken';
import { useAuth } from '@/core/auth/AuthProvider';
import { useHyperliquidAssetRouter } from '@/core/hyperliquid/cash/useHyperliquidAssetRouter';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';
import { getCashAccount } from '../data/cashAccount';
import {
  CONVERT_MIN_USD,
  chainNames,
  HYPERLIQUID_USDC_PERPS_ADDRESS,
  platformDepositConfig,
} from '../entry/depositDestinations';
import { openPredictionDeposit } from '../entry/fundingRoutes';
import type { BalanceShortcutRow } from '../pieces/ExistingBalanceShortcuts';

const { bridgeableChains } = platformDepositConfig.polymarket;

/** Whether the transfer sheet offers it. What has no price may be worth anything. */
const canBecomeCash = (token: PortfolioToken): boolean =>
  bridgeableChains.includes(token.chainID.toLowerCase()) &&
  token.uiAmount > 0 &&
  (token.valueUsd >= CONVERT_MIN_USD || !(token.priceUsd > 0 || token.valueUsd > 0)) &&
  isPortfolioTokenVisible(token) &&
  !isPredictionCashToken(token);

const transfer = (tokenAddress?: string) =>
  runGuarded(DOUBLE_TAP_MS, () =>
    openPredictionDeposit({ platform: 'polymarket', entry: 'transfer', tokenAddress }),
  );

/** What the person holds already and can turn into Cash: in their own wallet, and on Hyperliquid. */
export function useHeldMoney(enabled: boolean): BalanceShortcutRow[] {
  const { t } = useTranslation();
  const { user, walletInfo } = useAuth();
  const wallet = usePortfolioGateway({ enabled });
  const tokens = wallet.getPortfolio().filter(canBecomeCash);
  const { usd, isWhole } = useWorth(tokens, enabled);
  const { cashState } = useHyperliquidAssetRouter(walletInfo?.bnbAddress, { enabled });
  // The transfer pays into the account that holds the Cash.
  if (!enabled || !getCashAccount(user)) return [];

  const rows: BalanceShortcutRow[] = [];
  // What could not be read may be there all the same: the sheet reads it again.
  if (tokens.length > 0 || wallet.hasFailed) {
    rows.push({
      key: 'wallet',
      icon: 'wallet-outline',
      label: t('send.source.tokenTitle', 'Crypto from your wallet'),
      description: t('convert.title', 'Convert to Cash'),
      balanceUsd: wallet.isComplete && usd > 0 ? usd : undefined,
      isWhole,
      onPress: () => transfer(),
      testID: 'funding.predict.wallet',
    });
  }
  const dollars = cashState?.predictionCash ?? 0;
  if (dollars >= CONVERT_MIN_USD) {
    rows.push({
      key: 'hyperliquid',
      icon: 'stats-chart-outline',
      label: chainNames.hyperliquid ?? '',
      balanceUsd: dollars,
      onPress: () => transfer(HYPERLIQUID_USDC_PERPS_ADDRESS),
      testID: 'funding.predict.hyperliquid',
    });
  }
  return rows;
}
