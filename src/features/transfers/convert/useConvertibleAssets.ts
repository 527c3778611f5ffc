import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { isPredictionCashToken } from '@/core/assets/portfolio/predictionCash';
import { type PortfolioGateway, usePortfolioGateway } from '@/core/assets/portfolio/usePortfolioGateway';
import { isPortfolioTokenVisible } from '@/core/assets/selector/selectorToken';
import { type ConvertibleAssets, selectConvertibleAssets } from './convertibleAssets';
import { useConvertRouteStore } from './convertRouteStore';

interface ConvertibleAssetsState extends ConvertibleAssets {
  /** Loading, with nothing to show yet. */
  isLoading: boolean;
  /** The whole wallet has been read: what is missing here is not held. */
  isReady: boolean;
  /** A part of the wallet could not be read, and is missing here. */
  hasFailed: boolean;
}

/**
 * The tokens in the person's wallet that can become cash, and those that can't yet. While it is not `isLive`, it shows
 * what was read last.
 */
export function useConvertibleAssets(enabled = true, isLive = enabled): ConvertibleAssetsState {
  const gateway = usePortfolioGateway({ enabled: isLive });
  const unsupportedReasons = useConvertRouteStore((state) => state.reasons);
  return {
    ...selectConvertibleAssets({
      tokens: enabled ? readWalletTokens(gateway) : [],
      unsupportedReasons,
      isPredictionCash: isPredictionCashToken,
    }),
    isLoading: gateway.isLoading,
    isReady: gateway.isComplete,
    hasFailed: gateway.hasFailed,
  };
}

/** With exact amounts. Spam, and what the backend hides, is no money that anybody should be offered. */
const readWalletTokens = ({ getPortfolio, getTokenQuantity }: PortfolioGateway) =>
  getPortfolio()
    .filter(isPortfolioTokenVisible)
    .map((token) => {
      const quantity = getTokenQuantity(token);
      return {
        ...token,
        ...(quantity && { balance: quantity.raw, decimals: quantity.decimals }),
        valueUsd: hasPrice(token) ? token.valueUsd : undefined,
      };
    });

/** A row without a price says 0. That would read as "below the minimum", whatever the coin is worth. */
const hasPrice = ({ priceUsd, valueUsd }: PortfolioToken) => priceUsd > 0 || valueUsd > 0;
