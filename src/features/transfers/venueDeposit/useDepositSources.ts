import { useAuth } from '@/core/auth/AuthProvider';
import { coinLogo } from '@/core/chains/endpoints';
import { useHyperliquidAssetRouter } from '@/core/hyperliquid/cash/useHyperliquidAssetRouter';
import {
  chainNames,
  HYPERLIQUID_USDC_PERPS_ADDRESS,
  POLYMARKET_PUSD_ADDRESS,
  platformDepositConfig,
} from '@/features/deposit/entry/depositDestinations';
import type { PredictionPlatform } from '@/features/deposit/entry/fundingTransferParams';
import { useWithdrawBalance } from '@/features/deposit/entry/useWithdrawBalance';
import { formatNumberToMaxDecimals } from '@/ui/inputs/amountText';
import { t } from '@/ui/language';
import { uiToRaw } from '../convert/convertQuote';
import { useConvertibleAssets } from '../convert/useConvertibleAssets';
import { VENUE_CASH_DECIMALS } from '../withdraw/venueAccount';
import type { DepositToken } from './depositSource';

/** A token that the person holds, and how much of it. */
export interface DepositSource extends DepositToken {
  id: string;
  name: string;
  /** What the person knows it as: its symbol, but for cash. */
  label: string;
  /** Where it lies, as a person knows it. */
  network: string;
  logoURI?: string;
  /** In base units; missing until it has been read. */
  quantityRaw?: string;
}

/** What the person can pay into a venue, the most valuable first. */
export function useDepositSources(platform: PredictionPlatform): {
  sources: DepositSource[];
  isLoading: boolean;
  /** There may be more than `sources` tells. */
  hasFailed: boolean;
} {
  const isPolymarket = platform === 'polymarket';
  const { walletInfo } = useAuth();
  const wallet = useConvertibleAssets(isPolymarket);
  const polymarket = useWithdrawBalance('polymarket');
  const exchange = useHyperliquidAssetRouter(walletInfo?.bnbAddress);
  const { predictionCash = 0, perpsWithdrawableUsdc = 0, isUnified = true } = exchange.cashState ?? {};

  const cash = describeVenueCash('polymarket', polymarket.isUnknown ? undefined : polymarket.free);
  const dollars = describeVenueCash('hyperliquid', predictionCash);
  if (!isPolymarket) {
    // Dollars of the exchange itself need a move only when they lie in perps.
    const isMovable = !isUnified && perpsWithdrawableUsdc > 0;
    return {
      sources: isMovable ? [cash, dollars] : [cash],
      isLoading: polymarket.isUnknown || exchange.isLoading,
      hasFailed: polymarket.hasFailed,
    };
  }
  const { bridgeableChains } = platformDepositConfig[platform];
  const tokens = wallet.ready
    .filter(({ chainID }) => bridgeableChains.includes(chainID))
    .map(
      ({ assetKey: id, chainLabel: network, ...asset }): DepositSource => ({
        ...asset,
        id,
        network,
        label: asset.symbol,
      }),
    );
  return {
    sources: predictionCash > 0 ? [...tokens, dollars] : tokens,
    isLoading: !wallet.isReady || exchange.isLoading,
    hasFailed: wallet.hasFailed || (exchange.isFetched && exchange.cashState === undefined),
  };
}

function describeVenueCash(platform: PredictionPlatform, balance: number | undefined): DepositSource {
  const isPolymarket = platform === 'polymarket';
  const decimals = VENUE_CASH_DECIMALS[platform];
  const symbol = isPolymarket ? 'pUSD' : 'USDC';
  return {
    id: platform,
    chainID: platform,
    address: isPolymarket ? POLYMARKET_PUSD_ADDRESS : HYPERLIQUID_USDC_PERPS_ADDRESS,
    symbol,
    name: isPolymarket ? symbol : 'USD Coin',
    label: isPolymarket ? t('venueDeposit.cash', 'Cash') : symbol,
    network: chainNames[platform] ?? platform,
    logoURI: coinLogo(symbol.toUpperCase()),
    decimals,
    quantityRaw:
      balance === undefined ? undefined : uiToRaw(formatNumberToMaxDecimals(balance, decimals), decimals),
  };
}
