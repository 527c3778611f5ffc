import { act, fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { SkeletonCell } from '../LiveGameCardSkeleton';
import { keyExtractor, type SportsHubListItem } from '../list/hubRows';
import { DiscoverySectionHeader } from './DiscoverySectionHeader';
import { LeagueFilterBar } from './LeagueFilterBar';

test('a league is chosen by a press; its bookmark and a long press follow it', async () => {
  const [onLeaguePress, onToggleFavoriteLeague] = [jest.fn(), jest.fn()];
  await renderSettled(
    <LeagueFilterBar
      leagues={['epl', 'nba']}
      selectedLeague="nba"
      leagueData={[]}
      favoriteLeagueIds={['nba']}
      {...{ onLeaguePress, onToggleFavoriteLeague }}
    />,
  );
  const league = screen.getByRole('button', { name: 'Premier League' });
  fireEvent.click(league);
  expect(onLeaguePress).toHaveBeenCalledWith('epl');
  fireEvent.click(screen.getByRole('button', { name: 'Remove NBA from watchlist' }));
  expect(onToggleFavoriteLeague).toHaveBeenLastCalledWith('nba');

  fireEvent.mouseDown(league);
  await act(() => new Promise((resolve) => setTimeout(resolve, 700)));
  fireEvent.mouseUp(league);
  fireEvent.click(league);
  expect(onToggleFavoriteLeague).toHaveBeenLastCalledWith('epl');
  expect(onLeaguePress).toHaveBeenCalledTimes(1);
});

test('a section that leads to all of it does not count', async () => {
  const { rerender } = await renderSettled(<DiscoverySectionHeader title="Hot" count={4} />);
  expect(screen.getByText('4')).toBeInTheDocument();
  const showAll = jest.fn();
  rerender(<DiscoverySectionHeader title="Hot" count={4} realtime onPress={showAll} />);
  expect(screen.queryByText('4')).toBeNull();
  expect(screen.getByText('Live prices')).toBeInTheDocument();
  fireEvent.click(screen.getByRole('button', { name: 'See all Hot' }));
  expect(showAll).toHaveBeenCalledTimes(1);
});

test('as many cards are announced as asked for', async () => {
  const { rerender } = await renderSettled(<SkeletonCell count={3} />);
  expect(screen.getAllByLabelText('Loading game')).toHaveLength(3);
  rerender(<SkeletonCell count={0} />);
  expect(screen.queryByLabelText('Loading game')).toBeNull();
});

test.each([
  [{ type: 'empty_state', variant: 'following' }, 'empty-following'],
  [{ type: 'starting_soon_game', game: { gameId: '7' } }, 'starting-soon-game-7'],
  [{ type: 'upcoming_time_header', groupKey: '2026-03-07' }, 'upcoming-time-2026-03-07'],
  [{ type: 'today_soccer_section_header', count: 2 }, 'today-soccer-section-header'],
  [{ type: 'new' }, 'item-7'],
])('the row %j keeps the key %s', (row, key) => {
  expect(keyExtractor(row as unknown as SportsHubListItem, 7)).toBe(key);
});
