/*
 * Keeps the catalog of what can be bought: the region, the providers' currencies and payment
 * methods, and the app's tokens matched to them. `initialize` loads everything in two rounds,
 * first configuration and region, then the lists that depend on them, while `loadTokens` and
 * `loadPaymentMethods` renew one list each. These loads may overlap, so each takes a number when
 * it starts and checks it before writing, and an outdated answer is dropped. A chosen state
 * empties both lists, and the caller has to load them again.
 */
import type { ListedToken } from '@/core/sdk/listedTokens';
import { noteOwner } from '@/core/session/owner';
import { createPersonStore } from '@/core/stores/createStore';
import { t } from '@/ui/language';
import { askAgainOnce } from './askAgainOnce';
import { createEmptyCoinbaseRampAvailability } from './coinbaseAvailability';
import {
  askProviders,
  loadProviderCryptoCurrencies,
  loadProviderPaymentMethods,
  providerConfigsFromConfig,
  type RampSdk,
} from './providerCatalog';
import { matchRampTokens } from './rampAssets';
import {
  askedRegion,
  EMPTY,
  isGuessedRegion,
  NO_CURRENCIES,
  NO_METHODS,
  NOTHING,
  type RampCatalog,
  renewRegion,
  withCoinbase,
} from './rampCatalog';
import { mergeRampFiatCurrencies } from './rampMethods';
import { getDeviceRampCountryCode, getRampRegionCacheKey, resolveRampRegionParams } from './rampRequests';
import type { RampConfig, RampDirection, RampRegionParams } from './rampTypes';

type MaybeSdk = RampSdk | null | undefined;

interface PaymentMethodsContext {
  direction?: RampDirection;
  fiatCurrency?: string;
  countryCode?: string;
  stateCode?: string;
  platform?: string;
  asset?: string;
  network?: string;
}

/** What a list of payment methods was loaded for: "buy:USD:US:CA:android:USDC:solana". */
export function getRampPaymentMethodsContextKey(context: PaymentMethodsContext): string {
  // Parts that are missing stay as empty text, so each keeps its position: a country 'us' alone
  // gives 'buy:USD:US::android::'.
  const { direction = 'buy', fiatCurrency = 'USD', platform = 'android', network = '' } = context;
  const code = (text = '') => text.trim().toUpperCase();
  return [
    direction,
    code(fiatCurrency),
    code(context.countryCode),
    code(context.stateCode),
    platform,
    code(context.asset),
    network.trim().toLowerCase(),
  ].join(':');
}

interface RampStore extends RampCatalog {
  /** Loads everything, unless that is happening already. What is there stays until something takes its place. */
  initialize(options: {
    sdk: MaybeSdk;
    listedTokens: readonly ListedToken[];
    fiatCurrency?: string;
    /** A first look needs less of each currency. */
    compactCryptoCatalog?: boolean;
    /** Leaves the methods to a later `loadPaymentMethods`. */
    deferPaymentMethods?: boolean;
  }): Promise<void>;
  loadTokens(options: { sdk: MaybeSdk; listedTokens: readonly ListedToken[] }): Promise<void>;
  loadPaymentMethods(options: { sdk: MaybeSdk } & Omit<PaymentMethodsContext, 'platform'>): Promise<void>;
  /** Matches the currencies again, with a newer list of the app's tokens. */
  updateTokens(listedTokens: readonly ListedToken[]): void;
  /** Empties the lists: the caller loads them again for the state. */
  setRegionStateCode(stateCode: string): void;
  setUserAccessToken(token: string | null): void;
  reset(): void;
}

/** Counts the loads of each kind: only the newest writes, and only for the person who started it. */
const newest = { catalog: 0, currencies: 0, methods: 0 };

/**
 * Call it before the first `await`, so that it notes the person and the order in which loads
 * began. If the count stands at 3, this load becomes 4; once another starts and makes it 5, the
 * returned check answers false for good.
 */
function beginLoad(kind: keyof typeof newest): () => boolean {
  const owner = noteOwner();
  newest[kind] += 1;
  const number = newest[kind];
  return () => owner.isCurrent() && newest[kind] === number;
}

