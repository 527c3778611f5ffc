import { decodeText } from '@/core/records';
import type { ShareRoute } from '@/frame/routes/shareRoutes';
import { getPredictionProfitShareBackground } from './backgrounds';
import {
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
  ShareCardFigure,
  ShareCardModel,
  ShareCardOptions,
  ShareCardSports,
  ShareCardUpOrDown,
} from './shareCard';
import { getShareCardUpOrDown } from './upOrDown';

/** Somebody else's trade, from the feed. */
export interface SocialTradeShareInput {
  authorName: string;
  authorHandle?: string | null;
  authorAvatarUrl?: string | null;
  marketTitle: string;
  outcome: string;
  side?: string | null;
  /** What the author paid or got. */
  price?: number | null;
  currentPrice?: number | null;
  imageUrl?: string | null;
  productLabel?: string;
  tokenId?: string;
  /** In seconds. */
  timestamp?: number;
  sportsGameId?: string;
  /** "polymarket:fed-cuts". */
  predictionEventId?: string;
  sports?: ShareCardSports;
  route?: ShareRoute;
  shareUrl?: string;
  shareId?: string;
}

/** Nothing on it is private: everybody can read the post. */
export function createSocialTradeShareCard(
  input: SocialTradeShareInput,
  options?: ShareCardOptions,
): ShareCardModel {
  const { authorName, marketTitle, outcome, price, currentPrice, timestamp, predictionEventId } = input;
  const isSale = input.side?.toUpperCase() === 'SELL';
  const status = isSale ? 'Sold' : 'Bought';
  const entry = normalizePrice(price);
  const chance = normalizePrice(currentPrice);
  const from = formatKnownCents(price);
  const to = formatKnownCents(chance ?? entry);
  const priceReturn = getPriceReturn(entry, chance ?? entry);
  const isCall = isCallReturn(priceReturn);
  const atPrice = from ? ` at ${from}` : '';
  const tradedAt = [isSale ? 'Sold at' : 'Bought at', from] as const;
  const getFigure = (returnLabel: string): ShareCardFigure => {
    // The shares are gone: what the price did since is not the seller's.
    if (isSale) {
      return from ? { value: from, label: 'Sell price', tone: 'neutral' } : getOutcomeHero(outcome);
    }
    const multiple = formatPayoutMultiple(entry);
    if (!multiple) return getOutcomeHero(outcome);
    return isCall ? getPayoutHero(multiple) : getReturnHero(priceReturn, returnLabel);
  };
  const round = findRound(input, options);
  const card: ShareCardModel = {
    kind: 'social-trade',
    template: 'trade-receipt',
    username: input.authorHandle || authorName,
    avatarUrl: input.authorAvatarUrl || undefined,
    productLabel: input.productLabel || 'Social',
    headline: `${authorName}'s ${isCall ? 'call' : 'P&L'}`,
    title: marketTitle,
    subtitle: `Picked ${outcome}${atPrice}`,
    imageUrl: cleanSocialTradeImageUrl(input.imageUrl),
    hideAssetFallback: true,
    iconText: authorName,
    backgroundImage: getPredictionProfitShareBackground(),
    hero: getFigure('Live return'),
    movement: !isCall && from && to ? { from, to } : undefined,
    metrics: [],
    event: {
      entry: isSale || entry === undefined ? undefined : { price: entry, timestamp },
      outcome,
      tokenId: input.tokenId,
      capturedAt: new Date().toISOString(),
      chance,
      result: getFigure('Price return'),
      status,
      metrics: listMetrics(['Position', outcome], tradedAt, ['Current', formatKnownCents(currentPrice)]),
    },
    upOrDown: round && { ...round, entryPrice: entry, metrics: listMetrics(tradedAt, ['Current', to]) },
    sportsGameId: input.sportsGameId,
    predictionEventId,
    sports: input.sports,
    route: input.route,
    shareUrl: input.shareUrl,
    shareId: input.shareId,
    hideShareProof: true,
    messageTitle: `${authorName}'s Nuvra P&L`,
    messageBody: `${status} ${outcome}${atPrice} on Nuvra.`,
    hashtags: ['Nuvra', 'Predictions'],
  };
  return withFactoryOptions(card, options);
}

/** The link leads to the post, so the round is found by its event. */
function findRound(
  { marketTitle, outcome, route, predictionEventId }: SocialTradeShareInput,
  options?: ShareCardOptions,
): ShareCardUpOrDown | undefined {
  const round = getShareCardUpOrDown(marketTitle, outcome, options?.route ?? route);
  return round && { ...round, slug: round.slug ?? predictionEventId?.match(/^polymarket:(.+)$/)?.[1] };
}

/** Many games have the same picture of a ball, which says nothing about them. */
function cleanSocialTradeImageUrl(imageUrl: string | null | undefined): string | undefined {
  if (!imageUrl) return undefined;
  const words = decodeText(imageUrl).trim().toLowerCase().replace(/[_-]+/g, ' ');
  return words.includes('soccer ball') ? undefined : imageUrl;
}
