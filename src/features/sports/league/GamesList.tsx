import { FlashList, type FlashListProps } from '@shopify/flash-list';
import Animated from 'react-native-reanimated';
import { usePagePrices } from '@/core/sports/live/usePagePrices';
import { useSportsScoresWS } from '@/core/sports/live/useSportsScoresWS';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { focusRoom } from '@/ui/layout/focusRoom';
import { SportsHubContext } from '../hub/hubContext';
import { getItemType, keyExtractor, type SportsHubListItem } from '../hub/list/hubRows';
import { useDiscoveryPresses } from '../hub/pages/useDiscoveryPresses';
import { collectSportsListTokenIds } from '../markets/outcomeTokens';
import { useQuickBet } from './useQuickBet';

type Rows = FlashListProps<SportsHubListItem>;

interface GamesListProps
  extends Pick<
    Rows,
    | 'renderItem'
    | 'extraData'
    | 'onScroll'
    | 'ListHeaderComponent'
    | 'ListFooterComponent'
    | 'ListEmptyComponent'
    | 'testID'
  > {
  rows: readonly SportsHubListItem[];
  onRefresh: () => void;
  isRefreshing: boolean;
  /** What lies over the list's lower edge. */
  bottomInset: number;
}

const AnimatedList = Animated.createAnimatedComponent(FlashList<SportsHubListItem>);
const ignore = () => undefined;

/** The games of a screen above the tabs, with live scores and odds while it is looked at. */
export function GamesList({ rows, isRefreshing, bottomInset, ...list }: GamesListProps) {
  const isFocused = useIsScreenShown();
  const presses = useDiscoveryPresses();
  const onQuickBet = useQuickBet();
  useSportsScoresWS({ enabled: isFocused });
  usePagePrices(collectSportsListTokenIds(rows.filter((row) => 'game' in row)), isFocused);
  return (
    <SportsHubContext value={{ ...presses, onQuickBet, onLeaguePress: ignore }}>
      <AnimatedList
        {...list}
        data={rows}
        keyExtractor={keyExtractor}
        getItemType={getItemType}
        refreshing={isRefreshing}
        maintainVisibleContentPosition={FREE}
        showsVerticalScrollIndicator={false}
        overrideProps={{ style: focusRoom(0, bottomInset) }}
        contentContainerStyle={{ paddingBottom: bottomInset }}
      />
    </SportsHubContext>
  );
}

/** Another tab must not leave the list scrolled to where a row was. */
const FREE = { disabled: true };
