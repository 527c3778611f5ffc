/*
 * Builds the request for a quote and judges the quote that comes back. No run is passed in:
 * requestQuote sends the request, and hands a fault's message and fallback reason to failCheckout.
 * Faults are looked for in a fixed order, first the total, then the rules shared by all providers,
 * then the disclosures, and the first one found is returned. Whether a quote has expired is a
 * separate question, answered against the server's clock.
 */
import Big from 'big.js';
import { reportMessage } from '@/core/analytics/errors/crashReporter';
import { serverNow } from '@/core/serverClock';
import { t } from '@/ui/language';
import { assessRampQuoteSafety } from '../../quotes/quoteChecks';
import type { RampQuoteFee } from '../../quotes/rampQuote';
import { disclosureKey, resolveMoonPayPaymentDisclosures } from '../disclosures/paymentDisclosures';
import {
  getQuoteFeeAmounts,
  getTotalQuoteFees,
  type MoonPayQuote,
  type MoonPayQuoteRequest,
} from '../kit/kitRecords';
import type { MoonPayHeadlessBuyPayload } from '../moonPayBuyPayload';
import { formatFiatAmount } from '../moonPayTexts';
import type { MoonPayPaymentKind } from '../paymentKind';

/**
 * The amount gets the same formatting that findQuoteFault compares the answer with. If only one of
 * the two changed, an honest quote could look like a changed total. A missing card id leaves the
 * `id` field out altogether.
 */
export function buildQuoteRequest(
  { fiatCurrency, fiatAmount, cryptoCurrency, walletAddress }: MoonPayHeadlessBuyPayload,
  { type }: MoonPayPaymentKind,
  cardId?: string,
): MoonPayQuoteRequest {
  return {
    source: { asset: { code: fiatCurrency.toUpperCase() }, amount: formatFiatAmount(fiatAmount) },
    destination: { asset: { code: cryptoCurrency.toUpperCase() } },
    wallet: { address: walletAddress },
    paymentMethod: { type, ...(cardId && { id: cardId }) },
  };
}

/** An expiry that can't be read counts as past. */
export const isQuoteLive = ({ expiresAt }: MoonPayQuote, now = serverNow()): boolean =>
  Date.parse(expiresAt) > now;

interface QuoteFault {
  message: string;
  /** Set when the provider's hosted page can still take the purchase. */
  fallbackReason?: string;
}

/** Why an executable quote must not be paid here, or undefined. */
export function findQuoteFault(
  quote: MoonPayQuote,
  { fiatCurrency, fiatAmount }: MoonPayHeadlessBuyPayload,
): QuoteFault | undefined {
  // Amounts are compared as decimals and currency codes without regard to case: "50" and "50.00"
  // are the same total, "50.01" is not.
  const { asset, amount } = quote.source;
  const isSameTotal =
    asset.code.toUpperCase() === fiatCurrency.toUpperCase() &&
    new Big(amount).eq(formatFiatAmount(fiatAmount));
  if (!isSameTotal) {
    // There is no fallback reason here, so the hosted page doesn't take over a purchase whose
    // total has changed.
    return {
      message: t(
        'ramp.moonpay.totalChanged',
        'MoonPay changed the payment total. Start again to review a new offer.',
      ),
    };
  }
  const issue = assessSafety(quote);
  if (issue) return { message: issue.message };

  // This comes last, so that only a quote with the right total and no safety issue can lead to the
  // hosted page. A single unsupported notice is enough to refuse the quote.
  const { unsupported } = resolveMoonPayPaymentDisclosures(quote.paymentDisclosures);
  if (unsupported.length === 0) return undefined;
  reportMessage('Unsupported MoonPay payment disclosure', {
    level: 'warning',
    tags: { provider: 'moonpay', checkoutKind: 'headless' },
    extra: { unsupportedDisclosures: unsupported.map(disclosureKey) },
  });
  return {
    message: t(
      'ramp.moonpay.disclosureChanged',
      'MoonPay updated a required payment disclosure. Opening secure checkout instead',
    ),
    fallbackReason: 'payment_disclosure_unsupported',
  };
}

/** The rules that hold for every provider's quote. */
function assessSafety(quote: MoonPayQuote) {
  // Fees are stated in the currency that is paid with, like the total, and the signature stands in
  // as the quote's id.
  const { source, destination, signature, expiresAt } = quote;
  const currency = source.asset.code;
  return assessRampQuoteSafety({
    provider: 'moonpay',
    quoteId: signature,
    fiatCurrency: currency,
    fiatAmount: source.amount,
    cryptoCurrency: destination.asset.code,
    cryptoAmount: undefined,
    network: undefined,
    paymentMethod: undefined,
    raw: undefined,
    breakdown: {
      pay: { amount: source.amount, currency },
      receive: { amount: destination.amount, currency: destination.asset.code },
      rate: undefined,
      fees: getQuoteFeeAmounts(quote).map(
        (amount): RampQuoteFee => ({
          type: 'other',
          label: t('withdraw.fee', 'Fee'),
          amount: { amount, currency },
        }),
      ),
      totalFees: { amount: getTotalQuoteFees(quote), currency },
      estimated: false,
      feeDisclosure: 'complete',
      expiresAt,
    },
  });
}
