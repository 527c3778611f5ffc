/*
 * Puts a trade into words and rows for the trade sheet. The entry point reduces shares, price and
 * limit to whole shares and exact units, and makes an estimate where all of them allow one. It
 * then hands these figures to the buy or the sale wording. An estimate of null stands for an
 * unknown value from there on, and each wording has its own text for it.
 */
import { MISSING } from '@/core/figures';
import type { PredictionPurchasePreparation } from '@/core/predictions/purchases/purchaseRecords';
import {
  type BuyCostRow,
  formatTradeMoney,
  getBuyCostSummary,
  reviewMoney,
  reviewUnits,
} from '@/core/trading/cash/reviewMoney';
import { payoutText } from '@/features/trade/buy/review/buyReview';
import { formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';
import { getQuotedHip4Shares } from './purchaseFigures';

/** The money format of the review. */
export { formatTradeMoney };

const DOLLAR = 100_000_000n;
/**
 * A plain number, unlike `DOLLAR`, because it divides a converted limit for display: 40,000,000 /
 * 1,000,000 gives 40¢, and a bigint would lose the fraction of a cent.
 */
const CENT = 1_000_000;

export interface Hip4TradePresentationInput {
  action: 'buy' | 'sell';
  quote?: Pick<PredictionPurchasePreparation, 'terms'> | null;
  /** For a buy they count only without a quote. */
  shares: string | number;
  /** Both from 0 to 1. */
  price: string | number;
  priceLimit?: string | number;
  /** It may rest before it is filled. */
  isLimit?: boolean;
  sideLabel: string;
}

export interface Hip4TradePresentation {
  supportingText: string;
  feeLabel: string;
  rows: (BuyCostRow | { key: string; label: string; value: string })[];
  /** Whole ones. */
  shares: number;
}

/** What a trade costs or brings, in words. A figure that is not known is never guessed. */
export function getHip4TradePresentation(input: Hip4TradePresentationInput): Hip4TradePresentation {
  const { action, quote, price, priceLimit } = input;
  // A quoted buy counts the quote's shares, whatever was entered; a sale keeps its own even if a
  // quote is passed.
  const shares = wholeShares(action === 'buy' && quote ? getQuotedHip4Shares(quote.terms) : input.shares);
  // A price that cannot be read becomes zero and so counts as not priced.
  const priceUnits = reviewUnits(price) ?? 0n;
  const limitUnits = reviewUnits(quote?.terms.maximumPrice ?? priceLimit) ?? 0n;
  const isPriced = priceUnits > 0n && priceUnits < DOLLAR;
  // A limit of zero means that there is none. With a limit of 0.50 a price of 0.55 is beyond it,
  // and the buy shows no estimate.
  const isBeyondLimit = action === 'buy' && limitUnits !== 0n && limitUnits < priceUnits;
  // Ten shares at 0.42 are 42,000,000 × 10 = 420,000,000 units, or $4.20. `BigInt` throws on a
  // fraction, so the count has to be whole by now.
  const estimate = shares > 0 && isPriced && !isBeyondLimit ? priceUnits * BigInt(shares) : null;
  const figures = { ...input, shares, estimate, limitUnits };
  return action === 'buy' ? presentBuy(figures) : presentSale(figures);
}

interface Figures extends Hip4TradePresentationInput {
  shares: number;
  estimate: bigint | null;
  limitUnits: bigint;
}

function wholeShares(shares: string | number): number {
  // Fractions, negative numbers, text and counts too large to be exact become 0, which both
  // wordings take as nothing entered. '120.0' still counts as 120.
  const count = Number(shares);
  return Number.isSafeInteger(count) && count > 0 ? count : 0;
}

function presentBuy({
  quote,
  shares,
  estimate,
  priceLimit,
  isLimit = false,
}: Figures): Hip4TradePresentation {
  const { feeLabel, rows } = getBuyCostSummary(quote, estimate, priceLimit, t);
  // Zero shares also leave the estimate null, so they are asked about first; otherwise an empty
  // entry would seem to wait for a price. Each share pays out one dollar.
  const supportingText =
    shares === 0
      ? t('hip4.trade.enterAmount', 'Enter an amount')
      : estimate === null
        ? t('hip4.trade.updatingPrice', 'Updating price…')
        : payoutText(BigInt(shares) * DOLLAR, isLimit);
  return { supportingText, feeLabel, rows, shares };
}

function presentSale({ shares, estimate, limitUnits, sideLabel }: Figures): Hip4TradePresentation {
  const proceeds = estimate === null ? null : reviewMoney(estimate);
  // A row that does not apply is `false` here and is filtered out on return. The fee row stays in
  // every case.
  const rows = [
    shares > 0 && {
      key: 'shares',
      label: t('hip4.trade.sharesToSell', 'Shares to sell'),
      value: `${formatNumber(shares)} ${sideLabel}`,
    },
    proceeds !== null && {
      key: 'total',
      label: t('hip4.trade.proceeds', 'Estimated proceeds'),
      value: proceeds,
    },
    {
      key: 'fee',
      label: t('hip4.trade.fees', 'Estimated fees'),
      value: t('hip4.trade.feesOnFill', 'Calculated on fill'),
    },
    limitUnits > 0n &&
      limitUnits < DOLLAR && {
        key: 'price-limit',
        label: t('hip4.trade.minimumPrice', 'Minimum price / share'),
        value: `${Number(limitUnits) / CENT}¢`,
      },
  ];
  // Shares without a usable price still get this sentence, with the placeholder in place of the
  // amount.
  const receive = t('hip4.trade.receive', 'Receive ~{{amount}}\nFees are calculated on fill', {
    amount: proceeds ?? MISSING,
  });
  return {
    supportingText: shares === 0 ? t('hip4.trade.enterShares', 'Enter shares to sell') : receive,
    feeLabel: t('hip4.trade.feeOnFill', 'Fee on fill'),
    rows: rows.filter((row) => row !== false),
    shares,
  };
}
