/*
 * Turns a prediction position into the model of its share card. The input is first reduced to a
 * few derived facts: the entry price as a probability, the worth of one share, the direction of
 * the result and the route. These travel together as one pick to the helpers for the hero, the
 * event and the up-or-down round, so all parts of the card judge the position alike. The caller's
 * options are applied last, over the finished card.
 */
import { isFiniteNumber } from '@/core/records';
import type { ShareRoute } from '@/frame/routes/shareRoutes';
import {
  clampProbability,
  formatPrintedPercent,
  formatPrintedSignedUsd,
  formatPrintedUsd,
} from '../shareFormat';
import { getResultBackground, type ShareCardBackground } from './backgrounds';
import {
  chooseRoute,
  formatKnown,
  formatKnownCents,
  formatPayoutMultiple,
  getOutcomeHero,
  getPayoutHero,
  getPriceReturn,
  getReturnHero,
  isCallReturn,
  listMetrics,
  normalizePrice,
  withFactoryOptions,
} from './cardRules';
import type {
  ShareCardEvent,
  ShareCardFigure,
  ShareCardModel,
  ShareCardOptions,
  ShareCardSports,
  ShareCardUpOrDown,
} from './shareCard';
import { getShareCardUpOrDown } from './upOrDown';

/** Money is in dollars; only `avgPrice` may be in cents. */
export interface PositionShareInput {
  question: string;
  outcome: string;
  icon?: string;
  shares: number;
  /**
   * Brought to a probability before any calculation, so 45 and 0.45 mean the same entry.
   */
  avgPrice: number;
  invested: number;
  /**
   * The total for all shares; dividing it by `shares` gives the price now.
   */
  value: number;
  pnl: number;
  /**
   * In percent, so 50 prints as +50.00%. It is shown as given and never recalculated from the
   * prices.
   */
  pnlPercent: number;
  /** Its market is settled, or all of its shares are sold. */
  isResolved?: boolean;
  /** Only of a resolved one. */
  isWin?: boolean;
  tokenId?: string;
  sportsGameId?: string;
  /**
   * Goes before `slug` as the card's event id; an empty one falls through to `slug`.
   */
  eventSlug?: string;
  slug?: string;
  route?: ShareRoute;
  sports?: ShareCardSports;
  /**
   * Replaces the background that the result would choose.
   */
  backgroundImage?: ShareCardBackground;
  shareUrl?: string;
}

/** What the card's parts are made of. */
interface SharedPick extends PositionShareInput {
  isResolved: boolean;
  /**
   * False only for a negative `pnl`; break-even and an unknown result count as up.
   */
  isUp: boolean;
  /**
   * The average price as a probability, whichever unit it came in.
   */
  entry?: number;
  /** What a share is worth now; unknown without shares. */
  worth?: number;
  route?: ShareRoute;
}

/** A prediction that is running, or how it ended. */
export function createPredictionPositionShareCard(
  input: PositionShareInput,
  options?: ShareCardOptions,
): ShareCardModel {
  const { question, outcome, avgPrice, shares, value, pnl, isResolved = false } = input;
  // Written as a negation so that NaN counts as up, which `pnl >= 0` would not do.
  const isUp = !(pnl < 0);
  // A position that was sold may come without a verdict; then its profit or loss decides.
  const isWin = input.isWin ?? isUp;
  const entry = normalizePrice(avgPrice);
  // 60 / 100 gives 0.6. The check for shares avoids a division by zero, and the clamp keeps a
  // rounding excess such as 1.000000006 from reading as more than 100¢.
  const worth = shares > 0 && isFiniteNumber(value / shares) ? clampProbability(value / shares) : undefined;
  // Without a known worth the entry is compared with itself, so the price has not moved and the
  // position counts as a call. A resolved position is never one.
  const isCall = !isResolved && isCallReturn(getPriceReturn(entry, worth ?? entry));
  const from = formatKnownCents(avgPrice);
  const to = formatKnownCents(worth ?? avgPrice);
  const route = chooseRoute(options, input);
  // The derived values come after the spread, so they replace the raw fields of the same name,
  // such as an `isResolved` that was left out.
  const pick: SharedPick = { ...input, isResolved, isUp, entry, worth, route };
  // The background and the status use the verdict once resolved; before that the background
  // follows the running profit or loss. A call has no movement, because its price has hardly
  // changed.
  const card: ShareCardModel = {
    kind: 'prediction-position',
    template: 'prediction-pick',
    productLabel: 'Predictions',
    headline: getHeadline(isResolved, isCall),
    title: question,
    subtitle: `Picked ${outcome}${from ? ` at ${from}` : ''}`,
    imageUrl: input.icon,
    iconText: 'PM',
    backgroundImage: input.backgroundImage ?? getResultBackground(isResolved ? isWin : isUp),
    statusLabel: isResolved ? (isWin ? 'Won' : 'Lost') : 'Active',
    hero: getHero(pick, isCall),
    movement: !isCall && from && to ? { from, to } : undefined,
    primaryPill: outcome,
    metrics: [],
    event: createEvent(pick),
    upOrDown: createRound(pick),
    sportsGameId: input.sportsGameId,
    predictionEventId: input.eventSlug || input.slug,
    sports: input.sports,
    route,
    shareUrl: input.shareUrl,
    messageTitle: isResolved ? 'My Nuvra prediction settled' : 'My Nuvra prediction is live',
    messageBody: `Picked ${outcome} on Nuvra.`,
    hashtags: ['Nuvra', 'Predictions'],
    ctaLabel: isResolved ? 'View result' : undefined,
  };
  return withFactoryOptions(card, options);
}

