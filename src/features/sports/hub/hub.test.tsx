import { fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import type { ComboReadyItem, SportEntry } from '../data/sportsViews';
import { hubGame } from '../hubGame.fixture';
import {
  excludeRetiredComboReadyItems,
  excludeRetiredSportsCatalog,
  excludeRetiredSportsEntities,
  excludeRetiredSportsGames,
} from './retiredLeagues';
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
