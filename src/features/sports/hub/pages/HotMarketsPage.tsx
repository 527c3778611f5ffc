import { View } from 'react-native';
import type { Read } from '@/core/query/readState';
import { buildSportsHubList } from '../hubList';
import { SportsHubContent, type SportsHubContentProps } from '../SportsHubContent';
import { BackRow } from './BackRow';
import type { SportsHubData } from './hubData';
import { fillHubList, hasRefreshFailed } from './listState';
import { SavedCopyHeader } from './SavedCopyHeader';

interface HotMarketsPageProps extends Omit<SportsHubContentProps, 'items' | 'header'> {
  hub: SportsHubData | undefined;
  reads: readonly Read[];
  /** What the page was made of: it may be the device's copy. */
  source: unknown;
  onBack: () => void;
}

/** The events of all sports that most is traded on. */
export function HotMarketsPage({ hub, reads, source, onBack, ...list }: HotMarketsPageProps) {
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
    <SportsHubContent
      {...list}
      items={fillHubList(rows, reads)}
      header={
        <View>
          <BackRow onPress={onBack} />
          <SavedCopyHeader data={source} onRetry={hasRefreshFailed(reads) ? list.onRefresh : undefined} />
        </View>
      }
    />
  );
}
