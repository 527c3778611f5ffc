import { useShallow } from 'zustand/react/shallow';
import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { isPredictionCashToken } from '@/core/assets/portfolio/predictionCash';
import { type PortfolioGateway, usePortfolioGateway } from '@/core/assets/portfolio/usePortfolioGateway';
import { usePriceStore } from '@/core/assets/prices/priceStore';
import { resolveTokenItemPrice } from '@/core/assets/prices/tokenItemPrice';
import { useTokenPriceSubscription } from '@/core/assets/prices/usePriceSubscription';
import { isPortfolioTokenVisible } from '@/core/assets/selector/selectorToken';
import { useMinute } from '@/core/markets/useMinute';
import { APP_CHAIN } from '@/core/sdk/chains';
import { CASH_OUT_BASE_USDC_ADDRESS } from '../cashOut/cashOutModel';
import { useKeptUsdc } from '../cashOut/keptUsdc';
import {
  type ConvertibleAssets,
  selectConvertibleAssets,
  toAssetKey,
  type WalletToken,
} from './convertibleAssets';
import { selectReasons, useConvertRouteStore } from './convertRouteStore';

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
  const unsupportedReasons = selectReasons(useConvertRouteStore(), useMinute());
  const tokens = useValuedTokens(enabled ? readWalletTokens(gateway) : [], isLive);
  const kept = useKeptAssets();
  return {
    ...selectConvertibleAssets({
      tokens,
      unsupportedReasons,
      kept,
      isPredictionCash: isPredictionCashToken,
    }),
    isLoading: gateway.isLoading,
    isReady: gateway.isComplete,
    hasFailed: gateway.hasFailed,
  };
}

/** By asset key: what the person's cash-out needs of it, in base units. */
export const useKeptAssets = (): Readonly<Record<string, bigint>> => ({
  [toAssetKey(APP_CHAIN.BASE, CASH_OUT_BASE_USDC_ADDRESS)]: useKeptUsdc(),
});

/** Coins of the chains that the backend does not index come without a price. They are worth their live one. */
function useValuedTokens<Token extends WalletToken>(tokens: readonly Token[], isLive: boolean): Token[] {
  const unvalued = tokens.filter(({ valueUsd }) => valueUsd === undefined);
  useTokenPriceSubscription(unvalued, isLive);
  const prices = usePriceStore(
    useShallow((state) => unvalued.map((token) => resolveTokenItemPrice(token, state.prices))),
  );
  return tokens.map((token) => {
    const price = prices[unvalued.indexOf(token)];
    return price ? { ...token, valueUsd: price * token.uiAmount } : token;
  });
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
