import type {
  RampCryptoCurrency,
  RampPaymentMethod,
  RampProviderId,
  RampRegion,
} from '@/core/sdk/funding/rampRecords';
import type { ListedToken } from '@/core/sdk/listedTokens';

export type {
  RampConfig,
  RampCryptoCurrency,
  RampFiatCurrency,
  RampPaymentMethod,
  RampProviderConfig,
  RampProviderId,
  RampWidgetSession,
} from '@/core/sdk/funding/rampRecords';

/** A token that a provider sells, with the provider's own entry for it. */
export interface RampToken extends ListedToken {
  symbol: string;
  /** Its `network` is one of the ramp's network codes. */
  rampCurrency: RampCryptoCurrency;
}

/**
 * Where the person buys, with codes in upper case. `source` is the backend's word, "device_locale" when only the
 * device could tell, or "query" when the caller said it.
 */
export type RampRegionParams = RampRegion;

/** The provider's hosted page, MoonPay inside the app, or another checkout that the app drives itself. */
export type RampBuyCheckoutKind = 'widget' | 'moonpay-headless' | 'direct';

/** What Coinbase offers in one region. */
export interface CoinbaseRampAvailability {
  regionKey: string;
  countryCode?: string;
  stateCode?: string;
  currencies: RampCryptoCurrency[];
  currenciesByAssetKey: Record<string, RampCryptoCurrency>;
  paymentMethods: RampPaymentMethod[];
  /** Each method under its id as given, in upper and in lower case. */
  paymentMethodsById: Record<string, RampPaymentMethod>;
  /** Milliseconds since the epoch. */
  updatedAt: number;
}

export type RampDirection = 'buy' | 'sell';

export interface RampQuoteRequest {
  provider: RampProviderId;
  direction: RampDirection;
  fiatCurrency: string;
  /** The provider's own code of the currency. */
  cryptoCurrency: string;
  network?: string;
  paymentMethod?: string;
  fiatAmount?: number;
  cryptoAmount?: number | string;
  countryCode?: string;
  stateCode?: string;
}

/** What a provider's hosted page is told, under the names that it reads. */
export interface RampWidgetParams {
  productsAvailed: 'BUY' | 'SELL';
  isBuyOrSell: 'BUY' | 'SELL';
  fiatCurrency: string;
  fiatAmount: string;
  cryptoCurrency: string;
  cryptoAmount?: string;
  network?: string;
  paymentMethod?: string;
  refundWalletAddress?: string;
  walletAddress: string;
  partnerOrderId: string;
  quoteId?: string;
  countryCode?: string;
  stateCode?: string;
  redirectURL?: string;
}

/** A token that should be chosen already when the buy flow opens. */
export interface RampTokenRequest {
  chain?: string;
  address?: string;
  symbol?: string;
}
