/*
 * Turns what the app knows about a purchase into the request for a quote or the parameters of a
 * hosted checkout, and finds the region that both depend on. The two builders share one step that
 * normalises the codes, so a quote and its checkout can't disagree about them. The region comes
 * from the backend if it names a country or a state, and otherwise from the device's locale.
 */
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { getDeviceLocale } from '@/platform/locale';
import { askAgainOnce } from './askAgainOnce';
import { normalizeRampNetwork } from './rampAssets';
import type {
  RampDirection,
  RampProviderId,
  RampQuoteRequest,
  RampRegionParams,
  RampWidgetParams,
} from './rampTypes';

type Region = Pick<RampRegionParams, 'countryCode' | 'stateCode'>;

/**
 * Blank text counts as missing: ' ca' gives 'CA', while '  ' trims to an empty string and so gives
 * undefined.
 */
const toCode = (text: string | null | undefined): string | undefined =>
  text?.trim().toUpperCase() || undefined;

/** "US:CA"; "US:all" without a state. */
export const getRampRegionCacheKey = ({ countryCode, stateCode }: Region = {}): string =>
  `${toCode(countryCode) ?? 'unknown'}:${toCode(stateCode) ?? 'all'}`;

export const getDeviceRampCountryCode = (): string | undefined => toCode(getDeviceLocale()?.regionCode);

/** Where the backend takes the person to be; when it cannot say, what the device is set to. Never fails. */
export async function resolveRampRegionParams(
  sdk: Pick<NuvraSDK, 'ramp'> | null | undefined,
): Promise<RampRegionParams> {
  // A rejected call ends as undefined and a missing SDK skips the call, so both reach the device's
  // locale below.
  const region = sdk && (await askAgainOnce(() => sdk.ramp.getRegion()).catch(() => undefined));
  // One of the two codes is enough. An answer with a state but no country is kept as it is,
  // without asking the device.
  if (region?.countryCode || region?.stateCode) {
    return { ...region, countryCode: toCode(region.countryCode), stateCode: toCode(region.stateCode) };
  }
  const countryCode = getDeviceRampCountryCode();
  // A locale gives a country but no state, so for 'US' the state still has to be asked for.
  return { countryCode, source: 'device_locale', requiresState: countryCode === 'US' };
}

interface Purchase extends Region {
  direction?: RampDirection;
  fiatCurrency: string;
  /** The provider's own code of the currency. */
  cryptoCurrency: string;
  /**
   * Sent in its normalised form, 'Solana' as 'solana', or as given when `normalizeRampNetwork` has
   * no result for it.
   */
  network?: string;
  paymentMethod?: string;
}

/** The codes that quotes and checkouts have in common. */
const codesOf = ({ fiatCurrency, cryptoCurrency, network, paymentMethod, ...region }: Purchase) => ({
  fiatCurrency: fiatCurrency.toUpperCase(),
  cryptoCurrency: cryptoCurrency.toUpperCase(),
  network: normalizeRampNetwork(network) ?? network,
  paymentMethod,
  countryCode: toCode(region.countryCode),
  stateCode: toCode(region.stateCode),
});

interface RampQuoteInput extends Purchase {
  provider: RampProviderId;
  fiatAmount?: number;
  cryptoAmount?: number | string;
}

export const buildRampQuoteRequest = (input: RampQuoteInput): RampQuoteRequest => ({
  provider: input.provider,
  direction: input.direction ?? 'buy',
  ...codesOf(input),
  fiatAmount: input.fiatAmount,
  cryptoAmount: input.cryptoAmount,
});

interface RampWidgetInput extends Purchase {
  fiatAmount: number | string;
  cryptoAmount?: number | string;
  walletAddress: string;
  partnerOrderId: string;
  quoteId?: string;
  redirectUrl?: string;
}

export function buildRampWidgetParams(input: RampWidgetInput): RampWidgetParams {
  const { fiatAmount, cryptoAmount, walletAddress, partnerOrderId, quoteId, redirectUrl } = input;
  const shared = {
    ...codesOf(input),
    fiatAmount: String(fiatAmount),
    walletAddress,
    partnerOrderId,
    quoteId,
  };
  // Without a direction this is a purchase. `cryptoAmount` and `redirectUrl` are passed on for a
  // sale only.
  if (input.direction !== 'sell') return { productsAvailed: 'BUY', isBuyOrSell: 'BUY', ...shared };
  // The one wallet address serves as the refund address too. A missing `cryptoAmount` is tested
  // first, since `String(undefined)` would send the word 'undefined'.
  return {
    productsAvailed: 'SELL',
    isBuyOrSell: 'SELL',
    ...shared,
    cryptoAmount: cryptoAmount === undefined ? undefined : String(cryptoAmount),
    refundWalletAddress: walletAddress,
    redirectURL: redirectUrl,
  };
}
