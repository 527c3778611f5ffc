import Big from 'big.js';
import { groupDigits } from '@/core/figures';
import type { RampMoney, RampQuote, RampQuoteBreakdown } from '@/core/sdk/funding/rampRecords';
import { t } from '@/ui/language';

/** Why a quote must not be confirmed, in words for the person. */
export interface RampQuoteSafetyIssue {
  code:
    | 'missing_breakdown'
    | 'invalid_payment'
    | 'invalid_receive'
    | 'invalid_fees'
    | 'excessive_fees'
    | 'payment_amount_changed';
  title: string;
  message: string;
}

/** From this part of the payment on, fees are refused. */
export const MAX_BEGINNER_RAMP_FEE_RATIO = 0.25;
/** Amounts that differ by no more than half a cent are equal. */
const TOLERANCE = 0.005;
const CENT = 0.01;

function readDecimal(text: string | number | undefined): Big | undefined {
  try {
    return new Big(typeof text === 'string' ? text.trim() : (text ?? ''));
  } catch {
    return undefined;
  }
}

const codeOf = (currency: string) => currency.trim().toUpperCase();
const areClose = (one: Big, other: Big, tolerance = TOLERANCE) => one.minus(other).abs().lte(tolerance);
const isNegative = (money: RampMoney) => readDecimal(money.amount)?.lt(0) ?? true;
const isPositive = (money: RampMoney | undefined) => readDecimal(money?.amount)?.gt(0) ?? false;

/** The sum of the single fees, when all of them are in the currency of the payment. */
function sumFees({ fees }: RampQuoteBreakdown, currency: string): Big | undefined {
  let sum = new Big(0);
  for (const { amount: fee } of fees) {
    const amount = readDecimal(fee.amount);
    if (!amount || codeOf(fee.currency) !== currency) return undefined;
    sum = sum.plus(amount);
  }
  return sum;
}

/** Each fee is rounded for itself, and so is what they come to: to a cent, or to a whole unit of what has none, such as yen. */
function getRounding({ fees, pay }: RampQuoteBreakdown): number {
  const unit = hasCents(pay?.currency) ? CENT : 1;
  return unit * Math.max(fees.length, 1);
}

function hasCents(currency = ''): boolean {
  try {
    const format = new Intl.NumberFormat('en-US', { style: 'currency', currency: codeOf(currency) });
    return format.resolvedOptions().maximumFractionDigits !== 0;
  } catch {
    return true;
  }
}

/** The fees as one amount in the currency of the payment; nothing when they cannot be told for certain. */
export function getComparableFees({ breakdown }: RampQuote): Big | undefined {
  if (!breakdown) return undefined;
  const { pay, fees, totalFees } = breakdown;
  const currency = codeOf(pay?.currency ?? '');
  const total = readDecimal(totalFees?.amount);
  const sum = sumFees(breakdown, currency);
  if (!total || !totalFees || codeOf(totalFees.currency) !== currency) return sum;
  return sum && fees.length > 0 && !areClose(total, sum, getRounding(breakdown)) ? undefined : total;
}

/** Whether the person can be shown what they pay, what they get, and that the fees are fair. */
export function assessRampQuoteSafety(quote: RampQuote): RampQuoteSafetyIssue | null {
  const { breakdown } = quote;
  if (!breakdown) {
    return {
      code: 'missing_breakdown',
      title: t('ramp.quote.unverified', 'We cannot verify this quote'),
      message: t(
        'ramp.quote.unverifiedText',
        'The provider did not return enough detail to confirm what you pay, receive, and pay in fees.',
      ),
    };
  }
  if (!isPositive(breakdown.pay)) {
    return {
      code: 'invalid_payment',
      title: t('ramp.quote.unusable', 'This quote is not usable'),
      message: t(
        'ramp.quote.unusableText',
        'The provider returned an invalid payment amount. Go back and try a different amount or payment method.',
      ),
    };
  }
  if (!isPositive(breakdown.receive)) {
    return {
      code: 'invalid_receive',
      title: t('ramp.quote.nothing', 'You would receive nothing'),
      message: t(
        'ramp.quote.nothingText',
        'Do not continue with this quote. Increase the amount or choose another payment method.',
      ),
    };
  }
  return assessFees(breakdown) ?? assessFeeShare(quote, breakdown);
}

