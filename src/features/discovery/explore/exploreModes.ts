import type { PredictionFeedSource } from '@/core/markets/categories/feedSource';
import type { Translate } from '@/ui/language';

/** One way of looking at the markets. */
export interface PredictionExploreMode {
  slug: string;
  /** In English; screens show `getPredictionModeLabel`. */
  label: string;
  /** Absent for the personal feed, which is ranked for one person. */
  source?: PredictionFeedSource;
}

const systemMode = (slug: string, label: string, id: string): PredictionExploreMode => ({
  slug,
  label,
  source: { type: 'system', id },
});

export const PREDICTION_FOR_YOU_MODE: PredictionExploreMode = { slug: 'for-you', label: 'For You' };

export const PREDICTION_EXPLORE_MODES: readonly PredictionExploreMode[] = [
  systemMode('trending', 'Trending', 'popular'),
  systemMode('expiring-today', 'Ending', 'expiring-today'),
  systemMode('newest', 'New', 'newest'),
];

export function getPredictionExploreModes(isForYouAvailable: boolean): readonly PredictionExploreMode[] {
  return isForYouAvailable
    ? [PREDICTION_FOR_YOU_MODE, ...PREDICTION_EXPLORE_MODES]
    : PREDICTION_EXPLORE_MODES;
}

/** A mode's name in the person's language; none for a mode that this app does not know. */
export function getPredictionModeLabel({ slug }: PredictionExploreMode, t: Translate): string | undefined {
  switch (slug) {
    case 'for-you':
      return t('prediction.discovery.home.navigation.modes.forYou', 'For You');
    case 'trending':
      return t('prediction.discovery.home.navigation.modes.trending', 'Trending');
    case 'expiring-today':
      return t('prediction.discovery.home.navigation.modes.endingToday', 'Ending');
    case 'newest':
      return t('prediction.discovery.home.navigation.modes.newest', 'New');
    default:
      return undefined;
  }
}

/** A refresh behind content that is shown already is no initial loading. */
export const isPredictionExploreInitialLoading = (isPending: boolean, hasContent: boolean): boolean =>
  isPending && !hasContent;
