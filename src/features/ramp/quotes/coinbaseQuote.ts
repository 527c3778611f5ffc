import Big from 'big.js';
import { parseNumeric } from '@/core/records';
import type { CoinbaseHeadlessQuote, RampQuote, RampQuoteFee } from '@/core/sdk/funding/rampRecords';
import { t } from '@/ui/language';

/** A purchase as Coinbase's endpoints inside the app take it, for the quote and for the order. */
export interface CoinbaseHeadlessQuoteRequest {
  platform: 'android';
  destinationAddress: string;
  destinationNetwork: string;
  paymentCurrency: string;
  purchaseCurrency: string;
  paymentMethod: string;
  paymentAmount: number;
  countryCode?: string;
  /** State code. */
  subdivision?: string;
  fundingIntentId?: string;
  acceptedTerms: boolean;
}

function describeFee(coinbaseType: string | undefined): Pick<RampQuoteFee, 'type' | 'label'> {
  switch (coinbaseType) {
    case 'FEE_TYPE_EXCHANGE':
      return { type: 'provider', label: t('ramp.fee.exchange', 'Exchange fee') };
    case 'FEE_TYPE_NETWORK':
      return { type: 'network', label: t('ramp.fee.network', 'Network fee') };
    case 'FEE_TYPE_PARTNER':
      return { type: 'partner', label: t('ramp.fee.partner', 'Partner fee') };
    case 'FEE_TYPE_PAYMENT':
      return { type: 'payment', label: t('ramp.fee.payment', 'Payment fee') };
    default:
      return { type: 'other', label: t('ramp.fee.provider', 'Provider fee') };
  }
}

/** The sum as plain decimal text; nothing when a fee is in another currency, or is no amount. */
function addFees(fees: readonly RampQuoteFee[], currency: string): string | undefined {
  try {
    const isComparable = fees.every(({ amount }) => amount.currency.toUpperCase() === currency.toUpperCase());
    return isComparable
      ? fees.reduce((sum, { amount }) => sum.plus(amount.amount), new Big(0)).toFixed()
      : undefined;
  } catch {
    return undefined;
  }
}

/** Coinbase's quote for a payment inside the app, in the form of every other quote. */
export function mapCoinbaseHeadlessQuoteToRampQuote(
  coinbaseQuote: CoinbaseHeadlessQuote,
  request: CoinbaseHeadlessQuoteRequest,
  quoteId: string,
): RampQuote {
  const payCurrency = coinbaseQuote.paymentCurrency?.trim() || request.paymentCurrency;
  const receiveCurrency = coinbaseQuote.purchaseCurrency?.trim() || request.purchaseCurrency;
  const paid =
    coinbaseQuote.paymentTotal.trim() ||
    coinbaseQuote.paymentSubtotal.trim() ||
    String(request.paymentAmount);
  const received = coinbaseQuote.purchaseAmount.trim();
  if (!paid || !received) {
    throw new Error(t('ramp.quote.incompleteCoinbase', 'Coinbase did not return a complete quote'));
  }
  const fees = coinbaseQuote.fees
    .filter(({ amount }) => amount.trim() !== '')
    .map(({ type, amount, currency }) => ({
      ...describeFee(type),
      amount: { amount: amount.trim(), currency: currency?.trim() || payCurrency },
    }));
  const totalFees = addFees(fees, payCurrency);
  const rate = coinbaseQuote.exchangeRate.trim();
  return {
    provider: 'coinbase',
    quoteId,
    fiatCurrency: payCurrency,
    fiatAmount: parseNumeric(request.paymentAmount ?? paid),
    cryptoCurrency: receiveCurrency,
    cryptoAmount: parseNumeric(received),
    network: request.destinationNetwork,
    paymentMethod: coinbaseQuote.paymentMethod ?? request.paymentMethod,
    breakdown: {
      pay: { amount: paid, currency: payCurrency },
      receive: { amount: received, currency: receiveCurrency },
      rate: rate
        ? { base: { amount: '1', currency: receiveCurrency }, quote: { amount: rate, currency: payCurrency } }
        : undefined,
      fees,
      totalFees: totalFees === undefined ? undefined : { amount: totalFees, currency: payCurrency },
      estimated: true,
      feeDisclosure: 'complete',
    },
    raw: coinbaseQuote.raw ?? coinbaseQuote,
  };
}
