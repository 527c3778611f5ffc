import { formatUsd } from '@/core/figures';
import type { PortfolioToken } from '../portfolio/portfolioToken';
import { usePriceStore } from './priceStore';
import { resolveTokenItemPrice } from './tokenItemPrice';
import { useTokenPriceSubscription } from './usePriceSubscription';

export interface Worth {
  usd: number;
  /** False while something that is held has no price: then all of it is worth more. */
  isWhole: boolean;
}

/** "$12.30+" while something in it has no price; a dash while nothing has one. */
export const formatWorth = ({ usd, isWhole }: Worth): string =>
  isWhole ? formatUsd(usd) : usd > 0 ? `${formatUsd(usd)}+` : '—';

/** What holdings are worth together. Those that came without a value are counted at their live price. */
export function useWorth(tokens: readonly PortfolioToken[], enabled = true): Worth {
  const unvalued = tokens.filter(({ uiAmount, valueUsd }) => uiAmount > 0 && !(valueUsd > 0));
  useTokenPriceSubscription(unvalued, enabled);
  const liveUsd = usePriceStore(({ prices }) =>
    unvalued.reduce((sum, token) => sum + resolveTokenItemPrice(token, prices) * token.uiAmount, 0),
  );
  const isWhole = usePriceStore(({ prices }) =>
    unvalued.every((token) => resolveTokenItemPrice(token, prices) > 0),
  );
  return { usd: tokens.reduce((sum, { valueUsd }) => sum + (valueUsd || 0), liveUsd), isWhole };
}
