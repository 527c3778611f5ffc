import { useEffect, useEffectEvent, useState } from 'react';
import { useOnReconnect } from '@/core/query/useOnReconnect';
import type { RampSdk } from '../../catalog/providerCatalog';
import {
  filterRampPaymentMethodsForFundingIntent,
  isRampPaymentMethodSupportedForToken,
} from '../../catalog/rampMethods';
import { getRampPaymentMethodsContextKey, useRampStore } from '../../catalog/rampStore';
import type { RampPaymentMethod, RampToken } from '../../catalog/rampTypes';
import { getLastSuccessfulRampMethod } from '../../lastRampChoice';
import { getPaymentMethodOptionId, pickPaymentMethod } from './paymentMethodOptions';

interface MethodContext {
  sdk: RampSdk | null;
  accountId: string;
  token: RampToken | undefined;
  fiatCurrency: string;
  hasFundingIntent: boolean;
  wanted: { provider?: string; id?: string };
}

/** How the token can be paid for, and the method that is chosen. A choice holds only for what it was made for. */
export function usePaymentMethods(context: MethodContext) {
  const { sdk, accountId, token, fiatCurrency } = context;
  const catalog = useRampStore();
  const { region, isInitializing } = catalog;
  const { countryCode, stateCode } = region ?? {};
  const asset = token && {
    asset: token.rampCurrency.providerCode || token.rampCurrency.symbol,
    network: token.rampCurrency.network,
  };
  const contextKey = getRampPaymentMethodsContextKey({ fiatCurrency, countryCode, stateCode, ...asset });

  const load = () => {
    // Whoever has just named a state is not drawn with it yet.
    const store = useRampStore.getState();
    const { countryCode, stateCode } = store.region ?? {};
    return store.loadPaymentMethods({ sdk, fiatCurrency, countryCode, stateCode, ...asset });
  };
  const read = (store: typeof catalog) => {
    if (!token || store.paymentMethodsContextKey !== contextKey) return { methods: [], isKnown: false };
    const methods = filterRampPaymentMethodsForFundingIntent(
      store.paymentMethods,
      context.hasFundingIntent,
    ).filter((method) => isRampPaymentMethodSupportedForToken(method, store.allRampCurrencies, token));
    const { gaps } = store;
    const isKnown = store.paymentMethodsRegionKey !== null && !gaps.paymentMethods && !gaps.currencies;
    return { methods, isKnown };
  };

  const isReady = sdk !== null && token !== undefined && !isInitializing;
  const loadMissing = () => {
    const store = useRampStore.getState();
    // The region may be about to change.
    if (!isReady || store.isInitializing) return;
    const isThere = store.paymentMethodsRegionKey !== null && !store.gaps.paymentMethods;
    const isOurs = store.paymentMethodsContextKey === contextKey;
    if (!isOurs || !(isThere || store.isLoadingPaymentMethods)) void load();
  };
  const loadFromEffect = useEffectEvent(loadMissing);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each context has its own methods
  useEffect(() => loadFromEffect(), [isReady, contextKey]);
  useOnReconnect(loadMissing);

  const { lastOptionId, remember } = useLastMethod(accountId, countryCode, fiatCurrency);
  const [chosen, setChosen] = useState<{
    method: RampPaymentMethod;
    contextKey: string;
    fiatCurrency: string;
  }>();
  const { methods } = read(catalog);
  const preselected = () => {
    if (lastOptionId === undefined) return undefined;
    // Whoever names another state still wants to pay in the same way.
    const before = chosen?.fiatCurrency === fiatCurrency && getPaymentMethodOptionId(chosen.method);
    return (
      methods.find((method) => getPaymentMethodOptionId(method) === before) ??
      pickPaymentMethod(methods, context.wanted, lastOptionId)
    );
  };
  return {
    contextKey,
    methods,
    isLoading: isInitializing || catalog.isLoadingPaymentMethods,
    method: chosen?.contextKey === contextKey ? chosen.method : preselected(),
    choose: (method: RampPaymentMethod) => setChosen({ method, contextKey, fiatCurrency }),
    forget: () => setChosen(undefined),
    remember,
    load,
    /** For whoever has just waited for a load. `isKnown`: everybody has answered, even if there are none. */
    readNow: () => read(useRampStore.getState()),
  };
}

/** The method that worked last for this account here; null when none did, undefined until that is known. */
function useLastMethod(accountId: string, countryCode: string | undefined, fiatCurrency: string) {
  const key = [accountId, countryCode, fiatCurrency].join();
  const [last, setLast] = useState<{ key: string; optionId: string | null }>();
  useEffect(() => {
    let isWanted = true;
    const context = { accountId, direction: 'buy', countryCode, fiatCurrency } as const;
    getLastSuccessfulRampMethod(context)
      .catch(() => null)
      .then((optionId) => {
        if (isWanted) setLast({ key, optionId });
      });
    return () => {
      isWanted = false;
    };
  }, [key, accountId, countryCode, fiatCurrency]);
  return {
    lastOptionId: last?.key === key ? last.optionId : undefined,
    remember: (optionId: string) => setLast({ key, optionId }),
  };
}
