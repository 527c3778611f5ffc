/*
 * Holds the fixed tables of what each provider sells, on which chains and for what fee, with small
 * functions that read them. The list of provider names also makes the Provider type, and the
 * tables keyed by that type must have an entry for each name, so a new provider does not compile
 * until its chains and payment methods are filled in. Nothing here changes while the sandbox runs.
 */
import { type ChainKey, LISTED_TOKENS, type ListedToken } from '../../world/tokens/catalogue.ts';

/** What the providers of purchases with ordinary money offer. */

export const PROVIDERS = ['moonpay', 'coinbase', 'transak', 'mercuryo', 'onramp'] as const;
export type Provider = (typeof PROVIDERS)[number];

/**
 * Narrows a value from a request. It compares one by one because includes on this typed list would
 * not accept an unknown value.
 */
export const isProvider = (name: unknown): name is Provider =>
  PROVIDERS.some((provider) => provider === name);

export const COUNTRIES = [
  { code: 'US', name: 'United States', currency: 'USD', states: ['CA', 'FL', 'NY', 'TX', 'WA'] },
  { code: 'GB', name: 'United Kingdom', currency: 'GBP', states: [] },
  { code: 'DE', name: 'Germany', currency: 'EUR', states: [] },
  { code: 'AT', name: 'Austria', currency: 'EUR', states: [] },
];

/** Dollars for one unit of each currency. */
export const FIAT_RATES: Record<string, number> = { USD: 1, EUR: 1.17, GBP: 1.35 };

const BUYABLE: Record<Provider, readonly ChainKey[]> = {
  moonpay: ['solana', 'base', 'bsc', 'polygon'],
  coinbase: ['solana', 'base', 'polygon'],
  transak: ['solana', 'base', 'bsc', 'polygon'],
  mercuryo: ['solana', 'bsc'],
  onramp: ['solana', 'base', 'polygon'],
};

export const chainsOf = (provider: Provider): readonly ChainKey[] => BUYABLE[provider];

/**
 * The symbol pUSD is barred by name, so being a stablecoin does not let it in. The filter hands
 * out the catalogue's own objects, not copies, and openOrder compares tokens by identity.
 */
export const buyable = (provider: Provider): ListedToken[] =>
  LISTED_TOKENS.filter(
    (token) =>
      BUYABLE[provider].includes(token.chainID) &&
      token.symbol !== 'pUSD' &&
      (token.is_native || token.categories.includes('stablecoin')),
  );

/**
 * The provider code joins symbol and chain, so USDC on base becomes usdc_base. A native token goes
 * out with an empty address.
 */
export const currencyOf = (provider: Provider, token: ListedToken) => ({
  provider,
  symbol: token.symbol,
  name: token.name,
  network: token.chainID,
  address: token.is_native ? '' : token.address,
  decimals: token.decimals,
  iconUrl: token.logoURI,
  providerCode: `${token.symbol.toLowerCase()}_${token.chainID}`,
});

interface Method {
  id: string;
  name: string;
  isHeadless: boolean;
  /**
   * A fraction, not a percentage: 0.039 takes 3.90 from a payment of 100.
   */
  fee: number;
}

/**
 * Order matters: feeRate falls back on the first entry of a provider, so moving entries changes
 * the default fee.
 */
const METHODS: Record<Provider, Method[]> = {
  moonpay: [
    { id: 'google_pay', name: 'Google Pay', isHeadless: true, fee: 0.039 },
    { id: 'credit_debit_card', name: 'Card', isHeadless: true, fee: 0.045 },
    { id: 'sepa_bank_transfer', name: 'SEPA', isHeadless: false, fee: 0.01 },
  ],
  coinbase: [
    { id: 'guest_checkout_google_pay', name: 'Google Pay', isHeadless: true, fee: 0.025 },
    { id: 'card', name: 'Card', isHeadless: false, fee: 0.029 },
  ],
  transak: [{ id: 'credit_debit_card', name: 'Card', isHeadless: false, fee: 0.042 }],
  mercuryo: [{ id: 'card', name: 'Card', isHeadless: false, fee: 0.0395 }],
  onramp: [{ id: 'instant_bank_transfer', name: 'Instant bank transfer', isHeadless: false, fee: 0.012 }],
};

export const LIMITS = { min: 10, max: 5000, daily: 10_000 };

/** The fee as a part of the payment; the first method's when none is named. */
export const feeRate = (provider: Provider, method: unknown): number =>
  (METHODS[provider].find(({ id }) => id === method) ?? METHODS[provider][0])?.fee ?? 0.04;

/**
 * The ending google_pay is tested first, then card anywhere in the id, and the rest count as bank
 * transfers: guest_checkout_google_pay gives google_pay, and sepa_bank_transfer gives
 * bank_transfer. All the widget and headless fields come from the one flag, so they cannot
 * contradict each other.
 */
export const methodsOf = (provider: Provider) =>
  METHODS[provider].map(({ id, name, isHeadless }) => ({
    id,
    provider,
    type: id,
    name,
    iconUrl: null,
    presentationKind: id.endsWith('google_pay')
      ? 'google_pay'
      : id.includes('card')
        ? 'card'
        : 'bank_transfer',
    recommendedCheckoutKind: isHeadless ? 'headless' : 'widget',
    requiresWidget: !isHeadless,
    supportsHeadless: isHeadless,
    limits: LIMITS,
    raw: { id, capabilities: { requiresWidget: !isHeadless } },
  }));
