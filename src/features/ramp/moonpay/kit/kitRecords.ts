import Big from 'big.js';
import * as v from 'valibot';
import { FilledText, maybe, plainObject, validItems } from '@/core/schemas';

// What the provider's API and frames say.

const Amount = v.pipe(v.string(), v.regex(/^\d+(\.\d+)?$/));
const Money = v.object({ asset: v.object({ code: FilledText }), amount: Amount });

/** How the person stands with the provider. */
export const ConnectionSchema = v.object({
  /** "active", "connectionRequired", "termsAcceptanceRequired", "pending", "failed" or "unavailable". */
  status: FilledText,
  reason: maybe(FilledText),
  capabilities: maybe(plainObject({ guestCheckout: maybe(v.boolean()) })),
  /** The account belongs to somebody with other contact details. */
  mismatch: maybe(v.boolean()),
});

/** What the provider's API takes from somebody who has connected their account. It stays inside the kit. */
export const CredentialsSchema = v.object({ credentials: v.object({ accessToken: FilledText }) });

const StoredCardSchema = v.object({
  id: FilledText,
  type: v.string(),
  status: v.string(),
  brand: maybe(v.string()),
  last4: maybe(v.string()),
});

export const PaymentMethodsSchema = v.object({
  paymentMethods: v.nullish(validItems(StoredCardSchema), []),
  paymentMethodConfigs: v.nullish(
    validItems(
      v.object({
        type: v.string(),
        availability: maybe(plainObject({ active: maybe(v.boolean()) })),
        capabilities: maybe(plainObject({ requiresWidget: maybe(v.boolean()) })),
      }),
    ),
    [],
  ),
});

export const QuoteSchema = v.object({
  /** What the frames know the quote by. */
  signature: FilledText,
  executable: v.boolean(),
  /** A page on which the person proves who they are before the quote can be paid. */
  challenge: maybe(v.object({ url: FilledText })),
  source: Money,
  destination: Money,
  /** In the source currency. */
  fees: v.array(v.object({ amount: Amount })),
  // A notice that can't be read must not be dropped: the payment depends on it.
  paymentDisclosures: v.nullish(v.array(v.object({ id: FilledText, version: FilledText })), []),
  paymentMethod: maybe(v.object({ type: v.string() })),
  wallet: maybe(v.object({ address: FilledText })),
  /** An ISO time. */
  expiresAt: v.string(),
});

export type MoonPayConnection = v.InferOutput<typeof ConnectionSchema>;
export type MoonPayStoredCard = v.InferOutput<typeof StoredCardSchema>;
export type MoonPayPaymentMethods = v.InferOutput<typeof PaymentMethodsSchema>;
export type MoonPayQuote = v.InferOutput<typeof QuoteSchema>;

export interface MoonPayQuoteRequest {
  source: { asset: { code: string }; amount: string };
  destination: { asset: { code: string } };
  wallet: { address: string };
  paymentMethod: { type: string; id?: string };
}

export const isActiveStoredCard = ({ type, status }: MoonPayStoredCard): boolean =>
  type === 'card' && status === 'active';

export const getQuoteFeeAmounts = ({ fees }: MoonPayQuote): string[] => fees.map(({ amount }) => amount);

export const getTotalQuoteFees = (quote: MoonPayQuote): string =>
  getQuoteFeeAmounts(quote)
    .reduce((total, amount) => total.plus(amount), new Big(0))
    .toFixed();
