import type { Translate } from '@/ui/language';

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
