import { useMemo } from 'react';
import { useWithdrawBalance } from './useWithdrawBalance';

export interface SpendableCash {
  /** Dollars on both platforms; a part that is still unknown counts as 0. */
  total: number;
  /** The part that no open order holds, which is what people read. */
  free: number;
  /** On Polymarket. */
  primary: number;
  /** On Hyperliquid. */
  secondary: number;
  isLoading: boolean;
  /** A part could not be read: `total` is no amount to show. */
  isUnknown: boolean;
  hasFailed: boolean;
}

/** All the cash that the person can spend on predictions. The record stays the same until something in it changes. */
export function useSpendableCash(): SpendableCash {
  const polymarket = useWithdrawBalance('polymarket');
  const hyperliquid = useWithdrawBalance('hyperliquid');
  const primary = polymarket.trading;
  const secondary = hyperliquid.trading;
  const free = polymarket.free + hyperliquid.free;
  const isLoading = polymarket.isLoading || hyperliquid.isLoading;
  const isUnknown = polymarket.isUnknown || hyperliquid.isUnknown;
  const hasFailed = polymarket.hasFailed || hyperliquid.hasFailed;
  return useMemo(
    () => ({ total: primary + secondary, free, primary, secondary, isLoading, isUnknown, hasFailed }),
    [primary, secondary, free, isLoading, isUnknown, hasFailed],
  );
}
