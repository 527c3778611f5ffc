import { uniqueBy } from '@/core/assets/selector/selectorList';
import { useComboReadySports } from '../data/sportsQueries';
import type { ComboReadyItem } from '../data/sportsViews';
import { getSportsFixtureKey } from '../hub/hubList';
import { BackRow } from '../hub/pages/BackRow';
import type { useDiscoveryPresses } from '../hub/pages/useDiscoveryPresses';
import { useRefresh } from '../hub/pages/useSportsHub';
import { excludeRetiredComboReadyItems } from '../hub/retiredLeagues';
import { ComboReadySportsFeed } from './ComboReadySportsFeed';

interface ComboReadyPageProps {
  /** "all" for every sport. */
  sportId: string;
  isActive: boolean;
  contentTopInset: number;
  presses: ReturnType<typeof useDiscoveryPresses>;
  onBack: () => void;
}

/** Pages may overlap while the feed changes, and a game may come under two ids. */
const keyOf = (item: ComboReadyItem): string =>
  item.type === 'game' ? getSportsFixtureKey(item.game) : item.id;

/** What combos take of a sport, in place of the hub's other pages. */
export function ComboReadyPage({ sportId, isActive, contentTopInset, presses, onBack }: ComboReadyPageProps) {
  const { data, isPending, isError, isPaused, refetch, ...query } = useComboReadySports(sportId, isActive);
  const { refresh, isRefreshing } = useRefresh(refetch);
  const [first] = data?.pages ?? [];
  return (
    <ComboReadySportsFeed
      items={uniqueBy(excludeRetiredComboReadyItems(data?.pages.flatMap(({ items }) => items) ?? []), keyOf)}
      total={first?.total ?? 0}
      status={first?.status ?? ''}
      isLoading={isPending && !isPaused}
      isError={isError || isPaused}
      isRefreshing={isRefreshing}
      isFetchingNextPage={query.isFetchingNextPage}
      hasNextPage={query.hasNextPage}
      isScreenFocused={isActive}
      headerContent={<BackRow onPress={onBack} />}
      onGamePress={presses.onGamePress}
      onCatalogEventPress={({ slug, id }) => presses.openMarket(slug || id)}
      onQuickBet={presses.onQuickBet}
      onRefresh={refresh}
      onEndReached={() => void query.fetchNextPage()}
      contentTopInset={contentTopInset}
    />
  );
}
