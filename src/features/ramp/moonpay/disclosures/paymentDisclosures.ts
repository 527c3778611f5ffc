import { MOONPAY_DOCS_URL, MOONPAY_WEB_URL } from '@/core/sdk/environment';

/** A notice that the provider wants read before the payment. */
export interface MoonPayPaymentDisclosure {
  id: string;
  version: string;
  title: string;
  emphasis: 'standard' | 'warning';
  /** The copy in order; one with `href` is a link. */
  segments: readonly { text: string; href?: string }[];
}

/** How a quote names a notice. */
export type DisclosureReference = Pick<MoonPayPaymentDisclosure, 'id' | 'version'>;

const terms = { text: 'Terms of Use', href: `${MOONPAY_WEB_URL}/legal/terms` };

/** How both European notices end. */
const europeanLinks = [
  terms,
  { text: ' and ' },
  { text: 'Privacy Policy', href: `${MOONPAY_WEB_URL}/legal/privacy_policy` },
];
const europeanEnd = [
  { text: 'Learn more', href: `${MOONPAY_WEB_URL}/legal` },
  { text: ' and ' },
  { text: 'review the whitepaper', href: `${MOONPAY_DOCS_URL}/docs/list-of-supported-cryptocurrencies` },
  { text: ' (if available).' },
];

const approved: readonly MoonPayPaymentDisclosure[] = [
  {
    id: 'us-transaction-finality',
    version: '1',
    title: 'Transaction finality',
    emphasis: 'standard',
    segments: [
      { text: 'I agree to MoonPay’s ' },
      terms,
      {
        text: ' and understand that, once executed, this transaction cannot be cancelled, recalled, refunded, or otherwise undone. Fraudulent transactions may result in the loss of funds with no recourse.',
      },
    ],
  },
  {
    id: 'eea-crypto-asset-risk',
    version: '1',
    title: 'Crypto-asset risk',
    emphasis: 'standard',
    segments: [
      { text: 'By continuing, you agree to transact with MoonPay Europe, subject to its ' },
      ...europeanLinks,
      {
        text: '. Crypto-assets can be risky and values may decrease quickly. Transfers are irreversible once broadcast to the blockchain. The quoted exchange rate may include a spread. ',
      },
      ...europeanEnd,
    ],
  },
  {
    id: 'eea-unregulated-stablecoin-risk',
    version: '1',
    title: 'Stablecoin risk',
    emphasis: 'warning',
    segments: [
      {
        text: 'Important: You are about to transact in a stablecoin that is not MiCA-compliant, carries fewer safeguards, and may be difficult to sell. By continuing, you agree to transact with MoonPay Europe subject to its ',
      },
      ...europeanLinks,
      {
        text: '. Transfers are irreversible once broadcast to the blockchain. The quoted exchange rate may include a spread. ',
      },
      ...europeanEnd,
    ],
  },
];

/** "us-transaction-finality:1" */
export const disclosureKey = ({ id, version }: DisclosureReference): string => `${id}:${version}`;

/**
 * The notices whose wording is approved, by their key. It holds word for word and is not translated; a new version of
 * one needs a new approval.
 */
export const MOONPAY_PAYMENT_DISCLOSURES: Readonly<Record<string, MoonPayPaymentDisclosure>> =
  Object.fromEntries(approved.map((disclosure) => [disclosureKey(disclosure), disclosure]));

/** Which of a quote's notices the app can show, each once. With one that it can't, the quote must not be paid here. */
export function resolveMoonPayPaymentDisclosures<Reference extends DisclosureReference>(
  disclosures: readonly Reference[],
): { supported: MoonPayPaymentDisclosure[]; unsupported: Reference[] } {
  const supported: MoonPayPaymentDisclosure[] = [];
  const unsupported: Reference[] = [];
  for (const [key, reference] of new Map(disclosures.map((one) => [disclosureKey(one), one]))) {
    const disclosure = MOONPAY_PAYMENT_DISCLOSURES[key];
    if (disclosure) supported.push(disclosure);
    else unsupported.push(reference);
  }
  return { supported, unsupported };
}
