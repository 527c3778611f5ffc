import { formatTenthCents, formatUsd, MISSING } from '@/core/figures';
import type { PredictionPurchaseResult } from '@/core/predictions/purchases/purchaseRecords';
import type { FirstPredictionReview, WelcomeMarket } from '@/core/sdk/predictions/firstPrediction';
import { formatTradeMoney } from '@/core/trading/cash/reviewMoney';
import { formatDateAs } from '@/platform/formats';

/** The first prediction as it is drawn: all amounts, prices and dates are texts. */

export interface WelcomeOutcomeView {
  /** "0" or "1", its place in the market. */
  id: string;
  label: string;
  priceLabel: string;
  estimatedShares: string;
  estimatedPayout: string;
}

export interface WelcomeMarketView {
  id: string;
  category: string;
  /** Stands in for a picture that is missing. */
  icon: string;
  imageUrl?: string | null;
  question: string;
  closes: string;
  source: string;
  rules: string;
  outcomes: readonly WelcomeOutcomeView[];
}

export interface WelcomeSelection {
  market: WelcomeMarketView;
  outcome: WelcomeOutcomeView;
}

/** What a purchase has brought. */
export interface WelcomeReceipt {
  shares: string;
  payoutIfCorrect: string;
  spent: string;
  averagePrice: string;
}

export type WelcomeStage =
  | 'invitation'
  | 'markets'
  | 'rules'
  | 'review'
  | 'expired'
  /** It is being signed and sent. */
  | 'placing'
  /** It was sent, and its result is awaited. */
  | 'processing'
  | 'confirmed'
  | 'position'
  | 'empty'
  | 'no-fill';

export interface WelcomePredictionProps {
  stage: WelcomeStage;
  /** "1.10" with the fees in it, or none for one dollar with the fees on top. */
  budgetUsd?: string;
  markets: readonly WelcomeMarketView[];
  selection: WelcomeSelection | null;
  rulesMarket: WelcomeMarketView | null;
  receipt: WelcomeReceipt | null;
  /** Where the shares go. */
  accountLabel: string;
  accountIdentity: string;
  /** Somebody at the backend has to look at the purchase. */
  manualReview?: boolean;
  /** Only a look at the screens: nothing can be bought. */
  readOnly?: boolean;
  /** An earlier attempt bought nothing, and its money is still there. */
  hasCredit?: boolean;
  /** The estimate is being asked for, and can't be bought yet. */
  isEstimating?: boolean;
  /** Asks for "markets" or "position". */
  onStage: (stage: WelcomeStage) => void;
  onSelect: (selection: WelcomeSelection) => void;
  onRules: (market: WelcomeMarketView) => void;
  /** Back from the rules. */
  onBack: () => void;
  onDismiss: () => void;
  onConfirm: () => void;
  onRefresh: () => void;
}

export const formatAveragePrice = (price: string): string => formatTenthCents(Number(price));
/** Always with its hundredths: "2.00". */
const formatBoughtShares = (shares: string): string => Number(shares).toFixed(2);
/** Each share pays a dollar when it wins. */
export const formatWin = (shares: string): string => formatUsd(Number(shares));

/** "Dec 27, 2026, 2:05 PM". */
const formatMoment = (date: string): string =>
  formatDateAs(date, {
    year: 'numeric',
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
  });

export const welcomeMarket = (market: WelcomeMarket): WelcomeMarketView => ({
  id: market.marketId,
  category: 'Popular today',
  icon: 'globe-outline',
  imageUrl: market.imageUrl,
  question: market.question,
  closes: market.closesAt ? formatMoment(market.closesAt) : 'Not scheduled',
  source: market.resolutionSource ?? 'See market rules',
  rules: market.description,
  outcomes: market.outcomes.map((outcome) => ({
    id: String(outcome.index),
    label: outcome.label,
    priceLabel: formatAveragePrice(outcome.averagePrice),
    estimatedShares: formatBoughtShares(outcome.expectedShares),
    estimatedPayout: formatWin(outcome.payoutIfCorrectUsd),
  })),
});

/** The outcome that a review is about, with the review's own figures. */
export function reviewedSelection({ market, outcome }: FirstPredictionReview): WelcomeSelection | null {
  const view = welcomeMarket(market);
  const chosen = view.outcomes.find(({ id }) => id === String(outcome.index));
  return chosen ? { market: view, outcome: chosen } : null;
}

export const welcomeReceipt = ({
  filledShares,
  filledNotionalUsd,
  averagePrice,
}: PredictionPurchaseResult): WelcomeReceipt => ({
  shares: formatBoughtShares(filledShares),
  payoutIfCorrect: formatWin(filledShares),
  spent: formatTradeMoney(filledNotionalUsd),
  averagePrice: averagePrice === null ? MISSING : formatAveragePrice(averagePrice),
});
