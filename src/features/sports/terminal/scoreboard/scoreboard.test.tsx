import { fireEvent, screen } from '@testing-library/react';
import type { HubGame, SportsSetScore, SportsTeam } from '@/core/sports/hubGame';
import { hubGame } from '@/core/sports/hubGame.fixture';
import { renderSettled } from '@/ui/controls/renderSettled';
import { GameHeaderIconButton } from '../GameHeaderGlyph';
import { GameMiniScore } from '../GameMiniScore';
import { GameScoreboardHeader, type GameScoreboardHeaderProps } from '../GameScoreboardHeader';
import { TennisSetScoreboard, type TennisSetScoreboardProps } from '../TennisSetScoreboard';

const score = { home: 2, away: 1 };
const kickoff = expect.stringMatching(/^Tomorrow \d/);

test.each<[string, Partial<HubGame>, unknown]>([
  ['live', { live: true, period: '2H - 67:12', league: 'epl', score }, '2 – 167:12'],
  ['live, by its period', { live: true, period: 'q3', score }, '2 – 13rd Quarter'],
  ['live without a score', { live: true }, 'LIVE'],
  ['over', { period: 'Final', score }, '2 – 1'],
  ['over, but still flagged', { live: true, period: 'Final', score }, '2 – 1Final'],
  ['over without a score', { period: 'FT' }, 'Final'],
  ['tennis', { live: true, period: 's2', score: { ...score, kind: 'tennis' } }, 'LIVESet 2'],
  ['to come', { score }, kickoff],
  ['postponed', { period: 'Postponed' }, kickoff],
])('the small score of a game that is %s', async (_, changes, text) => {
  await renderSettled(<GameMiniScore game={hubGame(changes)} />);
  expect(screen.getByTestId('sports.game.miniScore').textContent).toEqual(text);
});

test('a saved game is told to a screen reader', async () => {
  const onPress = jest.fn();
  const button = (selected: boolean) => (
    <GameHeaderIconButton kind="bookmark" label="Save game" selected={selected} onPress={onPress} />
  );
  const { rerender } = await renderSettled(button(false));
  const shown = screen.getByRole('button', { name: 'Save game' });
  expect(shown).not.toHaveAttribute('aria-pressed');
  rerender(button(true));
  expect(shown).toHaveAttribute('aria-pressed', 'true');
  fireEvent.click(shown);
  expect(onPress).toHaveBeenCalledTimes(1);
});

async function showHeader(changes: Partial<HubGame>, props: Partial<GameScoreboardHeaderProps> = {}) {
  const none = () => undefined;
  await renderSettled(
    <GameScoreboardHeader
      game={hubGame(changes)}
      isScoreFeedConnected
      onBackPress={none}
      onBookmarksPress={none}
      hasBookmarks={false}
      homeTeamFollowed={false}
      awayTeamFollowed={false}
      chartInterval="1d"
      allConditionIds={[]}
      showMarketContext={false}
      {...props}
    />,
  );
}
const text = (id: string) => screen.queryByTestId(`sports.scoreboard.${id}`)?.textContent;

test('the scoreboard says how a live game stands, and when that may be old', async () => {
  await showHeader(
    { live: true, period: 'q4 - 5:32', score: { home: 102, away: 99 } },
    { isScoreFeedConnected: false },
  );
  expect(screen.getByLabelText('Los Angeles Lakers 102, Boston Celtics 99')).toHaveTextContent('102–99');
  expect(text('status')).toBe('LIVE4th Quarter · 5:32');
  expect(screen.getByText(/The score may be behind/)).toBeVisible();
  // What has no handler yet is not offered.
  expect([text('talk'), text('ask')]).toEqual([undefined, undefined]);
});

test('before a game the scoreboard counts down to it', async () => {
  await showHeader({ gameTime: new Date(Date.now() + 2 * 3_600_000 + 90_000).toISOString() });
  expect(screen.getByText('2h 1m')).toBeVisible();
  expect(text('score')).toBeUndefined();
});

test.each<[Partial<SportsTeam>, string]>([
  [{ abbreviation: ' ars', logo: ' ' }, 'ARSArsenal'],
  [{ abbreviation: ' ', record: ' 3-1 ' }, 'Arsenal FCArsenal3-1'],
])('a team with %j reads "%s"', async (changes, shown) => {
  await showHeader({ homeTeam: { id: 1, name: 'Arsenal FC', ...changes } });
  expect(screen.getAllByTestId('sports.scoreboard.team')[0]?.textContent).toBe(shown);
});

const sets: readonly SportsSetScore[] = [
  { home: 7, away: 6, homeTiebreak: 7, awayTiebreak: 5 },
  { home: 3, away: 6 },
  { home: 1, away: 0 },
];
const players = {
  home: { name: 'Ada Stern' },
  away: { name: 'Mia Koval' },
  homeFollowed: true,
  awayFollowed: false,
  onToggleHome: jest.fn(),
};
const tennis = (props: Partial<TennisSetScoreboardProps>) =>
  renderSettled(<TennisSetScoreboard score={{ home: 1, away: 1, sets }} {...props} />);

test('tennis players have a row each, and the set in play counts for neither', async () => {
  await tennis({ players, activeSet: 3 });
  expect(screen.getByTestId('sports.game.tennisTable')).toHaveTextContent(
    /^Sets 1–1123Ada Stern.7731Mia Koval6560$/,
  );
  expect(screen.getByLabelText('Ada Stern. Set 1: 7, tiebreak 7. Set 2: 3. Set 3: 1')).toBeVisible();
  expect(screen.getAllByLabelText(/current/)).toHaveLength(1);
  expect(screen.getByLabelText('Set 3, current')).toHaveTextContent('3');
  fireEvent.click(screen.getByRole('button', { name: 'Unfollow Ada Stern' }));
  expect(players.onToggleHome).toHaveBeenCalledTimes(1);
  expect(screen.getAllByRole('button')).toHaveLength(1);
});

test('without players the sets stand alone, without sets the feed’s own text', async () => {
  const { unmount } = await tennis({});
  expect(screen.getByLabelText('Set 1, 7-6(5). Set 2, 3-6. Set 3, 1-0')).toHaveTextContent('17-6(5)23-631-0');
  unmount();
  const bare = { home: 1, away: 0, kind: 'tennis' };
  const { rerender } = await tennis({ players, score: { ...bare, sets: [], raw: '6-4, 2-1' } });
  expect(screen.getByTestId('sports.game.tennisScore')).toHaveTextContent('6-4, 2-1');
  rerender(<TennisSetScoreboard score={{ ...bare, raw: '' }} />);
  expect(screen.getByTestId('sports.game.tennisScore')).toHaveTextContent('1-0');
});