/**
 * Raises the counts without starting a load, so those under way fail their check. They will not
 * clear their loading flags either, which is left to the caller.
 */
function dropLoads(...kinds: (keyof typeof newest)[]): void {
  for (const kind of kinds) newest[kind] += 1;
}

/**
 * Asks the configured providers and gathers their offers. If some fail, the rest come back with
 * `isComplete` false; if all fail, the promise rejects.
 */
const loadCurrencies = (sdk: RampSdk, config: RampConfig, region: RampRegionParams, compact?: boolean) =>
  askProviders(config, (provider, providerConfig) =>
    loadProviderCryptoCurrencies(sdk, provider, region, providerConfig, compact),
  );

const loadMethods = (sdk: RampSdk, config: RampConfig, region: RampRegionParams, fiatCurrency: string) =>
  askProviders(config, (provider) => loadProviderPaymentMethods(sdk, provider, { fiatCurrency, region }));

/** What can be bought with ordinary money, where the person is. In memory only, and gone with the person. */
export const useRampStore = createPersonStore<RampStore>((set, get) => {
  // Hands the whole merged catalog to `withCoinbase`, because Coinbase's offer is made of both
  // lists and a load often brings just one. Plain `set` leaves that offer as it is.
  const write = (changes: Partial<RampCatalog>) => set((catalog) => withCoinbase({ ...catalog, ...changes }));
  // Keeps the gaps noted by other loads: `set` merges the top level only, so a bare object would
  // replace them all.
  const withGaps = (gaps: Partial<RampCatalog['gaps']>) => ({ ...get().gaps, ...gaps });
  // The single-list loads make do with a stored configuration, whereas `initialize` asks for a new
  // one each time.
  const needConfig = async ({ ramp }: RampSdk) =>
    get().config ?? (await askAgainOnce(() => ramp.getConfig()));

  return {
    ...EMPTY,

    async initialize({ sdk, listedTokens, fiatCurrency = 'USD', compactCryptoCatalog, deferPaymentMethods }) {
      // A second call returns at once, and its options are ignored. Its promise does not wait for
      // the load that is running.
      if (get().isInitializing) return;
      if (!sdk) {
        set({ ...NOTHING, initError: null });
        return;
      }
      // Three separate counts let a later `loadTokens` or `loadPaymentMethods` take over its own
      // list while the rest of this load still counts.
      const isCurrent = beginLoad('catalog');
      const hasNewestCurrencies = beginLoad('currencies');
      const hasNewestMethods = beginLoad('methods');
      set({
        isInitializing: true,
        isLoadingTokens: true,
        isLoadingRegion: true,
        isLoadingPaymentMethods: !deferPaymentMethods,
        initError: null,
      });
      // A load that began later looks after its own lists.
      const finish = (changes: (are: { currencies: boolean; methods: boolean }) => Partial<RampCatalog>) => {
        // After a `reset`, a change of person or a newer `initialize`, even the flags are no
        // longer this load's to clear.
        if (!isCurrent()) return;
        // Checked at the end, not at the start, since a list may have been taken over while this
        // load waited.
        const are = { currencies: hasNewestCurrencies(), methods: hasNewestMethods() };
        write({
          ...changes(are),
          isInitializing: false,
          isLoadingRegion: false,
          ...(are.currencies && { isLoadingTokens: false }),
          ...(are.methods && { isLoadingPaymentMethods: false }),
        });
      };
      try {
        // Neither answer needs the other, so both are asked for together. The region never fails,
        // so only the configuration can end the load here.
        const [config, found] = await Promise.all([
          askAgainOnce(() => sdk.ramp.getConfig()),
          resolveRampRegionParams(sdk),
        ]);
        // Read after the wait, so that a state chosen meanwhile is taken into account. It also
        // decides whether a guessed region counts as a gap: not when a region without that gap was
        // known already.
        const known = get();
        const region = renewRegion(known.region, found);
        // Fiat currencies are optional: their failure becomes undefined, which keeps the old list
        // and notes a gap. A failure of the currencies or the methods fails the whole load.
        const [currencies, methods, fiatCurrencies] = await Promise.all([
          loadCurrencies(sdk, config, region, compactCryptoCatalog),
          deferPaymentMethods ? undefined : loadMethods(sdk, config, region, fiatCurrency),
          askProviders(config, (provider) => sdk.ramp.getFiatCurrencies(provider)).catch(() => undefined),
        ]);
        const regionKey = getRampRegionCacheKey(region);
        // Each list is written only if it is still this load's own. The region needs both: if 'NY'
        // was chosen while 'US:all' was loading, the answer for 'US:all' must not put the old
        // region back.
        finish((are) => ({
          config,
          providers: providerConfigsFromConfig(config),
          ...(fiatCurrencies && { fiatCurrencies: mergeRampFiatCurrencies([fiatCurrencies.offers]) }),
          region: are.currencies && are.methods ? region : (get().region ?? region),
          gaps: withGaps({
            region: isGuessedRegion(found) && (known.region === null || known.gaps.region),
            fiatCurrencies: !fiatCurrencies?.isComplete,
            ...(are.currencies && { currencies: !currencies.isComplete }),
            ...(methods && are.methods && { paymentMethods: !methods.isComplete }),
          }),
          ...(are.currencies && {
            tokens: matchRampTokens(currencies.offers, listedTokens),
            allRampCurrencies: currencies.offers,
            allRampCurrenciesRegionKey: regionKey,
          }),
          // Methods that were left to a later load are no reason to drop those that are there.
          ...((methods || get().paymentMethodsRegionKey !== regionKey) &&
            are.methods && {
              paymentMethods: methods?.offers ?? [],
              paymentMethodsRegionKey: regionKey,
              paymentMethodsContextKey: deferPaymentMethods
                ? null
                : getRampPaymentMethodsContextKey({ ...region, fiatCurrency }),
            }),
        }));
      } catch {
        const initError = t('ramp.catalog.failed', 'Failed to load ramp data');
        finish((are) => {
          // What an earlier load has brought still holds.
          if (get().allRampCurrenciesRegionKey !== null) return {};
          // Everything is cleared only when no configuration is stored and both lists are still
          // this load's own. Otherwise another load has brought something or is about to, and just
          // the message is added.
          return { initError, ...(are.currencies && are.methods && get().config === null ? NOTHING : {}) };
        });
      }
    },

    async loadTokens({ sdk, listedTokens }) {
      // Begun before the check for an SDK, so that a call without one also outdates a load that is
      // still running.
      const isNewest = beginLoad('currencies');
      if (!sdk) {
        set({ ...NO_CURRENCIES, coinbaseAvailability: null, isLoadingTokens: false });
        return;
      }
      set({ isLoadingTokens: true, initError: null });
      try {
        const config = await needConfig(sdk);
        // A region already in the store, perhaps with a chosen state, goes before a new lookup.
        const region = get().region ?? (await resolveRampRegionParams(sdk));
        const currencies = await loadCurrencies(sdk, config, region);
        if (!isNewest()) return;
        // `region` is read once more, as another load may have found one during the waits, and
        // that one is kept.
        write({
          config,
          providers: providerConfigsFromConfig(config),
          tokens: matchRampTokens(currencies.offers, listedTokens),
          allRampCurrencies: currencies.offers,
          allRampCurrenciesRegionKey: getRampRegionCacheKey(region),
          region: get().region ?? region,
          gaps: withGaps({ currencies: !currencies.isComplete }),
          isLoadingTokens: false,
        });
      } catch {
        if (!isNewest()) return;
        const initError = t('ramp.catalog.tokensFailed', 'Failed to load supported ramp assets');
        const { region, allRampCurrenciesRegionKey } = get();
        // Some providers' currencies are better than none.
        const isStillOurs = region !== null && allRampCurrenciesRegionKey === getRampRegionCacheKey(region);
        set({
          ...(!isStillOurs && { ...NO_CURRENCIES, coinbaseAvailability: null }),
          initError,
          isLoadingTokens: false,
        });
      }
    },

    // `asset` collects the direction, asset and network. They become part of the context key, but
    // the providers are asked with the region and fiat currency only.
    async loadPaymentMethods({ sdk, fiatCurrency = 'USD', countryCode, stateCode, ...asset }) {
      const isNewest = beginLoad('methods');
      if (!sdk) {
        set({ ...NO_METHODS, coinbaseAvailability: null, isLoadingPaymentMethods: false });
        return;
      }
      // Without a country or a state the caller leaves the region open, and it is taken from the
      // store or looked up below.
      const asked =
        countryCode || stateCode ? askedRegion(get().region, { countryCode, stateCode }) : undefined;
      const keyFor = (region: RampRegionParams | null) =>
        getRampPaymentMethodsContextKey({ ...region, ...asset, fiatCurrency });
      // The old methods go at once, and the key already names the new question. The same values
      // are written again on failure, so methods for another currency or region never pass for the
      // answer.
      const provisional = { ...NO_METHODS, paymentMethodsContextKey: keyFor(asked ?? get().region) };
      set({ ...provisional, isLoadingPaymentMethods: true, initError: null });
      try {
        const config = await needConfig(sdk);
        const region = asked ?? get().region ?? (await resolveRampRegionParams(sdk));
        const methods = await loadMethods(sdk, config, region, fiatCurrency);
        if (!isNewest()) return;
        // Unlike `loadTokens`, this stores the region it asked for, so a region named by the
        // caller replaces the one in the store.
        write({
          config,
          providers: providerConfigsFromConfig(config),
          paymentMethods: methods.offers,
          paymentMethodsRegionKey: getRampRegionCacheKey(region),
          paymentMethodsContextKey: keyFor(region),
          region,
          gaps: withGaps({ paymentMethods: !methods.isComplete }),
          isLoadingPaymentMethods: false,
        });
      } catch {
        if (!isNewest()) return;
        const initError = t('ramp.catalog.methodsFailed', 'Failed to load ramp payment methods');
        set({ ...provisional, coinbaseAvailability: null, initError, isLoadingPaymentMethods: false });
      }
    },

    updateTokens(listedTokens) {
      const { allRampCurrencies } = get();
      // With the app's list still empty nothing would match, so the tokens that are there stay.
      if (allRampCurrencies.length === 0 || listedTokens.length === 0) return;
      set({ tokens: matchRampTokens(allRampCurrencies, listedTokens) });
    },

    // The count for 'catalog' is left alone: an `initialize` under way may still deliver its
    // configuration and must clear `isInitializing`, or no other could start.
    setRegionStateCode(stateCode) {
      // What is still loading is for the state before.
      dropLoads('currencies', 'methods');
      const before = get().region;
      // Keeps what is known of the region and falls back to the device's country if there is none.
      // 'ca ' is stored as 'CA'.
      const region: RampRegionParams = {
        ...before,
        countryCode: before?.countryCode ?? getDeviceRampCountryCode(),
        stateCode: stateCode.trim().toUpperCase() || undefined,
        source: before?.source ?? 'query',
        requiresState: false,
      };
      // Coinbase's offer for a state seen before is shown again from memory. Otherwise an empty
      // one stands in, so the former state's offer does not linger.
      const known = get().coinbaseAvailabilityByRegion[getRampRegionCacheKey(region)];
      // The loading flags are cleared here because the loads just dropped will not do it.
      set({
        ...NO_CURRENCIES,
        ...NO_METHODS,
        region,
        coinbaseAvailability: known ?? createEmptyCoinbaseRampAvailability(region),
        isLoadingTokens: false,
        isLoadingPaymentMethods: false,
      });
    },

    setUserAccessToken: (userAccessToken) => set({ userAccessToken }),

    // Emptying the store is not enough: without raising the counts, a load under way for the same
    // person would fill it again.
    reset() {
      dropLoads('catalog', 'currencies', 'methods');
      set(EMPTY);
    },
  };
});
