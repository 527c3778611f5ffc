import { buildCoinbaseRampAvailability } from './coinbaseAvailability';
import { getRampRegionCacheKey } from './rampRequests';
import type {
  CoinbaseRampAvailability,
  RampConfig,
  RampCryptoCurrency,
  RampFiatCurrency,
  RampPaymentMethod,
  RampProviderConfig,
  RampRegionParams,
  RampToken,
} from './rampTypes';

/** What is wrong or lacks something because an answer was lost. Whoever opens the catalogue next asks again. */
interface RampGaps {
  /** Only the device has said where the person is. */
  region: boolean;
  currencies: boolean;
  paymentMethods: boolean;
  fiatCurrencies: boolean;
}

/** What the app knows of the providers' offers. */
export interface RampCatalog {
  config: RampConfig | null;
  providers: RampProviderConfig[];
  /** Those of the app's tokens that can be bought. */
  tokens: RampToken[];
  allRampCurrencies: RampCryptoCurrency[];
  /** The region that the currencies were loaded for. */
  allRampCurrenciesRegionKey: string | null;
  paymentMethods: RampPaymentMethod[];
  /** The region that the methods were loaded for; null while they load, and after a failure. */
  paymentMethodsRegionKey: string | null;
  /** What the methods are for. They hold only while this is the reader's own key. */
  paymentMethodsContextKey: string | null;
  fiatCurrencies: RampFiatCurrency[];
  region: RampRegionParams | null;
  gaps: RampGaps;
  coinbaseAvailability: CoinbaseRampAvailability | null;
  /** Every region seen so far, so that going back to one shows its offer at once. */
  coinbaseAvailabilityByRegion: Record<string, CoinbaseRampAvailability>;
  /** Proves the person to a provider; see `useRampUserAccessToken`. */
  userAccessToken: string | null;
  isInitializing: boolean;
  isLoadingTokens: boolean;
  isLoadingPaymentMethods: boolean;
  isLoadingRegion: boolean;
  /** Says why the last load failed. */
  initError: string | null;
}

export const NO_CURRENCIES = { tokens: [], allRampCurrencies: [], allRampCurrenciesRegionKey: null };
export const NO_METHODS = {
  paymentMethods: [],
  paymentMethodsRegionKey: null,
  paymentMethodsContextKey: null,
};
const NO_GAPS: RampGaps = { region: false, currencies: false, paymentMethods: false, fiatCurrencies: false };
export const NOTHING = {
  ...NO_CURRENCIES,
  ...NO_METHODS,
  config: null,
  providers: [],
  fiatCurrencies: [],
  region: null,
  gaps: NO_GAPS,
  coinbaseAvailability: null,
};
const IDLE = {
  isInitializing: false,
  isLoadingTokens: false,
  isLoadingPaymentMethods: false,
  isLoadingRegion: false,
};
export const EMPTY: RampCatalog = {
  ...NOTHING,
  ...IDLE,
  coinbaseAvailabilityByRegion: {},
  userAccessToken: null,
  initError: null,
};

/** Coinbase's offer follows from the lists that were loaded for the present region. */
export function withCoinbase(catalog: RampCatalog): Partial<RampCatalog> {
  const { region, allRampCurrencies, paymentMethods, coinbaseAvailabilityByRegion } = catalog;
  if (!region) return catalog;
  const regionKey = getRampRegionCacheKey(region);
  const coinbaseAvailability = buildCoinbaseRampAvailability({
    rampTokens: catalog.allRampCurrenciesRegionKey === regionKey ? allRampCurrencies : [],
    paymentMethods: catalog.paymentMethodsRegionKey === regionKey ? paymentMethods : [],
    region,
  });
  return {
    ...catalog,
    coinbaseAvailability,
    coinbaseAvailabilityByRegion: { ...coinbaseAvailabilityByRegion, [regionKey]: coinbaseAvailability },
  };
}

/** Only the device could tell. */
export const isGuessedRegion = ({ source }: RampRegionParams): boolean => source === 'device_locale';

/** The region, after it was asked for again. No guess takes the place of what is known, and a state that is known stays. */
export function renewRegion(known: RampRegionParams | null, found: RampRegionParams): RampRegionParams {
  if (!known) return found;
  const isSameCountry = known.countryCode === found.countryCode;
  return isGuessedRegion(found) || (isSameCountry && known.stateCode) ? known : found;
}

/** A region that the caller names. Where people were asked for their state, they are, until there is one. */
export const askedRegion = (
  known: RampRegionParams | null,
  { countryCode, stateCode }: Pick<RampRegionParams, 'countryCode' | 'stateCode'>,
): RampRegionParams => ({
  countryCode,
  stateCode,
  source: 'query',
  requiresState: !stateCode && Boolean(known?.requiresState || known?.stateCode),
});
