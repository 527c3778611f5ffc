import { randomUUID } from '@/platform/crypto';
import {
  findRampCurrencyForProvider,
  normalizeRampNetwork,
  rampNetworkForChain,
} from '../catalog/rampAssets';
import { isCoinbaseHeadlessPaymentMethod } from '../catalog/rampMethods';
import { buildRampQuoteRequest } from '../catalog/rampRequests';
import type {
  RampCryptoCurrency,
  RampPaymentMethod,
  RampProviderConfig,
  RampProviderId,
  RampQuoteRequest,
  RampToken,
} from '../catalog/rampTypes';
import type { CoinbaseHeadlessQuoteRequest } from '../quotes/coinbaseQuote';
import { DEFAULT_PROVIDER } from './choices/paymentMethodOptions';

/** Who sells the asset, under which name. */
export interface RampBuyRoute {
  provider: RampProviderId;
  /** The provider's own code of the asset. */
  cryptoCurrency: string;
  network: string;
  method: RampPaymentMethod;
  providerConfig?: RampProviderConfig;
}

/** Everything that an offer is made for. */
export interface Purchase extends RampBuyRoute {
  /** "USD". */
  fiatCurrency: string;
  fiatAmount: number;
  countryCode?: string;
  stateCode?: string;
  /** Gets the asset. */
  walletAddress: string;
  /** The Cash deposit that is paid into. */
  fundingIntentId?: string;
}

/** None when the method's provider doesn't sell the token. */
export function resolveBuyRoute(
  method: RampPaymentMethod | undefined,
  token: RampToken | undefined,
  currencies: readonly RampCryptoCurrency[],
  providers: readonly RampProviderConfig[],
): RampBuyRoute | undefined {
  if (!method || !token) return undefined;
  const provider = method.provider ?? DEFAULT_PROVIDER;
  const currency =
    findRampCurrencyForProvider(currencies, token, provider) ??
    (method.provider ? undefined : token.rampCurrency);
  const network = normalizeRampNetwork(currency?.network) ?? rampNetworkForChain(token.chainID);
  if (!currency || !network) return undefined;
  return {
    provider,
    cryptoCurrency: currency.providerCode || currency.symbol,
    network,
    method,
    providerConfig: providers.find((config) => config.provider === provider),
  };
}

/** Changes with everything that an offer depends on. */
export const getPurchaseFingerprint = (purchase: Purchase): string =>
  JSON.stringify([
    purchase.provider,
    purchase.fiatCurrency,
    purchase.cryptoCurrency,
    purchase.network,
    purchase.method.id,
    purchase.fiatAmount,
    purchase.countryCode,
    purchase.stateCode,
    purchase.walletAddress,
    purchase.fundingIntentId,
  ]);

/** Coinbase is paid inside the app: with its own terms, limits and phone check. */
export const isCoinbaseInApp = ({ provider, method }: RampBuyRoute): boolean =>
  provider === 'coinbase' && isCoinbaseHeadlessPaymentMethod(method);

export const getRampPlatform = () => 'android' as const;

export const toQuoteRequest = (purchase: Purchase): RampQuoteRequest =>
  buildRampQuoteRequest({
    provider: purchase.provider,
    fiatCurrency: purchase.fiatCurrency,
    cryptoCurrency: purchase.cryptoCurrency,
    network: purchase.network,
    paymentMethod: purchase.method.id,
    fiatAmount: purchase.fiatAmount,
    countryCode: purchase.countryCode,
    stateCode: purchase.stateCode,
  });

export const toCoinbaseRequest = (purchase: Purchase): CoinbaseHeadlessQuoteRequest => ({
  platform: getRampPlatform(),
  destinationAddress: purchase.walletAddress,
  destinationNetwork: purchase.network,
  paymentCurrency: purchase.fiatCurrency,
  purchaseCurrency: purchase.cryptoCurrency,
  paymentMethod: purchase.method.id,
  paymentAmount: purchase.fiatAmount,
  countryCode: purchase.countryCode,
  subdivision: purchase.stateCode,
  fundingIntentId: purchase.fundingIntentId,
  acceptedTerms: true,
});

/** A new id for a purchase; `purpose` says what it is for. */
export const createPartnerOrderId = (purpose = 'buy'): string => `${purpose}-${randomUUID()}`;