function getHeadline(isResolved: boolean, isCall: boolean): string {
  if (isResolved) return 'Prediction settled';
  return isCall ? 'Prediction call' : 'Prediction live';
}

/** A fresh pick shows what it can bring, any other what it has brought. */
function getHero(
  { entry, outcome, pnlPercent, isResolved, isUp }: SharedPick,
  isCall: boolean,
): ShareCardFigure {
  // False for any position that is not a call, and empty for a call whose entry gives no multiple.
  // Both go on to the return, and from there to the bare outcome if the percentage is not finite.
  const multiple = isCall && formatPayoutMultiple(entry);
  if (multiple) return getPayoutHero(multiple);
  if (!isFiniteNumber(pnlPercent)) return getOutcomeHero(outcome);
  return getReturnHero(pnlPercent, isResolved ? 'Final return' : 'Live return', isUp);
}

/**
 * Builds the detailed view of the position. The chance is left out once resolved, because a final
 * price is no longer a probability. A `hip4` route gets no token id. If `pnl` is not finite, the
 * outcome takes the place of the amount.
 */
function createEvent(pick: SharedPick): ShareCardEvent {
  const { outcome, avgPrice, invested, pnl, pnlPercent, isResolved, isUp, entry, worth, route } = pick;
  return {
    entry: entry === undefined ? undefined : { price: entry },
    outcome,
    tokenId: route?.type === 'hip4' ? undefined : pick.tokenId,
    capturedAt: new Date().toISOString(),
    chance: isResolved ? undefined : worth,
    result: isFiniteNumber(pnl)
      ? {
          value: formatPrintedSignedUsd(pnl),
          label: isResolved ? 'Realized P&L' : 'Unrealized P&L',
          tone: isUp ? 'up' : 'down',
          private: true,
        }
      : getOutcomeHero(outcome),
    returnLabel: formatKnown(formatPrintedPercent, pnlPercent),
    status: isResolved ? 'Closed' : 'Open',
    metrics: listMetrics(
      ['Position', outcome],
      ['Avg. cost', formatKnownCents(avgPrice)],
      ['Invested', formatKnown(formatPrintedUsd, invested), 'private'],
    ),
  };
}

/**
 * Yields nothing unless the question, outcome and route describe an up-or-down round, so it can be
 * called for every position.
 */
function createRound(pick: SharedPick): ShareCardUpOrDown | undefined {
  const { question, outcome, shares, invested, value, isResolved, entry, route } = pick;
  const round = getShareCardUpOrDown(question, outcome, route);
  if (!round) return undefined;
  // Shares that were sold before the round ended brought their price, not a dollar each.
  const payout = isResolved ? Math.max(0, value) : shares;
  return {
    ...round,
    entryPrice: entry,
    metrics: listMetrics(
      [isResolved ? 'Payout' : `If ${outcome} wins`, formatKnown(formatPrintedUsd, payout), 'private'],
      ['Invested', formatKnown(formatPrintedUsd, invested), 'private'],
    ),
  };
}
