import { formatCompactUsd } from '@/core/figures';
import { getCategoryDisplayName, getPlatformDisplayName } from '@/core/markets/texts/nameTexts';
import { TIME_LEFT_BADGE_WINDOW_MS } from '@/core/markets/texts/timeTexts';
import { formatShortDate } from '@/core/positions/positionTexts';
import { t } from '@/ui/language';
import type { PredictionDetail } from '../model/usePredictionDetail';
import type { MarketResult } from './chances/marketResult';
import type { MarketTitleBlockProps } from './MarketTitleBlock';

/** The lines around the market's question. */
export function describeTitle(
  detail: PredictionDetail,
  result: MarketResult,
): Pick<MarketTitleBlockProps, 'context' | 'meta' | 'badge'> {
  const { event, tags, category, platform, closesAt, noTrading, isPastEndDate } = detail;
  // Of all time, as in the facts further down.
  const volume = event?.volume;
  const day = formatShortDate(Date.parse(closesAt ?? ''));
  // A market that was decided early never reaches its end date.
  const end = isPastEndDate
    ? noTrading && t('hip4.overview.ended', 'Ended {{date}}', { date: day })
    : day && !noTrading && result.phase === 'open' && t('hip4.overview.ends', 'Ends {{date}}', { date: day });
  return {
    context: [...new Set([getCategoryDisplayName(tags, category), getPlatformDisplayName(platform)])].join(
      ' · ',
    ),
    meta: [volume && t('hip4.hero.volume', '{{volume}} volume', { volume: formatCompactUsd(volume) }), end]
      .filter(Boolean)
      .join(' · '),
    badge: getBadge(detail, result),
  };
}

function getBadge(
  { closesAt, closingText, isPaused, now }: PredictionDetail,
  { phase, lead, disputed }: MarketResult,
): MarketTitleBlockProps['badge'] {
  if (phase === 'resolved') {
    return { variant: 'success', label: t('prediction.discovery.status.resolved', 'Resolved') };
  }
  if (phase === 'resolving') {
    const pending = t('prediction.discovery.status.awaitingResolution', 'Pending');
    const proposed = lead ? t('market.badge.proposed', 'Proposed') : pending;
    return { variant: 'warning', label: disputed ? t('market.badge.disputed', 'Disputed') : proposed };
  }
  if (isPaused) return { variant: 'warning', label: t('social.market.paused', 'Trading paused') };
  const endsSoon = Date.parse(closesAt ?? '') - now <= TIME_LEFT_BADGE_WINDOW_MS;
  return endsSoon && closingText ? { variant: 'neutral', label: closingText } : undefined;
}
