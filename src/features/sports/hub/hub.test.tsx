import { fireEvent, screen } from '@testing-library/react';
import type { Read } from '@/core/query/readState';
import type { ComboReadyItem, SportEntry } from '@/core/sports/data/sportsViews';
import { hubGame } from '@/core/sports/hubGame.fixture';
import {
  excludeRetiredComboReadyItems,
  excludeRetiredSportsCatalog,
  excludeRetiredSportsEntities,
  excludeRetiredSportsGames,
} from '@/core/sports/retiredLeagues';
import { renderSettled } from '@/ui/controls/renderSettled';
import { fillHubList } from './pages/listState';
import { LiveSectionHeader, SportsEmptyState, UpcomingSectionHeader } from './sectionHeaders';

test('a section header says how much it holds, and may lead to all of it', async () => {
  const showAll = jest.fn();
  const { unmount } = await renderSettled(<LiveSectionHeader count={4} />);
  expect(screen.getByLabelText('4 live games')).toHaveTextContent('Live Games');
  expect(screen.queryByRole('button')).toBeNull();

  unmount();
  await renderSettled(<UpcomingSectionHeader count={1} onPress={showAll} />);
  fireEvent.click(screen.getByLabelText('1 upcoming game'));
  expect(showAll).not.toHaveBeenCalled();
  fireEvent.click(screen.getByRole('button', { name: 'See all upcoming games' }));
  expect(showAll).toHaveBeenCalledTimes(1);
});

test('a sport without games says what an empty list of upcoming games says', async () => {
  const textOf = async (variant: 'sport' | 'upcoming' | 'live') => {
    const { container, unmount } = await renderSettled(<SportsEmptyState variant={variant} />);
    const text = container.textContent;
    unmount();
    return text;
  };
  expect(await textOf('sport')).toBe(await textOf('upcoming'));
  expect(await textOf('sport')).not.toBe(await textOf('live'));
});

test('without games, a page waits for all that may bring some before it says that there are none', () => {
  const none = [{ type: 'empty_state', variant: 'following' }] as const;
  const [read, pending, failed] = [
    { data: true, isError: false },
    { data: undefined, isError: false },
    { data: undefined, isError: true },
  ] satisfies [Read, Read, Read];
  const shown = (...reads: Read[]) => fillHubList(none, reads).map(({ type }) => type);
  expect(shown(read, pending)).toEqual(['loading_skeleton']);
  expect(shown(read, failed)).toEqual(['page_error']);
  expect(shown(read, read)).toEqual(['empty_state']);
  // Before anybody has looked at it, it asks for nothing.
  const unasked = { ...pending, isEnabled: false };
  expect(fillHubList(undefined, [unasked])).toEqual([expect.objectContaining({ type: 'loading_skeleton' })]);
});

test('a retired league is left out everywhere, and a list without one stays the same list', () => {
  const [game, retired] = [hubGame(), hubGame({ league: ' FIFWC ' })];
  const games = [game];
  expect(excludeRetiredSportsGames(games)).toBe(games);
  expect(excludeRetiredSportsGames([retired, game])).toEqual([game]);

  const [soccer, tennis]: SportEntry[] = [
    { id: 'soccer', name: 'Soccer', leagues: ['epl', 'fifwc'] },
    { id: 'tennis', name: 'Tennis', leagues: ['atp'] },
  ];
  const sports = [soccer, tennis] as SportEntry[];
  const kept = excludeRetiredSportsCatalog(sports);
  expect(kept).toEqual([{ ...soccer, leagues: ['epl'] }, tennis]);
  expect(kept[1]).toBe(tennis);
  expect(excludeRetiredSportsCatalog(kept)).toBe(kept);
  expect(excludeRetiredSportsEntities([{ id: 'fifwc' }, { id: 'epl' }])).toEqual([{ id: 'epl' }]);

  const event = { id: 'e', title: 'Winner', markets: [] };
  const items: ComboReadyItem[] = [
    { type: 'game', id: '1', game: retired },
    { type: 'game', id: '2', game },
    { type: 'catalog-event', id: '3', event: { ...event, leagueId: 'fifwc' } },
    { type: 'catalog-event', id: '4', event },
  ];
  expect(excludeRetiredComboReadyItems(items).map(({ id }) => id)).toEqual(['2', '4']);
});
