import type { Read } from '@/core/query/readState';
import { buildSportsHubList } from '../hubList';
import { SportsHubContent, type SportsHubContentProps } from '../SportsHubContent';
import { BackRow } from './BackRow';
import type { SportsHubData } from './hubData';
import { fillHubList } from './listState';

interface HotMarketsPageProps extends Omit<SportsHubContentProps, 'items' | 'header'> {
  hub: SportsHubData | undefined;
  reads: readonly Read[];
  onBack: () => void;
}

/** The events of all sports that most is traded on. */
export function HotMarketsPage({ hub, reads, onBack, ...list }: HotMarketsPageProps) {
  const rows =
    hub &&
    buildSportsHubList({
      ...hub,
      activeTab: 'hot',
      competitiveGames: [],
      favoriteLeagueIds: [],
      onToggleFavoriteLeague: () => undefined,
      isLoading: false,
    });
  return (
    <SportsHubContent {...list} items={fillHubList(rows, reads)} header={<BackRow onPress={onBack} />} />
  );
}
