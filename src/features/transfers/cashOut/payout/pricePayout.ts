import type { RampQuote } from '@/features/ramp/quotes/rampQuote';
import { t } from '@/ui/language';
import { type CashOutPayoutQuote, readCashOutPayoutQuote } from '../cashOutModel';
import { notArrived, reasonOf } from '../failures';
import type { BankPayout } from './bankPayout';
import { fromUsdcUnits, sendableUnits, sendingFee, toUsdcUnits } from './usdc';

/** What MoonPay pays for the USDC, and what sending that costs. */
export interface PricedPayout extends CashOutPayoutQuote {
  quote: RampQuote;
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
  // MoonPay may round the amount, but never up: the wallet could not pay that.
  if (!quote.breakdown || !priced || quoted === undefined || quoted > sold) throw new Error(unpriced());
  return {
    ...priced,
    quote,
    usdcAmount,
    sendingFeeUsdc: Number(fromUsdcUnits(sendingFee(sold))),
    isFeeOnTop: sold === wanted,
  };
}

export const unpriced = () => t('cashOut.error.unpriced', 'MoonPay could not price this payout right now.');
