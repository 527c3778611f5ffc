import type { PredictionPurchasePreparation } from '@/core/predictions/purchases/purchaseRecords';
import {
  type BuyCostRow,
  getBuyCostSummary,
  reviewMoney,
  reviewUnits,
} from '@/core/trading/cash/reviewMoney';
import { t } from '@/ui/language';

interface BuyReviewInput {
  /** The buy goes through a prepared one-click purchase. */
  prepared: boolean;
  quote?: Pick<PredictionPurchasePreparation, 'terms'> | null;
  /** These two count only without a preparation. */
  shares: number;
  notional: number;
  isLimit: boolean;
  limitPrice: number;
  amount: number;
  /** A purchase is on its way. */
  pending: boolean;
  /** The price is outdated. */
  stale: boolean;
  updating: boolean;
  /** The preparation on display can no longer be bought. */
  reviewStale: boolean;
}

export interface BuyReview {
  /** Two lines when the figures are known. */
  summary: string;
  note: string;
  rows: BuyCostRow[];
  feeLabel: string;
}

/** What a buy can pay out and what it costs, in words. A figure that is not known is never guessed. */
export function getPolymarketBuyReview(input: BuyReviewInput): BuyReview {
  const { prepared, isLimit, pending } = input;
  const quote = (prepared && input.quote) || undefined;
  const target = quote?.terms.target;
  const shares = reviewUnits(quote ? quote.terms.expectedShares : input.shares);
  const notional = reviewUnits(target?.kind === 'polymarket_fak' ? target.collateralUsd : input.notional);
  const costs = getBuyCostSummary(quote, notional, isLimit ? input.limitPrice : undefined, t);
  const lacksQuote = (prepared || pending) && !quote;
  const isReady = input.amount > 0 && shares !== null && shares > 0n && !lacksQuote && !input.stale;
  return {
    summary: isReady && !pending ? payoutText(shares, isLimit) : waitingText(input),
    note: noteOf(input, quote !== undefined),
    rows: costs.rows.map((row) => (isReady ? row : { ...row, value: '—' })),
    feeLabel: isReady ? costs.feeLabel : t('trade.buy.review.feesUnknown', 'Fees —'),
  };
}

/** Each share pays one dollar. */
export function payoutText(shares: bigint, isLimit: boolean): string {
  const payout = t('trade.buy.review.payout', 'Potential payout: ≈{{amount}}', {
    amount: reviewMoney(shares),
  });
  const stake = isLimit
    ? t('trade.buy.review.includesStakeIfFilled', 'Includes your stake · If filled')
    : t('trade.buy.review.includesStake', 'Includes your stake');
  return `${payout}\n${stake}`;
}

function waitingText({ pending, amount, stale, updating }: BuyReviewInput): string {
  if (pending) return t('trade.buy.review.pending', 'Purchase pending · Check status for actual fills');
  if (!(amount > 0)) return t('trade.buy.review.enterAmount', 'Enter an amount');
  if (stale) return t('trade.buy.review.outdated', 'Estimates unavailable · Price outdated');
  if (updating) return t('trade.buy.review.updating', 'Updating estimates…');
  return t('trade.buy.review.unavailable', 'Estimates unavailable');
}

function noteOf({ pending, reviewStale, isLimit }: BuyReviewInput, hasQuote: boolean): string {
  if (pending && hasQuote) {
    return t('trade.buy.review.notePending', 'Reviewed estimate. Check the result for actual fills.');
  }
  if (reviewStale && hasQuote) {
    return t('trade.buy.review.noteStale', 'Last estimate. Review current terms before buying.');
  }
  return isLimit
    ? t('trade.buy.review.noteLimit', 'Payout assumes a full fill and a winning pick.')
    : t('trade.buy.review.noteMarket', 'Payout may change with partial fills.');
}

interface SelectedOutcomeInput {
  /** Of the outcome that was pressed. */
  outcomeLabel: string;
  oppositeLabel?: string;
  /** The other side of the pressed outcome is bought. */
  useOpposite: boolean;
  /** The bought token's side at the venue: "YES" is its market's first outcome. */
  providerSide?: 'YES' | 'NO';
  yesLabel: string;
  noLabel: string;
}

/** The name of what is really bought, which is not what was pressed once the side has been switched. */
export function getPredictionSelectedOutcomeLabel(input: SelectedOutcomeInput): string {
  const { providerSide, yesLabel, noLabel } = input;
  const label = input.outcomeLabel.trim();
  const sideWord = providerSide && (providerSide === 'YES' ? yesLabel : noLabel);
  if (!input.useOpposite) return label || sideWord || yesLabel;
  const opposite = input.oppositeLabel?.trim();
  if (opposite) return opposite;
  if (/^(yes|no)$/i.test(label)) return sideWord ?? (/^yes$/i.test(label) ? noLabel : yesLabel);
  return label && sideWord ? `${label} · ${sideWord}` : label || sideWord || noLabel;
}
