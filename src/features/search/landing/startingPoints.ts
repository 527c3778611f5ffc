import type { Translate } from '@/ui/language';
import type { PredictionSmartSearchScope } from '../searchRoutes';

/**
 * Where each of them looks. They stand under every scope, and most find nothing in another one: there are no live
 * rounds among the markets.
 */
const SCOPES = new Map<string, PredictionSmartSearchScope>([
  ['live now', 'all'],
  ['top volume', 'all'],
  ['up or down live', 'up_or_down'],
  ['my picks', 'my_positions'],
]);

/** Where the search for these words looks, if they are one of the starting points. */
export const getStartingScope = (value: string): PredictionSmartSearchScope | undefined => SCOPES.get(value);

/** Searches to begin with. Their words are for the backend, and stay English. */
export const getStartingPoints = (t: Translate) =>
  [
    {
      value: 'live now',
      icon: { name: 'radio-outline' },
      title: t('prediction.search.liveNow', 'Live now'),
      subtitle: t('prediction.search.liveNowAbout', 'Games and markets moving now'),
    },
    {
      value: 'top volume',
      icon: { name: 'bar-chart-outline' },
      title: t('prediction.search.topVolume', 'Top volume'),
      subtitle: t('prediction.search.topVolumeAbout', 'Most traded open markets'),
    },
    {
      value: 'up or down live',
      icon: { name: 'timer-outline' },
      title: t('prediction.search.liveRounds', 'Live rounds'),
      subtitle: t('prediction.search.liveRoundsAbout', 'Up or Down markets settling in minutes'),
    },
    {
      value: 'my picks',
      icon: { family: 'MaterialCommunityIcons', name: 'bookmark-check-outline' },
      title: t('prediction.search.myPicks', 'My picks'),
      subtitle: t('prediction.search.myPicksAbout', 'Positions and watched markets'),
    },
  ] as const;
