import { type ChainKey, LISTED_TOKENS, type ListedToken } from '../tokens/catalogue.ts';

/** What the providers of purchases with ordinary money offer, each in words of its own. */

export const PROVIDERS = ['moonpay', 'coinbase', 'transak', 'mercuryo', 'onramp'] as const;
export type RampProvider = (typeof PROVIDERS)[number];

export const isRampProvider = (name: unknown): name is RampProvider =>
  PROVIDERS.some((provider) => provider === name);

export const COUNTRIES = [
  { code: 'US', name: 'United States', currency: 'USD', states: ['CA', 'FL', 'NY', 'TX', 'WA'] },
  { code: 'GB', name: 'United Kingdom', currency: 'GBP', states: [] },
  { code: 'DE', name: 'Germany', currency: 'EUR', states: [] },
  { code: 'AT', name: 'Austria', currency: 'EUR', states: [] },
];

/** Dollars for one unit of each currency. */
export const FIAT_RATES: Record<string, number> = { USD: 1, EUR: 1.17, GBP: 1.35 };

/** The networks on which each provider sells, as it calls them. */
const NETWORKS: Record<RampProvider, Partial<Record<ChainKey, string>>> = {
  moonpay: { solana: 'solana', base: 'base', bsc: 'bnb_chain', polygon: 'polygon' },
  coinbase: { solana: 'solana', base: 'base', polygon: 'polygon' },
  transak: { solana: 'solana', base: 'base', bsc: 'bsc', polygon: 'polygon' },
  mercuryo: { solana: 'SOLANA', bsc: 'BINANCESMARTCHAIN' },
  onramp: { solana: 'sol', base: 'base', polygon: 'matic20' },
};

export const chainsOf = (provider: RampProvider): string[] => Object.keys(NETWORKS[provider]);

const isOffered = (token: ListedToken) =>
  token.symbol !== 'pUSD' && (token.is_native || token.categories.includes('stablecoin'));

export interface RampCurrency {
  provider: RampProvider;
  token: ListedToken;
  network: string;
  /** What the provider calls it. It quotes and sells nothing under another name. */
  code: string;
}

/** MoonPay tells the networks apart in its codes. The others ask for the network beside the symbol. */
const codeOf = (provider: RampProvider, { symbol, chainID }: ListedToken) =>
  provider === 'moonpay' ? `${symbol}_${chainID === 'solana' ? 'sol' : chainID}`.toLowerCase() : symbol;

export const currenciesOf = (provider: RampProvider): RampCurrency[] =>
  LISTED_TOKENS.flatMap((token) => {
    const network = NETWORKS[provider][token.chainID];
    return network && isOffered(token) ? [{ provider, token, network, code: codeOf(provider, token) }] : [];
  });

/** The currency that a request names: by the provider's own code, on the provider's network or the app's chain. */
export const findCurrency = (
  provider: RampProvider,
  code: unknown,
  network: unknown,
): RampCurrency | undefined =>
  currenciesOf(provider).find(
    (currency) =>
      currency.code.toLowerCase() === String(code).toLowerCase() &&
      [currency.network, currency.token.chainID].includes(String(network)),
  );

export interface RampMethod {
  id: string;
  name: string;
  kind: 'apple_pay' | 'google_pay' | 'card' | 'bank_transfer' | 'instant_bank_transfer';
  /** It can be paid inside the app. */
  isHeadless?: boolean;
  /** The fee as a part of the payment. */
  fee: number;
  /** The only currencies that it takes. */
  currencies?: readonly string[];
}

const APPLE_PAY = { name: 'Apple Pay', kind: 'apple_pay' } as const;
const GOOGLE_PAY = { name: 'Google Pay', kind: 'google_pay' } as const;
const CARD = { name: 'Card', kind: 'card' } as const;

const METHODS: Record<RampProvider, readonly RampMethod[]> = {
  moonpay: [
    { id: 'apple_pay', ...APPLE_PAY, isHeadless: true, fee: 0.039 },
    { id: 'google_pay', ...GOOGLE_PAY, isHeadless: true, fee: 0.039 },
    { id: 'credit_debit_card', ...CARD, isHeadless: true, fee: 0.045 },
    { id: 'sepa_bank_transfer', name: 'SEPA', kind: 'bank_transfer', fee: 0.01, currencies: ['EUR'] },
  ],
  coinbase: [
    { id: 'guest_checkout_apple_pay', ...APPLE_PAY, isHeadless: true, fee: 0.025 },
    { id: 'guest_checkout_google_pay', ...GOOGLE_PAY, isHeadless: true, fee: 0.025 },
    { id: 'apple_pay', ...APPLE_PAY, fee: 0.025 },
    { id: 'card', ...CARD, fee: 0.029 },
  ],
  transak: [{ id: 'credit_debit_card', ...CARD, fee: 0.042 }],
  mercuryo: [{ id: 'card', ...CARD, fee: 0.0395 }],
  onramp: [
    { id: 'instant_bank_transfer', name: 'instant_bank_transfer', kind: 'instant_bank_transfer', fee: 0.012 },
  ],
};

export const LIMITS = { min: 10, max: 5000, daily: 10_000 };

/** Coinbase's guests live in the United States; nobody sells in a country that is not on the list. */
const sellsIn = (provider: RampProvider, country: string): boolean =>
  COUNTRIES.some(({ code }) => code === country) && (provider !== 'coinbase' || country === 'US');

export const methodsOf = (provider: RampProvider, country: string): readonly RampMethod[] =>
  sellsIn(provider, country) ? METHODS[provider] : [];

/** By its id, or by its kind, which is all that MoonPay's checkout inside the app says. */
export function findMethod(provider: RampProvider, country: string, name: unknown): RampMethod | undefined {
  const asked = String(name).toLowerCase();
  const methods = methodsOf(provider, country);
  return methods.find(({ id }) => id === asked) ?? methods.find(({ kind }) => kind === asked);
}

export const takes = ({ currencies }: RampMethod, fiatCurrency: string): boolean =>
  !currencies || currencies.includes(fiatCurrency);
