import { useEffect, useEffectEvent } from 'react';
import { useOnReconnect } from '@/core/query/useOnReconnect';
import { type ListedToken, useListedTokens } from '@/core/sdk/listedTokens';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { matchRampTokens } from '../../catalog/rampAssets';
import type { RampCatalog } from '../../catalog/rampCatalog';
import { useRampStore } from '../../catalog/rampStore';
import { waitForRampTokenCatalogToSettle } from './waitForRampTokenCatalogToSettle';

const NO_TOKENS: ListedToken[] = [];

/**
 * What can be bought: the providers' currencies, and the app's list of tokens that they are matched with. It is loaded
 * when somebody wants to buy. Its payment methods come later, for a known asset.
 */
export function useBuyCatalog() {
  const { sdk } = useNuvraSDK();
  const hasSdk = sdk !== null;
  const list = useListedTokens();
  const catalog = useRampStore();
  const { config, initError, isInitializing, isLoadingTokens, allRampCurrencies } = catalog;

  /** Without the list only the chains' own coins are found, which says nothing of the other tokens. */
  const isListed = list.dataUpdatedAt > 0;
  const listedTokens = isListed ? list.data : NO_TOKENS;
  const listedCount = listedTokens.length;
  const match = useEffectEvent(() => catalog.updateTokens(listedTokens));
  // biome-ignore lint/correctness/useExhaustiveDependencies: either list can be the later one
  useEffect(() => match(), [listedCount, allRampCurrencies]);

  const initialize = () => catalog.initialize({ sdk, listedTokens, deferPaymentMethods: true });

  /** Asks for what is missing of the tokens, and waits for what is on its way. True when all of it is there. */
  async function reload(): Promise<boolean> {
    if (!sdk) return false;
    const loadCurrencies = async () => {
      const now = useRampStore.getState();
      if (now.isInitializing || now.isLoadingTokens) await waitForRampTokenCatalogToSettle();
      else if (now.config === null) await initialize();
      else if (!hasAllCurrencies(now)) await now.loadTokens({ sdk, listedTokens });
    };
    const [newList] = await Promise.all([
      isListed ? undefined : list.refetch({ cancelRefetch: false }),
      loadCurrencies(),
    ]);
    if (newList?.data) catalog.updateTokens(newList.data);
    return hasAllCurrencies(useRampStore.getState()) && (isListed || newList?.isSuccess === true);
  }

  /** An old failure says nothing about this visit: whatever went wrong before is asked for again. */
  const renew = () => {
    const { region, fiatCurrencies } = catalog.gaps;
    return config === null || region || fiatCurrencies ? initialize() : reload();
  };
  const renewFromEffect = useEffectEvent(() => void renew());
  useEffect(() => {
    if (hasSdk) renewFromEffect();
  }, [hasSdk]);
  useOnReconnect(renew);
  // The catalogue goes with its person.
  const isGone = hasSdk && config === null && !isInitializing && initError === null;
  const loadAgain = useEffectEvent(() => void initialize());
  useEffect(() => {
    if (isGone) loadAgain();
  }, [isGone]);

  const isListFailed = !isListed && list.isError;
  const isLoading = isInitializing || isLoadingTokens || (!isListed && !isListFailed);
  const isKnown = isListed && hasAllCurrencies(catalog);
  return {
    sdk,
    listedTokens,
    // The store's own follow only after the list has been drawn.
    catalog: { ...catalog, tokens: matchRampTokens(allRampCurrencies, listedTokens) },
    reload,
    isListed,
    isLoading,
    /** What is not among the tokens can't be bought here. */
    isKnown: isKnown && !isLoading,
    hasFailed: !isLoading && !isKnown && (isListFailed || initError !== null || catalog.gaps.currencies),
  };
}

const hasAllCurrencies = ({ allRampCurrenciesRegionKey, gaps }: RampCatalog): boolean =>
  allRampCurrenciesRegionKey !== null && !gaps.currencies;
