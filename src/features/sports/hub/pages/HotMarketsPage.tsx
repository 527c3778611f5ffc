import { buildSportsHubList } from '../hubList';
import { SportsHubContent, type SportsHubContentProps } from '../SportsHubContent';
import { BackRow } from './BackRow';
import type { SportsHubData } from './hubData';
import { LOADING, PAGE_ERROR } from './SportsModePage';

interface HotMarketsPageProps extends Omit<SportsHubContentProps, 'items' | 'header'> {
  hub: SportsHubData | undefined;
  hasFailed: boolean;
  onBack: () => void;
}

/** The events of all sports that most is traded on. */
export function HotMarketsPage({ hub, hasFailed, onBack, ...list }: HotMarketsPageProps) {
  const items = hub
    ? buildSportsHubList({
        ...hub,
        activeTab: 'hot',
        competitiveGames: [],
        favoriteLeagueIds: [],
        onToggleFavoriteLeague: () => undefined,
        isLoading: false,
      })
    : [hasFailed ? PAGE_ERROR : LOADING];
  return <SportsHubContent {...list} items={items} header={<BackRow onPress={onBack} />} />;
}
