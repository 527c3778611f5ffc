import { uniqueBy } from '@/core/assets/selector/selectorList';
import { useComboReadySports } from '@/core/sports/data/sportsQueries';
import type { ComboReadyItem } from '@/core/sports/data/sportsViews';
import { isOver } from '@/core/sports/gameState';
import { excludeRetiredComboReadyItems } from '@/core/sports/retiredLeagues';
import { useNextPages } from '@/ui/lists/useNextPages';
import { getSportsFixtureKey } from '../hub/hubList';
import { BackRow } from '../hub/pages/BackRow';
import { SavedCopyHeader } from '../hub/pages/SavedCopyHeader';
import type { useDiscoveryPresses } from '../hub/pages/useDiscoveryPresses';
import { useRefresh } from '../hub/pages/useSportsHub';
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

/** Live scores may have ended a game since the feed was made. */
const canBePicked = (item: ComboReadyItem): boolean => item.type !== 'game' || !isOver(item.game);

/** What combos take of a sport, in place of the hub's other pages. */
export function ComboReadyPage({ sportId, isActive, contentTopInset, presses, onBack }: ComboReadyPageProps) {
  const { data, isPending, isError, refetch, ...query } = useComboReadySports(sportId, isActive);
  const { refresh, isRefreshing } = useRefresh(refetch);
  const [first] = data?.pages ?? [];
  const items = uniqueBy(
    excludeRetiredComboReadyItems(data?.pages.flatMap((page) => page.items) ?? []).filter(canBePicked),
    keyOf,
  );
  const loadMore = useNextPages({ ...query, isError }, items.length, isActive);
  return (
    <ComboReadySportsFeed
      items={items}
      total={first?.total ?? 0}
      status={first?.status ?? ''}
      // A page of retired leagues alone shows nothing, and the next one is on its way.
      isLoading={isPending || query.isFetchingNextPage}
      isError={isError}
      isRefreshing={isRefreshing}
      isFetchingNextPage={query.isFetchingNextPage}
      hasNextPage={query.hasNextPage}
      hasFailedToGoOn={query.isFetchNextPageError}
      isScreenFocused={isActive}
      headerContent={
        <>
          <BackRow onPress={onBack} />
          <SavedCopyHeader data={data} />
        </>
      }
      onGamePress={presses.onGamePress}
      onCatalogEventPress={({ slug, id }) => presses.openMarket(slug || id)}
      onQuickBet={presses.onQuickBet}
      onRefresh={refresh}
      onEndReached={loadMore}
      contentTopInset={contentTopInset}
    />
  );
}
