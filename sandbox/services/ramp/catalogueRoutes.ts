import type { Context, Hono } from 'hono';
import { Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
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
import { quoteRampPurchase, type RampQuote } from '../../world/ramp/rampQuotes.ts';
import { rampSteering } from '../../world/ramp/rampSteering.ts';

/** What can be bought where, how it is paid, and for how much. */
export function catalogueRoutes(sandbox: Sandbox, routes: Hono): void {
  const data = (c: Context, value: unknown) => c.json({ success: true, data: value });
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
    return data(c, { countryCode, stateCode, source, requiresState: countryCode === 'US' && !stateCode });
  });
  routes.get('/ramp/crypto-currencies', (c) => {
    const chains = c.req.query('chains')?.split(',');
    const currencies = providersAsked(c).flatMap(currenciesOf);
    return data(c, {
      currencies: currencies
        .filter(({ token }) => chains?.includes(token.chainID) ?? true)
        .map(currencyRecord),
    });
  });
  routes.get('/ramp/payment-methods', (c) => {
    const fiatCurrency = c.req.query('fiatCurrency')?.toUpperCase() ?? 'USD';
    return data(c, {
      paymentMethods: providersAsked(c).flatMap((provider) =>
        methodsOf(provider, countryOf(c)).map((method) => methodRecord(provider, method, fiatCurrency)),
      ),
    });
  });
  routes.get('/ramp/quote', (c) =>
    data(c, quoteRecord(quoteRampPurchase(sandbox, requireCaller(sandbox, c).id, c.req.query()))),
  );
}

function providersAsked(c: Context): RampProvider[] {
  const provider = c.req.query('provider');
  if (provider && !isRampProvider(provider)) {
    throw new Refusal(400, 'UNKNOWN_PROVIDER', 'This provider is not known.');
  }
  return PROVIDERS.filter((one) => !provider || one === provider);
}

const currencyRecord = ({ provider, token, network, code }: RampCurrency) => ({
  provider,
  symbol: token.symbol,
  name: token.name,
  network,
  address: token.is_native ? '' : token.address,
  decimals: token.decimals,
  iconUrl: token.logoURI,
  providerCode: code,
});

const methodRecord = (provider: RampProvider, method: RampMethod, fiatCurrency: string) => {
  const { id, name, kind, isHeadless = false } = method;
  return {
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
    limits: LIMITS,
    raw: { id, capabilities: { requiresWidget: !isHeadless } },
  };
};

function quoteRecord(quote: RampQuote) {
  const { id, provider, currency, method, fiatAmount, fiatCurrency, cryptoAmount } = quote;
  const fee = { amount: quote.fee.toFixed(2), currency: fiatCurrency };
  return {
    provider,
    quoteId: id,
    fiatCurrency,
    fiatAmount,
    cryptoCurrency: currency.token.symbol,
    cryptoAmount: Number(cryptoAmount),
    network: currency.network,
    paymentMethod: method.id,
    breakdown: {
      pay: { amount: fiatAmount.toFixed(2), currency: fiatCurrency },
      receive: { amount: cryptoAmount, currency: currency.token.symbol },
      fees: [{ type: 'provider', label: 'Processing fee', amount: fee }],
      totalFees: fee,
      estimated: false,
      feeDisclosure: 'complete',
      expiresAt: new Date(quote.expiresAt).toISOString(),
    },
    raw: { id },
  };
}
