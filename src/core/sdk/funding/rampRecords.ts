import * as v from 'valibot';
import { FilledText, IdText, maybe, plainObject, validItems } from '@/core/schemas';

// What the backend says about buying and selling crypto with ordinary money. Several providers stand behind it, and
// each leaves out something else: what a purchase can do without is absent here when it is missing or damaged.

const MaybeText = maybe(v.string());
const MaybeFlag = maybe(v.boolean());

/** Providers write amounts as numbers or as text. Neither null nor an empty text is an amount. */
const AmountNumber = v.pipe(
  v.union([v.number(), v.pipe(v.string(), v.trim(), v.nonEmpty(), v.transform(Number))]),
  v.finite(),
);
const AmountText = v.fallback(v.union([v.string(), v.pipe(v.number(), v.transform(String))]), '');

const RAMP_PROVIDER_IDS = ['moonpay', 'coinbase', 'transak', 'mercuryo', 'onramp'] as const;
export type RampProviderId = (typeof RAMP_PROVIDER_IDS)[number];
const Provider = v.picklist(RAMP_PROVIDER_IDS);

const ProviderEntries = {
  provider: Provider,
  /** Only an explicit false switches the provider off. */
  enabled: MaybeFlag,
  /** Chain keys; without any there is no restriction. */
  supportedChains: maybe(validItems(FilledText)),
  branding: maybe(plainObject({ logoUrl: MaybeText, version: maybe(v.union([v.number(), v.string()])) })),
};

export const RampConfigSchema = v.object({
  ...ProviderEntries,
  provider: v.fallback(Provider, 'transak'),
  /** Providers that this version of the app does not know are left out. */
  providers: maybe(validItems(v.object(ProviderEntries))),
});

export const RampRegionSchema = plainObject({
  countryCode: MaybeText,
  stateCode: MaybeText,
  source: MaybeText,
  /** The person must say in which state they live before they can buy. */
  requiresState: MaybeFlag,
});

export const RampCountrySchema = v.object({ code: FilledText, name: MaybeText, currency: MaybeText });

export const RampFiatCurrencySchema = v.object({
  symbol: FilledText,
  name: MaybeText,
  supportedCountries: maybe(validItems(FilledText)),
  raw: v.optional(v.unknown()),
});

export const RampCryptoCurrencySchema = v.object({
  provider: maybe(Provider),
  symbol: FilledText,
  name: MaybeText,
  network: FilledText,
  /** Absent or empty for a native coin. */
  address: MaybeText,
  decimals: maybe(v.number()),
  iconUrl: MaybeText,
  /** What the provider itself calls this currency; quotes and checkouts take it. */
  providerCode: MaybeText,
  is_native: MaybeFlag,
});

export const RampPaymentMethodSchema = v.object({
  id: FilledText,
  provider: maybe(Provider),
  type: MaybeText,
  name: MaybeText,
  iconUrl: MaybeText,
  /** "apple_pay", "google_pay", "card", "instant_bank_transfer", "bank_transfer" and others. */
  presentationKind: MaybeText,
  /** "widget" or another kind. */
  recommendedCheckoutKind: MaybeText,
  requiresWidget: MaybeFlag,
  supportsHeadless: MaybeFlag,
  /** False when the provider lists the method but does not offer it here. */
  enabled: MaybeFlag,
  limits: maybe(
    plainObject({ min: maybe(AmountNumber), max: maybe(AmountNumber), daily: maybe(AmountNumber) }),
  ),
  /** The provider's own record. */
  raw: v.optional(v.unknown()),
});

/** `amount` is decimal text; empty when the provider gave none. */
const Money = v.object({ amount: AmountText, currency: v.fallback(v.string(), '') });

const RAMP_FEE_TYPES = ['provider', 'network', 'partner', 'payment', 'other'] as const;
const Fee = v.object({
  type: v.fallback(v.picklist(RAMP_FEE_TYPES), 'other'),
  label: v.fallback(v.string(), ''),
  amount: Money,
});

const Breakdown = v.object({
  /** The total that the person pays. */
  pay: maybe(Money),
  receive: maybe(Money),
  /** One unit of `base` costs `quote`. */
  rate: maybe(v.object({ base: Money, quote: Money })),
  // A damaged fee stays as one without an amount, so that the quote is refused rather than shown without it.
  fees: v.array(v.fallback(Fee, { type: 'other', label: '', amount: { amount: '', currency: '' } })),
  totalFees: v.nullish(v.fallback(Money, { amount: '', currency: '' })),
  estimated: v.fallback(v.boolean(), true),
  /** "complete" when the provider states every fee. */
  feeDisclosure: v.fallback(v.string(), ''),
  /** ISO time. Anything else that stands here is kept as text, which then reads as no time. */
  expiresAt: v.nullish(v.pipe(v.unknown(), v.transform(String))),
});

