import { isRecord } from '@/core/records';
import { RAMP_HOSTS } from '@/core/sdk/environment';
import { t } from '@/ui/language';
import { findRampCurrencyForProvider, type RampAsset } from './rampAssets';
import type {
  RampBuyCheckoutKind,
  RampCryptoCurrency,
  RampFiatCurrency,
  RampPaymentMethod,
  RampProviderId,
} from './rampTypes';

/** What the ways to pay are called, and where each is paid. */

type MaybeMethod = RampPaymentMethod | null | undefined;

const PROVIDER_LABELS: Record<RampProviderId, string> = {
  moonpay: 'MoonPay',
  coinbase: 'Coinbase',
  transak: 'Transak',
  mercuryo: 'Mercuryo',
  onramp: 'Onramp Money',
};

export const getRampProviderLabel = (provider: RampProviderId | null | undefined): string =>
  provider ? PROVIDER_LABELS[provider] : t('ramp.provider.unnamed', 'Payment provider');

/** Providers also list methods that they do not offer at the moment. */
export const isRampPaymentMethodAvailable = ({ enabled }: RampPaymentMethod): boolean => enabled !== false;

/** Without a value there is no limit. */
export const getRampPaymentMethodMinAmount = (method: MaybeMethod): number | undefined => method?.limits?.min;
export const getRampPaymentMethodMaxAmount = (method: MaybeMethod): number | undefined => method?.limits?.max;

const MOONPAY_IN_APP = ['apple_pay', 'google_pay', 'credit_debit_card', 'card', 'debit_card', 'credit_card'];
const COINBASE_IN_APP = ['guest_checkout_apple_pay', 'guest_checkout_google_pay'];
const ONLY_ON_A_PAGE = [
  'bank_transfer',
  'instant_bank_transfer',
  'sepa_bank_transfer',
  'gbp_bank_transfer',
  'ach_bank_transfer',
  'wire',
  'pix',
  'upi',
];

/** By card or by the phone: such a payment is never underway for days. */
export const isPaidAtOnce = (methodId = ''): boolean =>
  [...MOONPAY_IN_APP, ...COINBASE_IN_APP].includes(methodId.toLowerCase());

/** Providers name a method in its id or in its type. */
const isOneOf = (ids: readonly string[], { id, type }: RampPaymentMethod): boolean =>
  ids.includes(id.toLowerCase()) || ids.includes(type?.toLowerCase() ?? '');

const asksForPage = ({ requiresWidget, recommendedCheckoutKind }: RampPaymentMethod): boolean =>
  requiresWidget === true || recommendedCheckoutKind?.toLowerCase() === 'widget';

export function isMoonPayHeadlessBuyPaymentMethod(method: MaybeMethod): boolean {
  if (method?.provider !== 'moonpay' || asksForPage(method) || method.supportsHeadless !== true) return false;
  if (RAMP_HOSTS.moonPayKit.length === 0) return false;
  const capabilities = isRecord(method.raw) ? method.raw.capabilities : undefined;
  const isPageOnly = isRecord(capabilities) && capabilities.requiresWidget === true;
  return !isPageOnly && isOneOf(MOONPAY_IN_APP, method);
}

export const isCoinbaseHeadlessPaymentMethod = (method: MaybeMethod): boolean =>
  method?.provider === 'coinbase' && COINBASE_IN_APP.includes(method.id.toLowerCase());

export function getRampBuyCheckoutKind(
  method: MaybeMethod,
  { requireWidget = false } = {},
): RampBuyCheckoutKind {
  if (requireWidget) return 'widget';
  if (isMoonPayHeadlessBuyPaymentMethod(method)) return 'moonpay-headless';
  if (!method || isCoinbaseHeadlessPaymentMethod(method)) return 'direct';
  // Transak alone may be driven by the app; the others take every other payment on their own pages.
  if (method.provider && method.provider !== 'transak') return 'widget';
  return asksForPage(method) || isOneOf(ONLY_ON_A_PAGE, method) ? 'widget' : 'direct';
}

