import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { askAgainOnce } from './askAgainOnce';
import { isRampPaymentMethodAvailable } from './rampMethods';
import type {
  RampConfig,
  RampCryptoCurrency,
  RampPaymentMethod,
  RampProviderConfig,
  RampProviderId,
  RampRegionParams,
} from './rampTypes';

/** What the providers are asked for. */

export type RampSdk = Pick<NuvraSDK, 'ramp'>;

const CATALOG_CHAINS = ['solana', 'bsc', 'base', 'polygon'];

/** A configuration without a list is that of its one provider. */
export const providerConfigsFromConfig = (config: RampConfig): RampProviderConfig[] =>
  config.providers?.length ? config.providers : [config];

export function getEnabledRampProviders(config: RampConfig | null | undefined): RampProviderId[] {
  if (!config) return ['transak'];
  const enabled = (config.providers ?? []).filter(({ enabled: isEnabled }) => isEnabled !== false);
  return enabled.length > 0 ? enabled.map(({ provider }) => provider) : [config.provider];
}

export function getProviderCatalogChains(config: RampProviderConfig | undefined): string[] {
  const { supportedChains = [] } = config ?? {};
  return CATALOG_CHAINS.filter((chain) => supportedChains.length === 0 || supportedChains.includes(chain));
}

export interface Offers<Offer> {
  offers: Offer[];
  /** Every provider has answered. Otherwise there may be more to offer than this. */
  isComplete: boolean;
}

/**
 * Asks every enabled provider, and keeps their order. One provider's failure costs only its own offers. When all of them
 * fail, nothing is known.
 */
export async function askProviders<Offer>(
  config: RampConfig,
  ask: (provider: RampProviderId, config: RampProviderConfig | undefined) => Promise<Offer[]>,
): Promise<Offers<Offer>> {
  const configs = providerConfigsFromConfig(config);
  const answers = await Promise.allSettled(
    getEnabledRampProviders(config).map((id) => {
      const itsConfig = configs.find(({ provider }) => provider === id);
      return askAgainOnce(() => ask(id, itsConfig));
    }),
  );
  const failure = answers.find((answer) => answer.status === 'rejected');
  if (failure && answers.every(({ status }) => status === 'rejected')) throw failure.reason;
  return {
    offers: answers.flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : [])),
    isComplete: !failure,
  };
}

/** What the provider sells. */
export async function loadProviderCryptoCurrencies(
  { ramp }: RampSdk,
  provider: RampProviderId,
  { countryCode, stateCode }: RampRegionParams,
  config: RampProviderConfig | undefined,
  compact = false,
): Promise<RampCryptoCurrency[]> {
  const chains = getProviderCatalogChains(config);
  const currencies = await ramp.getCryptoCurrencies({
    provider,
    direction: 'buy',
    chains,
    countryCode,
    stateCode,
    compact,
  });
  return currencies.map((currency) => ({ ...currency, provider: currency.provider ?? provider }));
}

/** How the provider can be paid. */
export async function loadProviderPaymentMethods(
  { ramp }: RampSdk,
  provider: RampProviderId,
  { fiatCurrency, region }: { fiatCurrency: string; region: RampRegionParams },
): Promise<RampPaymentMethod[]> {
  const methods = await ramp.getPaymentMethods({
    provider,
    direction: 'buy',
    fiatCurrency,
    countryCode: region.countryCode,
    stateCode: region.stateCode,
    platform: 'android',
  });
  return methods
    .filter(isRampPaymentMethodAvailable)
    .map((method) => ({ ...method, provider: method.provider ?? provider }));
}
