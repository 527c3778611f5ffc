import { View } from 'react-native';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { shareMarketSignal } from '@/features/share/present/shareCards';
import { useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { type Translate, useTranslation } from '@/ui/language';
import { MenuView } from '@/ui/menu/MenuView';
import type { MenuAction } from '@/ui/menu/menuActions';
import { type SelectedSportsBook, selectedSportsBook } from '../../esports/selectedBook';
import { useSportsFavoritesStore } from '../../favorites';
import type { SportsSide } from '../../markets/outcomeTokens';
import { GameHeaderIcon } from '../GameHeaderGlyph';
import { describeSharedGame } from './shareGame';
import { useAskAboutGame } from './useAskAboutGame';

type Teams = Pick<HubGame, 'homeTeam' | 'awayTeam'>;

/** What can be done with a game besides trading it. */
export function getGameOptions(
  { homeTeam, awayTeam }: Teams,
  { canAsk, hasBook }: { canAsk: boolean; hasBook: boolean },
  followedIds: readonly string[],
  t: Translate,
): MenuAction[] {
  const teams = [homeTeam, awayTeam].map(({ id, name }) => ({
    id: `team:${id}`,
    title: followedIds.includes(String(id))
      ? t('sports.league.unfollow', 'Unfollow {{name}}', { name })
      : t('sports.league.follow', 'Follow {{name}}', { name }),
  }));
  const more: MenuAction[] = [
    { id: 'teams', title: t('sports.gameDay.followTeams', 'Follow teams'), subactions: teams },
  ];
  if (hasBook) more.unshift({ id: 'book', title: t('sports.gameDay.orderBook', 'Order book') });
  if (canAsk) more.unshift({ id: 'ask', title: t('askNuvra.askAboutGame', 'Ask about this game') });
  return [
    { id: 'share', title: t('sports.gameDay.share', 'Share game') },
    { id: 'orders', title: t('sports.gameCenter.orders', 'Orders') },
    { id: 'more', title: t('sports.gameDay.moreOptions', 'More options'), subactions: more },
  ];
}

interface GameOptionsMenuProps {
  game: HubGame;
  /** Whose order book is offered, and of which side. */
  market: SportsMarket | undefined;
  side: SportsSide;
}

export function GameOptionsMenu({ game, market, side }: GameOptionsMenuProps) {
  const { t } = useTranslation();
  const { push } = useSimpleNavigationGuard();
  const { favoriteTeamIds, toggleTeam } = useSportsFavoritesStore();
  const ask = useAskAboutGame(game);
  const book = selectedSportsBook(game, market, side);
  const title = t('sports.gameDay.options', 'Game options');

  function choose(id: string) {
    if (id === 'share') void shareMarketSignal(describeSharedGame(game));
    else if (id === 'orders') push('/prediction/positions?tab=orders');
    else if (id === 'ask') ask?.();
    else if (id === 'book') openBook(book);
    else if (id.startsWith('team:')) toggleTeam(id.slice('team:'.length));
  }
  return (
    <MenuView
      title={title}
      actions={getGameOptions(
        game,
        { canAsk: ask !== undefined, hasBook: book !== null },
        favoriteTeamIds,
        t,
      )}
      onPressAction={({ nativeEvent }) => choose(nativeEvent.event)}
      testID="sports.game.options"
    >
      <View
        accessible
        accessibilityRole="button"
        accessibilityLabel={title}
        testID="sports.game.options.trigger"
      >
        <GameHeaderIcon kind="options" />
      </View>
    </MenuView>
  );
}

function openBook(book: SelectedSportsBook | null) {
  if (book) void presentSheet(SHEET_IDS.SPORTS_MARKET_DEPTH, book).catch(() => undefined);
}
