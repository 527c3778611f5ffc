import type { RampService } from '@/core/sdk/funding/RampService';
import { t } from '@/ui/language';
import { formatRampPaymentMethodName } from '../catalog/rampMethods';
import { assessRampQuotePaymentConsistency, assessRampQuoteSafety } from '../quotes/quoteChecks';
import { type RampQuote, requestUsableRampBuyReviewQuote } from '../quotes/rampQuote';
import type { BuyFlowReview } from './buyFlowTypes';
import { getPaymentMethodIconKind } from './choices/paymentMethodOptions';
import {
  createPartnerOrderId,
  getPurchaseFingerprint,
  isCoinbaseInApp,
  type Purchase,
  toCoinbaseRequest,
  toQuoteRequest,
} from './purchase';

/** Coinbase's offers inside the app have no id of their own. */
const COINBASE_QUOTE_ID = 'coinbase-headless-review';

export const requestQuote = (ramp: RampService, purchase: Purchase) =>
  requestUsableRampBuyReviewQuote(ramp, {
    genericRequest: toQuoteRequest(purchase),
    coinbaseHeadlessRequest: isCoinbaseInApp(purchase) ? toCoinbaseRequest(purchase) : undefined,
    coinbaseQuoteId: COINBASE_QUOTE_ID,
  });

/** No way to pay opens on an offer that charges something else than was entered, or whose fees are not fair. */
export function requireFairQuote(quote: RampQuote, { fiatAmount, fiatCurrency }: Purchase): void {
  const issue =
    assessRampQuotePaymentConsistency(quote, fiatAmount, fiatCurrency) ?? assessRampQuoteSafety(quote);
  if (issue) throw new Error(issue.message);
}

/** An offer that charges what was entered and says what it costs. Anything else fails, in words for the person. */
export async function requestReview(
  ramp: RampService,
  purchase: Purchase,
  purpose?: string,
): Promise<BuyFlowReview> {
  const { quote, expiresAtMs } = await requestQuote(ramp, purchase);
  const issue = assessRampQuotePaymentConsistency(quote, purchase.fiatAmount, purchase.fiatCurrency);
  if (issue) throw new Error(issue.message);
  if (!quote.breakdown) {
    throw new Error(
      t('ramp.review.noBreakdown', 'This provider cannot show a complete fee review right now.'),
    );
  }
  return {
    quote,
    fingerprint: getPurchaseFingerprint(purchase),
    provider: purchase.provider,
    providerConfig: purchase.providerConfig,
    network: purchase.network,
    paymentMethodName: formatRampPaymentMethodName(purchase.method),
    paymentMethodKind: getPaymentMethodIconKind(purchase.method),
    expiresAt: new Date(expiresAtMs).toISOString(),
    partnerOrderId: createPartnerOrderId(purpose),
  };
}