function assessFees(breakdown: RampQuoteBreakdown): RampQuoteSafetyIssue | null {
  const { fees, totalFees, pay } = breakdown;
  const unverified = t('ramp.quote.unverifiedFees', 'We cannot verify the fees');
  if (fees.some(({ amount }) => isNegative(amount))) {
    return {
      code: 'invalid_fees',
      title: unverified,
      message: t(
        'ramp.quote.invalidFees',
        'The provider returned an invalid fee breakdown. Go back and request a new quote.',
      ),
    };
  }
  if (!totalFees) return null;
  if (isNegative(totalFees)) {
    return {
      code: 'invalid_fees',
      title: unverified,
      message: t(
        'ramp.quote.invalidFeeTotal',
        'The provider returned an invalid fee total. Go back and request a new quote.',
      ),
    };
  }
  const currency = codeOf(pay?.currency ?? '');
  const sum = sumFees(breakdown, currency);
  const isSameCurrency = codeOf(totalFees.currency) === currency;
  const isUnknown = !sum || fees.length === 0 || !isSameCurrency;
  if (isUnknown || areClose(sum, new Big(totalFees.amount.trim()), getRounding(breakdown))) return null;
  return {
    code: 'invalid_fees',
    title: t('ramp.quote.feeMismatch', 'The fee totals do not match'),
    message: t(
      'ramp.quote.feeMismatchText',
      "The provider's itemized fees do not match its fee total. Go back and request a new quote.",
    ),
  };
}

function assessFeeShare(
  quote: RampQuote,
  { pay, feeDisclosure }: RampQuoteBreakdown,
): RampQuoteSafetyIssue | null {
  const paid = readDecimal(pay?.amount);
  const fees = feeDisclosure === 'complete' ? getComparableFees(quote) : undefined;
  if (!paid || !fees || fees.lt(paid.times(MAX_BEGINNER_RAMP_FEE_RATIO))) return null;
  return {
    code: 'excessive_fees',
    title: t('ramp.quote.costly', 'The fees are too high'),
    message: t(
      'ramp.quote.costlyText',
      'Fees take about {{percent}}% of this payment. Increase the amount or choose another payment method before continuing.',
      { percent: fees.times(100).div(paid).toFixed(0, Big.roundHalfUp) },
    ),
  };
}

/** "USD 1,105.00". */
const writeMoney = (currency: string, amount: Big) => `${currency} ${groupDigits(amount.toFixed(2))}`;

const paymentChanged = (title: string, message: string): RampQuoteSafetyIssue => ({
  code: 'payment_amount_changed',
  title,
  message,
});

/**
 * Whether the fees explain what a payment comes to: some may be in what was entered, and others on top of it. One that is
 * charged in coins can't be compared. Then the total on the screen is what counts, unless it would be too much for a fee.
 */
function isExplained(quote: RampQuote, breakdown: RampQuoteBreakdown, paid: Big, entered: Big): boolean {
  const rounding = getRounding(breakdown);
  const onTop = paid.minus(entered);
  if (onTop.abs().lte(rounding)) return true;
  if (onTop.lt(0)) return false;
  const fees = getComparableFees(quote);
  if (fees) return onTop.lte(fees.plus(rounding));
  const currency = codeOf(breakdown.pay?.currency ?? '');
  const isInCoins = breakdown.fees.some(({ amount }) => codeOf(amount.currency) !== currency);
  return isInCoins && onTop.lt(paid.times(MAX_BEGINNER_RAMP_FEE_RATIO));
}

/** Whether the provider charges what the person entered, or that and fees. */
export function assessRampQuotePaymentConsistency(
  quote: RampQuote,
  enteredAmount: number,
  enteredCurrency: string,
): RampQuoteSafetyIssue | null {
  const currency = codeOf(enteredCurrency);
  const entered = readDecimal(enteredAmount);
  const { breakdown } = quote;
  const pay = breakdown?.pay;
  const paid = readDecimal(pay?.amount);
  const amountChanged = t('ramp.quote.amountChanged', 'The payment amount changed');
  if (
    !breakdown ||
    !pay ||
    !paid ||
    !entered?.gt(0) ||
    codeOf(pay.currency) !== currency ||
    codeOf(quote.fiatCurrency) !== currency
  ) {
    return paymentChanged(
      amountChanged,
      t(
        'ramp.quote.amountMissing',
        'The provider did not return the amount and currency you entered. Your amount was not changed. Go back and request a new quote.',
      ),
    );
  }
  const quoted = readDecimal(quote.fiatAmount);
  if (quote.fiatAmount === undefined || (quoted && areClose(quoted, entered))) {
    if (isExplained(quote, breakdown, paid, entered)) return null;
    return paymentChanged(
      t('ramp.quote.totalChanged', 'The payment total changed'),
      t(
        'ramp.quote.totalChangedText',
        'The provider returned a total of {{total}}, but its fees do not explain the difference. Your amount was not changed.',
        { total: writeMoney(currency, paid) },
      ),
    );
  }
  if (quoted?.gt(entered)) {
    return paymentChanged(
      t('ramp.quote.higherMinimum', 'This payment method has a higher minimum'),
      t(
        'ramp.quote.higherMinimumText',
        'This payment method requires at least {{amount}}. Your amount was not changed.',
        { amount: writeMoney(currency, quoted) },
      ),
    );
  }
  return paymentChanged(
    amountChanged,
    t(
      'ramp.quote.amountChangedText',
      'The provider returned {{amount}}, which does not match the amount you entered. Your amount was not changed.',
      { amount: quoted ? writeMoney(currency, quoted) : `${currency} ${quote.fiatAmount}` },
    ),
  );
}
