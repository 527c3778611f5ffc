import { useEffect } from 'react';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { usePriceStore } from './priceStore';

/** Marks the price store as ready. It fetches nothing: prices come by subscription or by `refreshPrices`. */
export function useInitializePrices(enabled = true): void {
  const { sdk } = useNuvraSDK();
  useEffect(() => {
    if (!enabled || !sdk?.prices) return;
    const { setInitialized, setLoading } = usePriceStore.getState();
    setInitialized(true);
    setLoading(false);
  }, [enabled, sdk]);
}
