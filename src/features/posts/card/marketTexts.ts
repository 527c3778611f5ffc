import { formatCount, formatPriceCentsWhole } from '@/core/figures';
import { clamp } from '@/core/markets/numbers';
import type { SocialPost } from '@/core/social/records/postRecords';
import { getVisibleTradeSize } from '@/core/social/records/tradeSize';
import { t } from '@/ui/language';
import { getSocialPostStatusLabel, isThesis } from '../postModel';

/** The words and figures on a post's market card. Probabilities are of the side that the author traded. */

export type OutcomeResult = 'resolved' | 'won' | 'lost' | null;

export interface MarketFigures {
  post: SocialPost;
  /** What the author paid or got. */
  entryProbability: number | null;
  currentProbability?: number | null;
  currentPriceLoading: boolean;
  outcomeResult: OutcomeResult;
}

export const isContextOnly = ({ thesisType }: Pick<SocialPost, 'thesisType'>): boolean =>
  thesisType === 'context_only';
export const isSale = ({ tradeRef }: Pick<SocialPost, 'tradeRef'>): boolean => tradeRef?.action === 'SELL';

const LEANINGS = { leaning_yes: 'YES', leaning_no: 'NO', context_only: undefined } as const;

/** The side that the author traded, or towards which a thesis leans. */
export const getCalledSide = ({
  tradeRef,
  tradeCard,
  thesisType,
}: Pick<SocialPost, 'tradeRef' | 'tradeCard' | 'thesisType'>): 'YES' | 'NO' | undefined =>
  tradeRef?.side ?? tradeCard?.side ?? (thesisType && LEANINGS[thesisType]);

/** Whether the author has taken a side: by a trade, or by a thesis, which need not show any. */
export const isCall = (post: SocialPost): boolean =>
  !isContextOnly(post) && (post.tradeCard !== null || (isThesis(post) && getCalledSide(post) !== undefined));

/** A decided outcome is worth all or nothing, whatever the last price was. */
export function getPriceOfNow(result: OutcomeResult, current: number | null | undefined): number | null {
  if (result === 'won') return 1;
  if (result === 'lost') return 0;
  return typeof current === 'number' && Number.isFinite(current) ? clamp(current, 0, 1) : null;
}

export function getCurrentPriceText(figures: MarketFigures): string {
  const { post, outcomeResult, currentProbability, currentPriceLoading } = figures;
  const price = getPriceOfNow(outcomeResult, currentProbability);
  if (price !== null) return t('social.market.now', 'Now {{price}}', { price: formatPriceCentsWhole(price) });
  if (currentPriceLoading) return t('social.market.priceLoading', 'Loading current price…');
  if (post.marketRef.isTradable !== false) {
    return t('social.market.priceUnavailable', 'Current price unavailable');
  }
  return getSocialPostStatusLabel(post) ?? t('social.market.untradable', 'Trading unavailable');
}

export function getEntryText(post: SocialPost, entryProbability: number): string {
  const price = formatPriceCentsWhole(entryProbability);
  if (isThesis(post)) return t('social.market.snapshotAt', 'Snapshot {{price}}', { price });
  if (isSale(post)) return t('social.market.exitAt', 'Exit {{price}}', { price });
  return t('social.market.entryAt', 'Entry {{price}}', { price });
}

function getEntryHeading(post: SocialPost): string {
  if (isThesis(post)) return t('social.market.thesis', 'THESIS');
  return isSale(post) ? t('social.market.exit', 'EXIT') : t('social.market.entry', 'ENTRY');
}

/** The position that the author attached to a thesis, as openly as they wanted it. */
function getAttachedSize({ positionAttachment }: SocialPost): string | undefined {
  if (!positionAttachment) return undefined;
  const { sizeVisibility, exactSizeUsd, sizeBucket } = positionAttachment;
  const isExact = sizeVisibility === 'exact' && exactSizeUsd !== undefined;
  if (isExact) return getVisibleTradeSize(positionAttachment);
  return sizeBucket === 'Hidden' ? t('social.size.hidden', 'Hidden') : sizeBucket;
}

interface MarketTerm {
  heading: string;
  value: string;
  lines?: number;
}

export function getMarketTerms(figures: MarketFigures): MarketTerm[] {
  const { post, entryProbability } = figures;
  const second = isThesis(post)
    ? {
        heading: t('social.market.position', 'Position'),
        value: getAttachedSize(post) ?? t('social.market.notAttached', 'Not attached'),
        lines: 1,
      }
    : { heading: t('social.market.current', 'CURRENT'), value: getCurrentPriceText(figures) };
  return [
    {
      heading: getEntryHeading(post),
      value: entryProbability === null ? '' : getEntryText(post, entryProbability),
    },
    second,
    { heading: t('social.market.tails', 'TAILS'), value: formatCount(post.metrics.tails) },
  ];
}

export function getResultWord(result: Exclude<OutcomeResult, null>): string {
  if (result === 'won') return t('social.market.won', 'Won');
  return result === 'lost' ? t('social.market.lost', 'Lost') : t('social.market.resolved', 'Resolved');
}

export function getVenueLabel({ marketRef: { category, platform } }: Pick<SocialPost, 'marketRef'>): string {
  return category?.trim() || platform.toUpperCase();
}

/** The whole market card in one sentence after another, for those who hear it. */
export function getSocialFeedMarketAccessibilityLabel({
  statusLabel,
  ...figures
}: MarketFigures & { statusLabel: string | null }): string {
  const { post } = figures;
  const { tails } = post.metrics;
  const details = isContextOnly(post)
    ? [t('social.market.contextSpoken', 'Context only. Shared for context, not scored as a call')]
    : describeTrade(figures);
  return [
    post.marketRef.title,
    ...details,
    post.marketRef.platform,
    statusLabel,
    tails !== null &&
      tails > 0 &&
      t('social.market.tailsSpoken', '{{tails}} tails', { tails: String(tails) }),
  ]
    .filter(Boolean)
    .join('. ');
}

function describeTrade(figures: MarketFigures): (string | null)[] {
  const { post, entryProbability, outcomeResult } = figures;
  const { tradeCard } = post;
  if (!tradeCard) return [];
  const outcome = tradeCard.outcomeLabel;
  return [
    isThesis(post)
      ? t('social.post.leaning', 'Leaning {{outcome}}', { outcome })
      : isSale(post)
        ? t('social.market.soldSpoken', 'Sold {{outcome}}', { outcome })
        : t('social.market.boughtSpoken', 'Bought {{outcome}}', { outcome }),
    isThesis(post)
      ? null
      : t('social.market.amountSpoken', 'Amount {{amount}}', { amount: getVisibleTradeSize(tradeCard) }),
    entryProbability === null ? null : getEntryText(post, entryProbability),
    getCurrentPriceText(figures),
    isThesis(post)
      ? t('social.market.positionSpoken', 'Position {{size}}', {
          size: getAttachedSize(post) ?? t('social.market.notAttachedSpoken', 'not attached'),
        })
      : null,
    // A sale is no bet on the result.
    outcomeResult && getResultWord(isSale(post) ? 'resolved' : outcomeResult),
  ];
}
