/*
 * Answers the GET routes that tell a client what can be bought or sold, where, by which method and
 * at what price. Handlers read the query, ask the catalogue, purchase or sale functions, and
 * reshape the result with the record helpers below. With direction=sell, the currency, method and
 * quote routes switch from purchases to sales. Currency, method and purchase quote records go
 * through withGaps, so a client has to cope with some fields being absent. Quotes need a signed-in
 * caller; the other routes also answer without one.
 */
import type { Context, Hono } from 'hono';
import { Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import { callerOf, requireCaller } from '../../world/people/people.ts';
import {
  COUNTRIES,
  chainsOf,
  currenciesOf,
  FIAT_RATES,
  isRampProvider,
  LIMITS,
  methodsOf,
  PROVIDERS,
  type RampCurrency,
  type RampMethod,
  type RampProvider,
  takes,
} from '../../world/ramp/rampCatalogue.ts';
import { quoteRampPurchase, type RampQuote, totalOf } from '../../world/ramp/rampQuotes.ts';
import {
  amountOf,
  quoteRampSale,
  type SaleQuote,
  saleLimitsOf,
  saleMethodsOf,
  soldCurrencies,
} from '../../world/ramp/rampSales.ts';
import { rampSteering } from '../../world/ramp/rampSteering.ts';

/** What can be bought where, how it is paid, and for how much. */
export function catalogueRoutes(sandbox: Sandbox, routes: Hono): void {
  const data = (c: Context, value: unknown) => c.json({ success: true, data: value });
  // A country in the query wins and is put in capitals, so "de" becomes DE. Without one, the
  // steering decides, and it is asked with an undefined id when nobody is signed in.
  const countryOf = (c: Context) =>
    c.req.query('countryCode')?.toUpperCase() ?? rampSteering(sandbox, callerOf(sandbox, c)?.id).country;

  routes.get('/ramp/config', (c) =>
    data(c, {
      provider: 'moonpay',
      providers: PROVIDERS.map((provider) => ({
        provider,
        enabled: true,
        supportedChains: chainsOf(provider),
        branding: { logoUrl: null, version: 1 },
      })),
    }),
  );
  routes.get('/ramp/countries', (c) => data(c, { countries: COUNTRIES }));
  routes.get('/ramp/fiat-currencies', (c) =>
    data(c, {
      currencies: Object.keys(FIAT_RATES).map((symbol) => ({
        symbol,
        supportedCountries: COUNTRIES.filter(({ currency }) => currency === symbol).map(({ code }) => code),
      })),
    }),
  );
  routes.get('/ramp/region', (c) => {
    const countryCode = countryOf(c);
    const stateCode = c.req.query('stateCode') ?? null;
    const source = c.req.query('countryCode') ? 'query' : 'ip';
    // A state is required for the US alone: US without stateCode gives true, while US with one, or
    // DE without, gives false.
    return data(c, { countryCode, stateCode, source, requiresState: countryCode === 'US' && !stateCode });
  });
  routes.get('/ramp/crypto-currencies', (c) => {
    const chains = c.req.query('chains')?.split(',');
    // A sale ignores the provider parameter. For a purchase the lists of the providers are joined
    // without removing duplicates, so a token that two providers sell appears twice, under
    // different provider names.
    const currencies = isSale(c) ? soldCurrencies() : providersAsked(c).flatMap(currenciesOf);
    return data(c, {
      currencies: currencies
        .filter(({ token }) => chains?.includes(token.chainID) ?? true)
        .map(currencyRecord),
    });
  });
  routes.get('/ramp/payment-methods', (c) => {
    const fiatCurrency = c.req.query('fiatCurrency')?.toUpperCase() ?? 'USD';
    if (isSale(c)) {
      // Sales have limits of their own for a method; the purchase branch leaves that argument out
      // and so gets LIMITS.
      const methods = saleMethodsOf(countryOf(c));
      return data(c, {
        paymentMethods: methods.map((method) =>
          methodRecord('moonpay', method, fiatCurrency, saleLimitsOf(sandbox, method)),
        ),
      });
    }
    // A country without methods gives an empty list, not an error.
    return data(c, {
      paymentMethods: providersAsked(c).flatMap((provider) =>
        methodsOf(provider, countryOf(c)).map((method) => methodRecord(provider, method, fiatCurrency)),
      ),
    });
  });
  routes.get('/ramp/quote', (c) => {
    // The caller's id goes into the quote. Query values arrive as text, so an amount of 50 reaches
    // the quote functions as "50".
    const { id } = requireCaller(sandbox, c);
    return isSale(c)
      ? data(c, saleQuoteRecord(quoteRampSale(sandbox, id, c.req.query())))
      : data(c, quoteRecord(quoteRampPurchase(sandbox, id, c.req.query())));
  });
}

/**
 * A missing direction, or another word than "sell", means a purchase.
 */
const isSale = (c: Context): boolean => c.req.query('direction') === 'sell';

/**
 * No provider in the query means the whole list, a known one gives a list of one, and an unknown
 * one is refused instead of looking like a provider with nothing to offer.
 */
function providersAsked(c: Context): RampProvider[] {
  const provider = c.req.query('provider');
  if (provider && !isRampProvider(provider)) {
    throw new Refusal(400, 'UNKNOWN_PROVIDER', 'This provider is not known.');
  }
  return PROVIDERS.filter((one) => !provider || one === provider);
}

/**
 * A native token has no address field. providerCode appears where the provider's code differs from
 * the symbol, as USDC_BASE does from USDC.
 */
const currencyRecord = ({ provider, token, network, code }: RampCurrency) =>
  withGaps(
    {
      provider,
      symbol: token.symbol,
      name: token.name,
      network,
      ...(!token.is_native && { address: token.address }),
      decimals: token.decimals,
      iconUrl: token.logoURI,
      // Where it is the symbol, some say so and some don't.
      ...(code !== token.symbol && { providerCode: code }),
    },
    `${provider}/${token.chainID}/${token.symbol}`,
    { name: undefined, decimals: undefined, iconUrl: undefined },
  );

const methodRecord = (
  provider: RampProvider,
  method: RampMethod,
  fiatCurrency: string,
  ownLimits = LIMITS,
) => {
  // This one flag, false when the catalogue leaves it out, decides the recommended kind,
  // requiresWidget and supportsHeadless, so these cannot contradict each other.
  const { id, name, kind, isHeadless = false } = method;
  // A method that does not take the currency stays in the list with enabled set to false.
  const record = {
    id,
    provider,
    type: id,
    name,
    iconUrl: null,
    presentationKind: kind,
    recommendedCheckoutKind: isHeadless ? 'headless' : 'widget',
    requiresWidget: !isHeadless,
    supportsHeadless: isHeadless,
    enabled: takes(method, fiatCurrency),
    // Every provider has a least amount, but not every one a largest.
    limits: withGaps(ownLimits, `${provider}/${id}`, { max: undefined, daily: undefined }),
    raw: { id, capabilities: { requiresWidget: !isHeadless } },
  };
  // type has the same value as id, so a client that misses it can still go by id.
  return withGaps(record, `${provider}/${id}`, { type: undefined });
};

const FEE_LABELS = { provider: 'Processing fee', network: 'Network fee', partner: 'Partner fee' } as const;

function quoteRecord(quote: RampQuote) {
  const { id, provider, currency, method, fiatAmount, fiatCurrency, cryptoAmount, fees } = quote;
  // The amounts here are text, and cryptoAmount keeps its digits, whereas the record below carries
  // it as a number. Taking type out of a listed fee leaves the rest to be nested under amount.
  // Without a fee total, totalFees is that empty value and not an object.
  const breakdown = {
    pay: { amount: totalOf(quote).toFixed(2), currency: fiatCurrency },
    receive: { amount: cryptoAmount, currency: currency.token.symbol },
    fees: fees.listed.map(({ type, ...amount }) => ({ type, label: FEE_LABELS[type], amount })),
    totalFees: fees.total && { amount: fees.total, currency: fiatCurrency },
    estimated: false,
    feeDisclosure: fees.isComplete ? 'complete' : 'partial',
    expiresAt: new Date(quote.expiresAt).toISOString(),
  };
  const record = {
    provider,
    quoteId: id,
    fiatCurrency,
    fiatAmount,
    cryptoCurrency: currency.token.symbol,
    cryptoAmount: Number(cryptoAmount),
    network: currency.network,
    paymentMethod: method.id,
    breakdown: withGaps(breakdown, id, { totalFees: undefined }),
    raw: { id },
  };
  // If cryptoAmount is blanked here, the amount can still be read from breakdown.receive.
  return withGaps(record, id, { fiatAmount: undefined, cryptoAmount: undefined });
}

/**
 * The sides are the reverse of a purchase: crypto is paid and fiat is received. The single fee is
 * both the listed one and the total, and no field passes through withGaps.
 */
function saleQuoteRecord(quote: SaleQuote) {
  const { id, currency, method, payout, fee, fiatCurrency, expiresAt } = quote;
  const { symbol } = currency.token;
  // Rounds to two decimals as text: 12.5 becomes "12.50".
  const inFiat = (amount: number) => ({ amount: amount.toFixed(2), currency: fiatCurrency });
  return {
    provider: 'moonpay',
    quoteId: id,
    fiatCurrency,
    fiatAmount: payout,
    cryptoCurrency: symbol,
    cryptoAmount: Number(amountOf(quote)),
    network: currency.network,
    paymentMethod: method.id,
    breakdown: {
      pay: { amount: amountOf(quote), currency: symbol },
      receive: inFiat(payout),
      fees: [{ type: 'provider', label: 'Processing fee', amount: inFiat(fee) }],
      totalFees: inFiat(fee),
      estimated: false,
      feeDisclosure: 'complete',
      expiresAt: new Date(expiresAt).toISOString(),
    },
    raw: { id },
  };
}
