import { useHyperliquidSpotBalances } from '@/core/assets/hyperliquid/useHyperliquidSpotBalances';
import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { getReadState } from '@/core/query/readState';
import { type ConvertBlockedReason, toAssetKey } from '@/features/transfers/convert/convertibleAssets';
import type { useConvertibleAssets } from '@/features/transfers/convert/useConvertibleAssets';
import type { ListedAsset } from './assetRowProps';

interface BlockedAsset {
  asset: ListedAsset;
  reason: ConvertBlockedReason;
}

/** What the list of assets shows: the wallet, and the tokens on Hyperliquid, which have no way to cash yet. */
export function useListedAssets(wallet: ReturnType<typeof useConvertibleAssets>, isLive: boolean) {
  const { hyperliquidSpotTokens, reads } = useHyperliquidSpotBalances({
    enabled: isLive,
    retainCachedData: true,
  });
  const blocked = [...wallet.blocked, ...hyperliquidSpotTokens.flatMap(toBlockedAsset)];
  const state = getReadState(reads);
  const isEmpty = wallet.ready.length + blocked.length === 0;
  return {
    ...wallet,
    blocked: blocked.sort((one, other) => (other.asset.valueUsd ?? 0) - (one.asset.valueUsd ?? 0)),
    isLoading: wallet.isLoading || (isEmpty && state === 'loading'),
    isReady: wallet.isReady && state !== 'failed',
    hasFailed: wallet.hasFailed || state === 'failed',
  };
}

/** Shares are positions, and the USDC there is counted as cash. */
function toBlockedAsset(token: PortfolioToken): BlockedAsset[] {
  const { address, symbol, logoURI, uiAmount, valueUsd, hip4Coin } = token;
  if (hip4Coin || symbol === 'USDC') return [];
  const asset = {
    assetKey: toAssetKey('hyperliquid', address),
    chainID: 'hyperliquid',
    chainLabel: 'Hyperliquid',
    symbol,
    logoURI,
    uiAmount,
    valueUsd: valueUsd || undefined,
  };
  return [{ asset, reason: 'unsupported-route' }];
}
