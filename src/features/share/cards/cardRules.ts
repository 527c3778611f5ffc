import { isFiniteNumber } from '@/core/records';
import type { ShareRoute } from '@/frame/routes/shareRoutes';
import { formatPrintedCents, formatPrintedPercent, toProbability } from '../shareFormat';
import type {
  ShareCardFigure,
  ShareCardMetric,
  ShareCardModel,
  ShareCardOptions,
  ShareCardTone,
} from './shareCard';

/** Rules that all cards share. Their figures come from many places, so none is trusted to be a number. */

/** In percent, up or down: below it a price has hardly moved, and the card is about the pick. */
const CALL_THRESHOLD = 5;

/** A price as a probability, whether it came as one or in cents. */
export const normalizePrice = (price: number | null | undefined): number | undefined =>
  isFiniteNumber(price) ? toProbability(price) : undefined;

export const formatKnown = (
  format: (value: number) => string,
  value: number | null | undefined,
): string | undefined => (isFiniteNumber(value) ? format(value) : undefined);

export const formatKnownCents = (price: number | null | undefined) => formatKnown(formatPrintedCents, price);

/** In percent; 0 while either price is unknown. */
export function getPriceReturn(entry: number | undefined, current: number | undefined): number {
  if (!entry || current === undefined) return 0;
  // From 0.40 to 0.42 is exactly 5 %, though a computer finds a little less.
  return Number((((current - entry) / entry) * 100).toFixed(6));
}

export const isCallReturn = (priceReturn: number): boolean => Math.abs(priceReturn) < CALL_THRESHOLD;

/** What a right pick pays for each dollar: 0.4 → "2.5×". */
export function formatPayoutMultiple(entry: number | undefined): string | undefined {
  if (!entry) return undefined;
  const multiple = 1 / entry;
  return `${multiple.toFixed(multiple >= 100 ? 0 : 1).replace(/\.0$/, '')}×`;
}

/** Stands where no price or amount is known. */
export const getOutcomeHero = (outcome: string, tone: ShareCardTone = 'neutral'): ShareCardFigure => ({
  value: outcome,
  label: 'Outcome',
  tone,
});

export const getPayoutHero = (multiple: string): ShareCardFigure => ({
  value: multiple,
  label: 'Payout if correct',
  tone: 'neutral',
});

export const getReturnHero = (percent: number, label: string, isUp = percent >= 0): ShareCardFigure => ({
  value: formatPrintedPercent(percent),
  label,
  tone: isUp ? 'up' : 'down',
});

/** Leaves out what is unknown. */
export const listMetrics = (
  ...metrics: readonly (readonly [label: string, value: string | undefined, isPrivate?: 'private'])[]
): ShareCardMetric[] =>
  metrics.flatMap(([label, value, isPrivate]) =>
    value ? [{ label, value, ...(isPrivate && { private: true }) }] : [],
  );

/** A market is found by its slug when nobody says where its card leads. */
export const chooseRoute = (
  options: ShareCardOptions | undefined,
  input: { route?: ShareRoute | null; slug?: string | null },
): ShareRoute | undefined =>
  options?.route ?? input.route ?? (input.slug ? { type: 'prediction', slug: input.slug } : undefined);

/** The last word has whoever shares; an empty text is a word too. */
export function withFactoryOptions(card: ShareCardModel, options: ShareCardOptions = {}): ShareCardModel {
  const { username, avatarUrl, referralCode, route, shareUrl, shareId, campaign } = options;
  return {
    ...card,
    username: username ?? card.username,
    avatarUrl: avatarUrl ?? card.avatarUrl,
    referralCode: referralCode ?? card.referralCode,
    route: route ?? card.route,
    shareUrl: shareUrl ?? card.shareUrl,
    shareId: shareId ?? card.shareId,
    campaign: campaign ?? card.campaign,
  };
}
