/*
 * Turns the unchecked terms of a purchase into a priced quote and keeps it per sandbox, so that a
 * later checkout can name it by id. Both ways in, asking for a price and opening a checkout, pass
 * the terms through the same reading, which settles provider, currency, payment method and amount
 * or throws a refusal. A checkout that names a quote must belong to the same person and match on
 * those settled terms; one that names none is priced afresh.
 */
import { Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { tokenPrice } from '../tokens/catalogue.ts';
import {
  FIAT_RATES,
  findCurrency,
  findMethod,
  isRampProvider,
  LIMITS,
  type RampCurrency,
  type RampMethod,
  type RampProvider,
  takes,
} from './rampCatalogue.ts';
import { feesOf, type RampFees } from './rampFees.ts';
import { rampSteering } from './rampSteering.ts';

/** What a purchase is about. A request carries these as numbers or texts, and nothing is taken on trust. */
export interface RampTerms {
  provider?: unknown;
  /** The provider's own code. */
  cryptoCurrency?: unknown;
  network?: unknown;
  fiatCurrency?: unknown;
  fiatAmount?: unknown;
  /** The provider's id of the payment method. */
  paymentMethod?: unknown;
}

export interface RampQuote {
  id: string;
  ownerId: string;
  provider: RampProvider;
  currency: RampCurrency;
  method: RampMethod;
  fiatAmount: number;
  fiatCurrency: string;
  /** Whole tokens that arrive. */
  cryptoAmount: string;
  /**
   * The kept part lowers the crypto, the part on top raises the charge: for 100 with 4 kept and 1
   * on top, 96 is converted and 101 is charged.
   */
  fees: RampFees;
  expiresAt: number;
}

const LIFETIME = 90_000;
const SHORT_LIFETIME = 8000;

const quotes = defineState(() => new Map<string, RampQuote>());

/** A price for a purchase, or a refusal in the provider's words. */
export function quoteRampPurchase(sandbox: Sandbox, ownerId: string, terms: RampTerms): RampQuote {
  const read = readTerms(sandbox, ownerId, terms);
  const { currency, fiatAmount, fiatCurrency } = read;
  const { quotes: kind } = rampSteering(sandbox, ownerId);
  const fees = feesOf(sandbox, read, kind === 'costly');
  // Fiat per whole token, since the rate is dollars per unit of fiat: a token at $1 and a rate of
  // 1.25 give 0.8, so 80 after kept fees buys 100 tokens.
  const price = tokenPrice(currency.token, sandbox.now()) / (FIAT_RATES[fiatCurrency] ?? 1);
  const quote: RampQuote = {
    id: stableId('ramp quote', ownerId, quotes(sandbox).size),
    ownerId,
    ...read,
    cryptoAmount: ((fiatAmount - fees.kept) / price).toFixed(Math.min(currency.token.decimals, 8)),
    fees,
    expiresAt: sandbox.now() + (kind === 'short-lived' ? SHORT_LIFETIME : LIFETIME),
  };
  // Entries are never removed: the id is made from the map's size, so a shrinking map could repeat
  // an id and overwrite an older quote.
  quotes(sandbox).set(quote.id, quote);
  return quote;
}

/** The quote that a checkout names, as long as it is for the same purchase; without one, a new quote. */
export function quoteForCheckout(
  sandbox: Sandbox,
  ownerId: string,
  quoteId: unknown,
  terms: RampTerms,
): RampQuote {
  const quote = typeof quoteId === 'string' ? quotes(sandbox).get(quoteId) : undefined;
  // Somebody else's quote and an unknown id get the same answer. An id that is not text is refused
  // too, while an empty one counts as none.
  if (quoteId && quote?.ownerId !== ownerId) {
    throw new Refusal(422, 'QUOTE_NOT_FOUND', 'This offer was not found.');
  }
  if (!quote) return quoteRampPurchase(sandbox, ownerId, terms);
  // The terms are read again under the person's present country, so a method no longer offered
  // there is refused even with a matching quote.
  if (!isSamePurchase(quote, readTerms(sandbox, ownerId, terms))) {
    throw new Refusal(422, 'QUOTE_MISMATCH', 'This offer was made for another purchase.');
  }
  return quote;
}

/** What is charged. */
export const totalOf = ({ fiatAmount, fees }: RampQuote): number => fiatAmount + fees.onTop;

type Purchase = Pick<RampQuote, 'provider' | 'currency' | 'method' | 'fiatAmount' | 'fiatCurrency'>;

/**
 * Tokens are compared as objects, so an equal copy counts as another token; amounts must match
 * exactly.
 */
export const isSamePurchase = (one: Purchase, other: Purchase): boolean =>
  one.provider === other.provider &&
  one.currency.token === other.currency.token &&
  one.method.id === other.method.id &&
  one.fiatAmount === other.fiatAmount &&
  one.fiatCurrency === other.fiatCurrency;

function readTerms(sandbox: Sandbox, ownerId: string, terms: RampTerms): Purchase {
  const { provider } = terms;
  if (!isRampProvider(provider)) {
    throw new Refusal(400, 'UNKNOWN_PROVIDER', 'This provider is not known.');
  }
  const currency = findCurrency(provider, terms.cryptoCurrency, terms.network);
  const fiatCurrency = String(terms.fiatCurrency).toUpperCase();
  if (!currency || !Object.hasOwn(FIAT_RATES, fiatCurrency)) {
    throw new Refusal(422, 'RAMP_NOT_SUPPORTED', 'This currency is not available here.');
  }
  const method = findMethod(provider, rampSteering(sandbox, ownerId).country, terms.paymentMethod);
  if (!method || !takes(method, fiatCurrency)) {
    throw new Refusal(422, 'PAYMENT_METHOD_NOT_SUPPORTED', 'This payment method is not available here.');
  }
  return { provider, currency, method, fiatCurrency, fiatAmount: readAmount(terms.fiatAmount, fiatCurrency) };
}

function readAmount(given: unknown, currency: string): number {
  const amount = Number(given);
  // Written as a negation so that NaN, from text that is no number, is refused here as well.
  if (!(amount > 0)) throw new Refusal(400, 'INVALID_REQUEST', 'fiatAmount must be a positive number.');
  const { min, max } = LIMITS;
  if (amount > max) {
    throw new Refusal(422, 'AMOUNT_TOO_LARGE', `The largest purchase is ${max} ${currency}.`);
  }
  if (amount >= min) return amount;
  const code = 'RAMP_QUOTE_AMOUNT_ADJUSTED';
  // The amount is not raised silently: the details carry the minimum, and the caller has to ask
  // again with it.
  throw new Refusal(422, code, `The smallest purchase is ${min} ${currency}.`, {
    code,
    requestedAmount: amount,
    quotedAmount: min,
    minimumAmount: min,
    currency,
  });
}
