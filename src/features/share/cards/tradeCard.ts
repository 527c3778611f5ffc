import { isFiniteNumber } from '@/core/records';
import type { ShareRoute } from '@/frame/routes/shareRoutes';
import { t } from '@/ui/language';
import { formatPrintedUsd, formatTradeSize } from '../shareFormat';
import { getResultBackground, type ShareCardBackground } from './backgrounds';
import {
  chooseRoute,
  formatKnown,
  formatKnownCents,
  getOutcomeHero,
  listMetrics,
  normalizePrice,
  withFactoryOptions,
} from './cardRules';
import type { ShareCardFigure, ShareCardModel, ShareCardOptions, ShareCardSports } from './shareCard';
import { getShareCardUpOrDown } from './upOrDown';

/** Money is in dollars. */
export interface TradeShareInput {
  title: string;
  outcome?: string;
  /** "BUY" or "SELL", in any letter case. */
  side?: string;
  price?: number;
  size?: number;
  value?: number;
  /** In seconds. */
  timestamp?: number;
  /** "Jan 5". */
  timestampLabel?: string;
  tokenId?: string;
  icon?: string;
  slug?: string;
  eventSlug?: string;
  transactionHash?: string;
  platformLabel?: string;
  route?: ShareRoute;
  sportsGameId?: string;
  sports?: ShareCardSports;
  backgroundImage?: ShareCardBackground;
  shareUrl?: string;
}

const STATUSES: ReadonlyMap<string | undefined, 'Bought' | 'Sold'> = new Map([
  ['BUY', 'Bought'],
  ['SELL', 'Sold'],
]);

/** One purchase or sale. */
export function createPredictionTradeShareCard(
  input: TradeShareInput,
  options?: ShareCardOptions,
): ShareCardModel {
  const { title, price, size, timestamp, timestampLabel } = input;
  const outcome = input.outcome || 'Outcome';
  const side = input.side?.toUpperCase();
  const status = STATUSES.get(side) ?? 'Traded';
  const isSale = status === 'Sold';
  const entryPrice = normalizePrice(price);
  const priceText = formatKnownCents(price);
  const sizeText = formatKnown(formatTradeSize, size);
  const amountText = formatKnown(formatPrintedUsd, getAmount(input));
  const route = chooseRoute(options, input);
  const round = getShareCardUpOrDown(title, outcome, route);
  const getFigure = (tone: ShareCardFigure['tone']): ShareCardFigure =>
    priceText ? { value: priceText, label: 'Fill price', tone } : getOutcomeHero(outcome, tone);
  const card: ShareCardModel = {
    kind: 'prediction-trade',
    template: 'trade-receipt',
    productLabel: input.platformLabel || 'Predictions',
    headline: 'Prediction trade history',
    title,
    subtitle: `${status} ${outcome}`,
    imageUrl: input.icon,
    iconText: 'PM',
    backgroundImage: input.backgroundImage ?? getResultBackground(!isSale),
    statusLabel: side || 'Trade',
    hero: getFigure(isSale ? 'down' : 'up'),
    metrics: listMetrics(
      ['Shares', sizeText, 'private'],
      ['Value', amountText, 'private'],
      ['Time', timestampLabel],
    ),
    event: {
      entry: status === 'Bought' && entryPrice !== undefined ? { price: entryPrice, timestamp } : undefined,
      outcome,
      tokenId: route?.type === 'hip4' ? undefined : input.tokenId,
      capturedAt: new Date().toISOString(),
      result: getFigure('neutral'),
      status,
      metrics: listMetrics(
        ['Position', outcome],
        ['Shares', sizeText, 'private'],
        ['Value', amountText, 'private'],
        ['Filled', timestampLabel],
      ),
    },
    upOrDown: round && {
      ...round,
      entryPrice,
      metrics: listMetrics(
        ['Shares', sizeText, 'private'],
        [isSale ? 'Received' : 'Spent', amountText, 'private'],
      ),
    },
    sportsGameId: input.sportsGameId,
    predictionEventId: input.eventSlug || input.slug,
    sports: input.sports,
    route,
    shareUrl: input.shareUrl,
    shareId: input.transactionHash,
    privacyToggleLabel: t('share.card.hideSize', 'Hide size'),
    messageTitle: 'My Nuvra prediction trade',
    messageBody: `${status} ${outcome} on Nuvra.`,
    hashtags: ['Nuvra', 'Predictions'],
  };
  return withFactoryOptions(card, options);
}

function getAmount({ value, price, size }: TradeShareInput): number | undefined {
  if (isFiniteNumber(value)) return value;
  return isFiniteNumber(price) && isFiniteNumber(size) ? price * size : undefined;
}
