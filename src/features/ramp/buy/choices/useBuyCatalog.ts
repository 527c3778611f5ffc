import { useEffect, useEffectEvent } from 'react';
import { useListedTokens } from '@/core/sdk/listedTokens';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { useRampStore } from '../../catalog/rampStore';

/** The ramp's catalogue, loaded when somebody wants to buy. Its payment methods come later, for a known asset. */
export function useBuyCatalog() {
  const { sdk } = useNuvraSDK();
  const { data: listedTokens } = useListedTokens();
  const catalog = useRampStore();
  const { config, isInitializing, initError, allRampCurrencies } = catalog;

  /** What is known already stays: the person may have said in which state they live. */
  const load = () =>
    config === null
      ? catalog.initialize({ sdk, listedTokens, deferPaymentMethods: true })
      : catalog.loadTokens({ sdk, listedTokens });
  const loadFromEffect = useEffectEvent(load);
  const hasFailed = initError !== null;
  const mustLoad = sdk !== null && config === null && !isInitializing && !hasFailed;
  useEffect(() => {
    if (mustLoad) void loadFromEffect();
  }, [mustLoad]);
  // An old failure says nothing about this visit.
  const retryOnce = useEffectEvent(() => {
    if (hasFailed && catalog.tokens.length === 0) void load();
  });
  useEffect(() => retryOnce(), []);

  const match = useEffectEvent(() => catalog.updateTokens(listedTokens));
  const listedCount = listedTokens.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: either list can be the later one
  useEffect(() => match(), [listedCount, allRampCurrencies]);

  return { sdk, listedTokens, catalog, reload: load };
}
