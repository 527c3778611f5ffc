import { ROUNDING } from '@/core/wallet/signing/costRoom';
import { getRampPaymentMethodMinAmount } from '@/features/ramp/catalog/rampMethods';
import type { RampQuote } from '@/features/ramp/quotes/rampQuote';
import { t } from '@/ui/language';
import { type CashOutPayoutQuote, readCashOutPayoutQuote, withCosts } from '../cashOutModel';
import { notArrived, reasonOf } from '../failures';
import type { BankPayout } from './bankPayout';
import type { PayoutRoute } from './payoutRoute';
import { fromUsdcUnits, sendableUnits, sendingFee, toUsdcUnits } from './usdc';

/** What MoonPay pays for the USDC, and what sending that costs. */
export interface PricedPayout extends CashOutPayoutQuote {
  quote: RampQuote;
  /** What it was priced for, in base units: cash, or the USDC that has come of it. */
  wanted: bigint;
  /** What is sold, as decimal text. */
  usdcAmount: string;
  /** What it costs to send it, in USDC. */
  sendingFeeUsdc: number;
  /** All of the amount is sold, and the wallet has enough beside it for the fee. */
  isFeeOnTop: boolean;
}

/**
 * Prices `wanted`, or as much of it as a wallet with `held` can send with its fee. Nothing when the payout has changed
 * meanwhile: then no answer counts.
 */
export async function pricePayout(
  { store, quotePayout }: BankPayout,
  wanted: bigint,
  held: bigint,
): Promise<PricedPayout | undefined> {
  const sold = sendableUnits(wanted, held);
  if (sold <= 0n) throw new Error(notArrived());
  const usdcAmount = fromUsdcUnits(sold);
  const quote = await quotePayout(usdcAmount).catch((error) => {
    throw new Error(reasonOf(error) ?? unpriced());
  });
  if (!quote) return undefined;
  const priced = readCashOutPayoutQuote(quote, store.getState().route.fiatCurrency);
  const quoted = toUsdcUnits(String(quote.cryptoAmount ?? usdcAmount));
  // The wallet could not pay more.
  if (!quote.breakdown || !priced || quoted === undefined || quoted > sold) throw new Error(unpriced());
  return {
    ...priced,
    quote,
    wanted,
    usdcAmount,
    sendingFeeUsdc: Number(fromUsdcUnits(sendingFee(sold))),
    isFeeOnTop: wanted - sold < ROUNDING,
  };
}

/** What the bank gets, now that so much USDC has come of the cash that was priced. In base units. */
export const getPayoutAmount = ({ payoutAmount, wanted }: PricedPayout, credited = wanted): number =>
  credited < wanted ? (payoutAmount * Number(credited)) / Number(wanted) : payoutAmount;

/** The least cash in whole dollars of which MoonPay still takes what arrives, whatever the currency of its limits. */
export function leastCashFor(
  { payoutAmount, payoutFeeAmount, usdcAmount }: PricedPayout,
  route: PayoutRoute,
) {
  const rate = (payoutAmount + (payoutFeeAmount ?? 0)) / Number(usdcAmount);
  return withCosts((getRampPaymentMethodMinAmount(route.method) ?? 0) / rate);
}

export const unpriced = () => t('cashOut.error.unpriced', 'MoonPay could not price this payout right now.');
