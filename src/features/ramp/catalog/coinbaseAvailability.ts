import {
  getRampAssetNetwork,
  isKnownNativeRampAsset,
  normalizeRampAssetAddress,
  type RampAsset,
  rampNetworkForChain,
} from './rampAssets';
import { getRampRegionCacheKey } from './rampRequests';
import type {
  CoinbaseRampAvailability,
  RampCryptoCurrency,
  RampPaymentMethod,
  RampRegionParams,
} from './rampTypes';

/** Coinbase's Apple Pay inside the app; tokens that it buys have a badge. */
export const COINBASE_APPLE_PAY_METHOD_ID = 'guest_checkout_apple_pay';

type Region = Pick<RampRegionParams, 'countryCode' | 'stateCode'>;

/** "US:all:base:address:0x…" or "US:all:solana:native:SOL"; nothing when the asset cannot be told from others. */
export function getRampAssetAvailabilityKey(asset: RampAsset, region: Region): string | undefined {
  const network = getRampAssetNetwork(asset);
  if (!network) return undefined;
  const address = normalizeRampAssetAddress(asset.address, network);
  const symbol = asset.symbol?.trim().toUpperCase();
  const isContract = address && !isKnownNativeRampAsset(asset);
  const part = isContract ? `address:${address}` : symbol && `native:${symbol}`;
  return part && `${getRampRegionCacheKey(region)}:${network}:${part}`;
}

export function buildCoinbaseRampAvailability({
  rampTokens,
  paymentMethods,
  region,
}: {
  rampTokens: readonly RampCryptoCurrency[];
  paymentMethods: readonly RampPaymentMethod[];
  region: Region;
}): CoinbaseRampAvailability {
  const currencies = rampTokens.filter(({ provider }) => provider === 'coinbase');
  const methods = paymentMethods.filter(({ provider }) => provider === 'coinbase');
  const currenciesByAssetKey: Record<string, RampCryptoCurrency> = {};
  for (const currency of currencies) {
    const key = getRampAssetAvailabilityKey(currency, region);
    if (key) currenciesByAssetKey[key] ??= currency;
  }
  return {
    regionKey: getRampRegionCacheKey(region),
    countryCode: region.countryCode,
    stateCode: region.stateCode,
    currencies,
    currenciesByAssetKey,
    paymentMethods: methods,
    paymentMethodsById: Object.fromEntries(
      methods.flatMap((method) =>
        [method.id, method.id.toUpperCase(), method.id.toLowerCase()].map((id) => [id, method]),
      ),
    ),
    updatedAt: Date.now(),
  };
}

export const createEmptyCoinbaseRampAvailability = (region: Region): CoinbaseRampAvailability =>
  buildCoinbaseRampAvailability({ rampTokens: [], paymentMethods: [], region });

export function getCoinbaseRampCurrencyFromAvailability(
  availability: CoinbaseRampAvailability | null | undefined,
  token: RampAsset | null | undefined,
): RampCryptoCurrency | undefined {
  if (!availability || !token) return undefined;
  const key = getRampAssetAvailabilityKey(token, availability);
  const currency = key && availability.currenciesByAssetKey[key];
  if (currency) return currency;
  if (!isKnownNativeRampAsset(token)) return undefined;
  const network = rampNetworkForChain(token.chainID);
  const symbol = token.symbol?.trim().toUpperCase();
  return availability.currencies.find(
    (one) => getRampAssetNetwork(one) === network && one.symbol.trim().toUpperCase() === symbol,
  );
}

export const getCoinbasePaymentMethodFromAvailability = (
  availability: CoinbaseRampAvailability | null | undefined,
  id: string,
): RampPaymentMethod | undefined => availability?.paymentMethodsById[id];
