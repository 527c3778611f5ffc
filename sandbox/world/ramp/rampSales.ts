import { formatUnits, parseUnits } from 'viem';
import { digest, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { balanceOf } from '../chains/ledger.ts';
import { hasHabit } from '../money/habits.ts';
import { assetNameOf } from '../money/holdings.ts';
import { tokenPrice } from '../tokens/catalogue.ts';
import {
  COUNTRIES,
  currenciesOf,
  FIAT_RATES,
  findCurrency,
  LIMITS,
  type RampCurrency,
  type RampMethod,
  takes,
} from './rampCatalogue.ts';
import type { RampTerms } from './rampQuotes.ts';
import { rampSteering } from './rampSteering.ts';

/** Crypto for ordinary money, the other way round: MoonPay takes USDC and pays it out to a bank. */

export interface SaleQuote {
  id: string;
  ownerId: string;
  currency: RampCurrency;
  method: RampMethod;
  /** In base units. */
  units: bigint;
  /** What reaches the bank. */
  payout: number;
  fee: number;
  fiatCurrency: string;
  expiresAt: number;
}

export interface RampSale {
  id: string;
  /** The order id that the app made. */
  partnerOrderId: string;
  ownerId: string;
  quote: SaleQuote;
  /** Where the page leads back to. */
  returnUrl: string;
  /** Where the crypto is to go. Until the person has chosen their bank there is a page, but no order. */
  depositAddress?: string;
}

interface SaleTerms extends RampTerms {
  cryptoAmount?: unknown;
}

type SaleMethod = RampMethod & { countries?: readonly string[] };

const METHODS: readonly SaleMethod[] = [
  { id: 'credit_debit_card', name: 'Card', kind: 'card', fee: 0.03 },
  {
    id: 'ach_bank_transfer',
    name: 'ACH',
    kind: 'bank_transfer',
    fee: 0.01,
    currencies: ['USD'],
    countries: ['US'],
  },
  {
    id: 'sepa_bank_transfer',
    name: 'SEPA',
    kind: 'bank_transfer',
    fee: 0.01,
    currencies: ['EUR'],
    countries: ['DE', 'AT'],
  },
  {
    id: 'gbp_bank_transfer',
    name: 'Faster Payments',
    kind: 'instant_bank_transfer',
    fee: 0.01,
    currencies: ['GBP'],
    countries: ['GB'],
  },
];

const LIFETIME = 90_000;

const sales = defineState(() => ({
  quotes: new Map<string, SaleQuote>(),
  byId: new Map<string, RampSale>(),
}));

export const soldCurrencies = (): RampCurrency[] =>
  currenciesOf('moonpay').filter(({ token }) => token.symbol === 'USDC');

export const saleMethodsOf = (country: string): readonly RampMethod[] =>
  COUNTRIES.some(({ code }) => code === country)
    ? METHODS.filter(({ countries }) => countries?.includes(country) ?? true)
    : [];

/** In the currency of the payout. */
export const saleLimitsOf = (sandbox: Sandbox, { id }: RampMethod): typeof LIMITS =>
  hasHabit(sandbox, 'pays-out-from-25', id) ? { ...LIMITS, min: 25 } : LIMITS;

/** What MoonPay pays for this much crypto, or a refusal in its words. */
export function quoteRampSale(sandbox: Sandbox, ownerId: string, terms: SaleTerms): SaleQuote {
  const currency = findCurrency('moonpay', terms.cryptoCurrency, terms.network);
  const fiatCurrency = String(terms.fiatCurrency).toUpperCase();
  const rate = Object.hasOwn(FIAT_RATES, fiatCurrency) ? FIAT_RATES[fiatCurrency] : undefined;
  if (terms.provider !== 'moonpay' || currency?.token.symbol !== 'USDC' || !rate) {
    throw new Refusal(422, 'RAMP_NOT_SUPPORTED', 'This currency cannot be sold here.');
  }
  const { country } = rampSteering(sandbox, ownerId);
  const method = saleMethodsOf(country).find(({ id }) => id === terms.paymentMethod);
  if (!method || !takes(method, fiatCurrency)) {
    throw new Refusal(422, 'PAYMENT_METHOD_NOT_SUPPORTED', 'This payout method is not available here.');
  }
  const asked = String(terms.cryptoAmount);
  if (!/^\d+(\.\d{1,6})?$/.test(asked)) {
    throw new Refusal(400, 'INVALID_REQUEST', 'cryptoAmount must have at most 6 decimals.');
  }
  const isRounded = hasHabit(sandbox, 'payout-in-whole-cents', `${method.id} ${asked}`);
  const amount = isRounded ? Number(asked).toFixed(2) : asked;
  const value = (Number(amount) * tokenPrice(currency.token, sandbox.now())) / rate;
  const { min, max } = saleLimitsOf(sandbox, method);
  if (value < min || value > max) {
    const limits = `${min} to ${max} ${fiatCurrency}`;
    throw new Refusal(422, 'AMOUNT_OUT_OF_RANGE', `Payouts are from ${limits}.`);
  }
  const { quotes } = sales(sandbox);
  const fee = Number((value * method.fee).toFixed(2));
  const quote: SaleQuote = {
    id: stableId('ramp sale quote', ownerId, quotes.size),
    ownerId,
    currency,
    method,
    units: parseUnits(amount, currency.token.decimals),
    payout: Number((value - fee).toFixed(2)),
    fee,
    fiatCurrency,
    expiresAt: sandbox.now() + LIFETIME,
  };
  quotes.set(quote.id, quote);
  return quote;
}

interface SaleRequest {
  quoteId?: unknown;
  partnerOrderId?: unknown;
  cryptoAmount?: unknown;
  redirectURL?: unknown;
}

/** Opens a page for a sale. The same one asked for again is handed out again, for the new quote. */
export function openRampSale(sandbox: Sandbox, ownerId: string, request: SaleRequest): RampSale {
  const { quotes, byId } = sales(sandbox);
  const quote = quotes.get(String(request.quoteId));
  if (quote?.ownerId !== ownerId) throw new Refusal(422, 'QUOTE_NOT_FOUND', 'This offer was not found.');
  if (Number(request.cryptoAmount) !== Number(amountOf(quote))) {
    throw new Refusal(422, 'QUOTE_MISMATCH', 'This offer was made for another amount.');
  }
  const { partnerOrderId, redirectURL: returnUrl } = request;
  if (typeof partnerOrderId !== 'string' || typeof returnUrl !== 'string') {
    throw new Refusal(400, 'INVALID_REQUEST', 'partnerOrderId and redirectURL are required.');
  }
  const before = findRampSale(sandbox, ownerId, partnerOrderId);
  // An order stands: its deposit may be under way.
  if (before?.depositAddress) return before;
  const id = before?.id ?? stableId('ramp sale', ownerId, partnerOrderId);
  const sale: RampSale = { id, partnerOrderId, ownerId, quote, returnUrl };
  byId.set(id, sale);
  return sale;
}

export const rampSaleById = (sandbox: Sandbox, id: string): RampSale | undefined =>
  sales(sandbox).byId.get(id);

export const salesOf = (sandbox: Sandbox, ownerId: string): RampSale[] =>
  [...sales(sandbox).byId.values()].filter((sale) => sale.ownerId === ownerId);

export const findRampSale = (
  sandbox: Sandbox,
  ownerId: string,
  partnerOrderId: string,
): RampSale | undefined => salesOf(sandbox, ownerId).find((sale) => sale.partnerOrderId === partnerOrderId);

/** The person has chosen their bank on MoonPay's page: from now on there is an order, which waits for its crypto. */
export function placeRampSale(sale: RampSale): void {
  sale.depositAddress ??= `0x${digest('ramp sale deposit', sale.id).slice(0, 40)}`;
}

/** Whole tokens. */
export const amountOf = ({ units, currency }: SaleQuote): string =>
  formatUnits(units, currency.token.decimals);

/** What has arrived at the order's address, in base units. */
export function receivedOf(sandbox: Sandbox, { depositAddress, quote }: RampSale): bigint {
  if (!depositAddress) return 0n;
  const { token } = quote.currency;
  return balanceOf(sandbox, token.chainID, depositAddress, assetNameOf(token));
}