export const RampQuoteSchema = v.object({
  provider: Provider,
  quoteId: FilledText,
  fiatCurrency: v.fallback(v.string(), ''),
  fiatAmount: maybe(v.union([v.number(), v.string()])),
  cryptoCurrency: MaybeText,
  cryptoAmount: maybe(AmountNumber),
  network: MaybeText,
  paymentMethod: MaybeText,
  breakdown: maybe(Breakdown),
  raw: v.optional(v.unknown()),
});

/** The attempt to pay into a funding intent that the backend opened, or found open. */
const FundingAttempt = v.looseObject({ attemptId: FilledText });

export const RampWidgetSessionSchema = plainObject({
  provider: maybe(Provider),
  /** The provider's page; of a Coinbase order, its payment link. */
  widgetUrl: FilledText,
  redirectUrl: MaybeText,
  /** "coinbase_headless" for a payment inside the app. */
  checkoutKind: MaybeText,
  paymentMethod: MaybeText,
  orderId: MaybeText,
  partnerOrderId: MaybeText,
  fundingAttempt: maybe(FundingAttempt),
  /** True when the backend answered a repeated request with what it had already made. */
  idempotentReplay: MaybeFlag,
});

export const RampOrderSchema = plainObject({
  id: MaybeText,
  partnerOrderId: MaybeText,
  provider: maybe(Provider),
  /** The provider's own word; some have numbers. */
  status: maybe(IdText),
  failureReason: MaybeText,
  txHash: MaybeText,
});

export const MoonPaySessionSchema = v.object({
  sessionToken: FilledText,
  apiBaseUrl: FilledText,
  frameBaseUrl: FilledText,
  partnerOrderId: MaybeText,
  fundingAttempt: maybe(FundingAttempt),
});

export const MoonPayGuestEligibilitySchema = v.pipe(
  v.object({
    enabled: v.boolean(),
    emailVerified: v.fallback(v.boolean(), false),
    phoneVerified: v.fallback(v.boolean(), false),
    termsText: v.fallback(v.string(), ''),
    termsUrl: v.fallback(v.string(), ''),
    privacyUrl: v.fallback(v.string(), ''),
    termsVersion: v.fallback(v.string(), ''),
  }),
  // Nobody accepts terms that they cannot read.
  v.check(
    ({ enabled, termsText, termsUrl, termsVersion }) =>
      !enabled || (termsText !== '' && termsUrl !== '' && termsVersion !== ''),
  ),
);

export const CoinbaseEligibilitySchema = plainObject({
  /** "phone_verification" and "adjust_amount" are known. */
  requiredSteps: v.fallback(validItems(v.string()), []),
  /** A limit that is absent, or null, does not exist. Only a least amount of null is one of 0. */
  amountLimits: maybe(
    plainObject({
      currency: MaybeText,
      min: maybe(
        v.union([
          v.pipe(
            v.null(),
            v.transform(() => 0),
          ),
          AmountNumber,
        ]),
      ),
      max: maybe(AmountNumber),
      userRemaining: maybe(AmountNumber),
    }),
  ),
  limits: v.fallback(
    validItems(
      plainObject({ remaining: maybe(AmountNumber), limit: maybe(AmountNumber), currency: MaybeText }),
    ),
    [],
  ),
});

export const CoinbaseHeadlessQuoteSchema = plainObject({
  paymentCurrency: MaybeText,
  purchaseCurrency: MaybeText,
  paymentTotal: AmountText,
  paymentSubtotal: AmountText,
  purchaseAmount: AmountText,
  fees: v.fallback(validItems(plainObject({ type: MaybeText, amount: AmountText, currency: MaybeText })), []),
  exchangeRate: AmountText,
  paymentMethod: MaybeText,
  raw: v.optional(v.unknown()),
});

export type RampConfig = v.InferOutput<typeof RampConfigSchema>;
export type RampProviderConfig = NonNullable<RampConfig['providers']>[number];
export type RampRegion = v.InferOutput<typeof RampRegionSchema>;
export type RampFiatCurrency = v.InferOutput<typeof RampFiatCurrencySchema>;
export type RampCryptoCurrency = v.InferOutput<typeof RampCryptoCurrencySchema>;
export type RampPaymentMethod = v.InferOutput<typeof RampPaymentMethodSchema>;
export type RampQuote = v.InferOutput<typeof RampQuoteSchema>;
export type RampQuoteBreakdown = v.InferOutput<typeof Breakdown>;
export type RampMoney = v.InferOutput<typeof Money>;
export type RampQuoteFee = v.InferOutput<typeof Fee>;
export type RampWidgetSession = v.InferOutput<typeof RampWidgetSessionSchema>;
export type RampOrder = v.InferOutput<typeof RampOrderSchema>;
export type MoonPaySession = v.InferOutput<typeof MoonPaySessionSchema>;
export type MoonPayGuestEligibility = v.InferOutput<typeof MoonPayGuestEligibilitySchema>;
export type CoinbaseEligibility = v.InferOutput<typeof CoinbaseEligibilitySchema>;
export type CoinbaseHeadlessQuote = v.InferOutput<typeof CoinbaseHeadlessQuoteSchema>;