/** Whether MoonPay's checkout inside the app may hand the purchase over to the hosted page. */
export const canOpenMoonPayWidgetFallback = ({
  hasFallbackHandler,
  didFallback,
  executionStarted,
  allowAfterExecutionStart = false,
}: {
  hasFallbackHandler: boolean;
  didFallback: boolean;
  executionStarted: boolean;
  allowAfterExecutionStart?: boolean;
}): boolean => hasFallbackHandler && !didFallback && (!executionStarted || allowAfterExecutionStart);

/** Whether the method's provider sells the token. */
export const isRampPaymentMethodSupportedForToken = (
  method: RampPaymentMethod,
  currencies: readonly RampCryptoCurrency[],
  token: RampAsset | null | undefined,
): boolean =>
  token !== null &&
  token !== undefined &&
  (!method.provider || findRampCurrencyForProvider(currencies, token, method.provider) !== undefined);

/** Cash is paid inside the app where Coinbase offers that; its hosted form of the same button then goes. */
export function filterRampPaymentMethodsForFundingIntent(
  methods: readonly RampPaymentMethod[],
  hasFundingIntent: boolean,
): readonly RampPaymentMethod[] {
  if (!hasFundingIntent) return methods;
  const coinbaseIds = methods
    .filter(({ provider }) => provider === 'coinbase')
    .map(({ id }) => id.toLowerCase());
  return methods.filter(({ id, provider }) => {
    const isWallet = ['apple_pay', 'google_pay'].includes(id.toLowerCase());
    return (
      provider !== 'coinbase' || !isWallet || !coinbaseIds.includes(`guest_checkout_${id.toLowerCase()}`)
    );
  });
}

/** Words that are not simply written with a capital letter. */
const SPELLINGS = new Map(
  ['ACH', 'SEPA', 'SPEI', 'UPI', 'USD', 'EUR', 'GBP', 'UK', 'US', 'PayPal', 'iDEAL', 'BLIK', 'GCash'].map(
    (word) => [word.toLowerCase(), word],
  ),
);

export function formatRampPaymentMethodName({
  id,
  name,
  presentationKind,
}: Pick<RampPaymentMethod, 'id' | 'name' | 'presentationKind'>): string {
  const text = (name?.trim() || id.trim()).replace(/[\s_-]+/g, ' ').trim();
  const lower = text.toLowerCase();
  if (presentationKind === 'apple_pay' || lower === 'apple pay') return 'Apple Pay';
  if (presentationKind === 'google_pay' || lower === 'google pay') return 'Google Pay';
  switch (lower) {
    case 'qr':
      return t('ramp.method.qr', 'QR code');
    case 'ach':
      return t('ramp.method.ach', 'ACH bank transfer');
    case 'wire':
      return t('ramp.method.wire', 'Bank wire');
    case 'sepa':
      return t('ramp.method.sepa', 'SEPA bank transfer');
    case 'card':
      return t('ramp.method.card', 'Debit or credit card');
    default:
      return lower
        .split(' ')
        .map((word) => SPELLINGS.get(word) ?? word.charAt(0).toUpperCase() + word.slice(1))
        .join(' ');
  }
}

/** One entry for each currency that any provider takes. */
export function mergeRampFiatCurrencies(lists: readonly (readonly RampFiatCurrency[])[]): RampFiatCurrency[] {
  const merged = new Map<string, RampFiatCurrency>();
  for (const currency of lists.flat()) {
    const symbol = currency.symbol.trim().toUpperCase();
    if (!symbol) continue;
    const before = merged.get(symbol);
    const countries = new Set([
      ...(before?.supportedCountries ?? []),
      ...(currency.supportedCountries ?? []),
    ]);
    merged.set(symbol, {
      ...before,
      ...currency,
      symbol,
      name: currency.name ?? before?.name,
      supportedCountries: countries.size > 0 ? [...countries].sort() : undefined,
    });
  }
  return [...merged.values()].sort((one, other) => one.symbol.localeCompare(other.symbol));
}
