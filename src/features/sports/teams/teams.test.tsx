import { act, fireEvent, render, renderHook } from '@testing-library/react';
import type { SportsTeam } from '@/core/sports/hubGame';
import { hubGame } from '@/core/sports/hubGame.fixture';
import { SportsCrest } from '@/features/cards/teams/SportsCrest';
import { useSportsTeamColors } from '@/features/cards/teams/useSportsTeamColors';
import { darkTheme, lightTheme } from '@/ui/theme/theme';
import {
  formatCompactCount,
  getCompactPlayerName,
  getSportsOutcomeName,
  getTennisScoreSummary,
} from './outcomeNames';

let mockTheme = 'dark';
jest.mock('react-native-unistyles', () => {
  const unistyles = jest.requireActual('react-native-unistyles');
  return {
    ...unistyles,
    useUnistyles: () => ({ theme: require('@/ui/theme/theme')[`${mockTheme}Theme`] }),
  };
});

const team = (name: string, more: Partial<SportsTeam> = {}): SportsTeam => ({ id: name, name, ...more });

test.each([
  ['epl', 'Manchester United FC', 'Arsenal', ['Man United', 'Arsenal']],
  // "University" would stand for both.
  ['cbb', 'University of Kansas', 'University of Iowa', ['University of Kansas', 'University of Iowa']],
  ['atp', 'Juan Martin del Potro', 'Ada Stern', ['Potro', 'Stern']],
  ['wta', 'Serena Williams', ' Venus Williams ', ['Serena Williams', 'Venus Williams']],
])('in %s, %s and %s are called %j', (league, home, away, names) => {
  const game = hubGame({ league, homeTeam: team(home), awayTeam: team(away) });
  expect([game.homeTeam, game.awayTeam].map((side) => getSportsOutcomeName(game, side))).toEqual(names);
});

test('a player’s name, and large counts, are shortened', () => {
  expect(getCompactPlayerName('  Ronaldinho ')).toBe('Ronaldinho');
  expect([1250, 2_500_000, 999].map(formatCompactCount)).toEqual(['1.3K', '2.5M', '999']);
});

const sets = (...list: [number, number][]) => ({
  home: 0,
  away: 0,
  sets: list.map(([home, away]) => ({ home, away })),
});

test.each([
  [sets([6, 4], [3, 6], [5, 3]), [1, 1, expect.stringMatching(/5.*3/)]],
  [sets([7, 6], [6, 5]), [1, 0, expect.stringMatching(/6.*5/)]],
  [sets([6, 4], [6, 2]), [2, 0, null]],
])('the sets of %j are won by %j', (score, [home, away, currentSet]) => {
  expect(getTennisScoreSummary(score)).toEqual({ home, away, currentSet });
});

test('a score without sets has no summary', () => {
  expect([null, { home: 1, away: 0, kind: 'tennis' }].map(getTennisScoreSummary)).toEqual([null, null]);
});

test('a colour that would drown in the background gives way to the theme’s', () => {
  const { primary, error, secondaryText } = darkTheme.colors;
  const colorsOf = (home: SportsTeam, away: SportsTeam) =>
    renderHook(() => useSportsTeamColors({ homeTeam: home, awayTeam: away })).result.current;
  const navy = { color: '#0B1026' };
  expect(colorsOf(team('A', navy), team('B', navy))).toEqual({
    home: primary,
    away: error,
    draw: secondaryText,
  });
  expect(colorsOf(team('A', { color: '#FFD700' }), team('Argentina'))).toMatchObject({
    home: '#FFD700',
    away: '#5FC6F2',
  });
  mockTheme = 'light';
  expect(colorsOf(team('A', navy), team('B')).home).toBe('#0B1026');
  // Two reds could not be told apart.
  const reds = colorsOf(team('A', { color: '#D00000' }), team('B', { color: '#C8102E' }));
  expect(reds).toMatchObject({ home: '#D00000', away: lightTheme.colors.blue });
  mockTheme = 'dark';
});

test('letters stand in for a crest that is missing or fails, until the next one', () => {
  const { container, rerender } = render(<SportsCrest team={team('Arsenal')} />);
  expect(container).toHaveTextContent(/^Ars$/);
  const crest = (logo: string) =>
    rerender(<SportsCrest team={team('Arsenal', { abbreviation: ' afc', logo })} />);
  const picture = () => container.querySelector('img');
  crest(' gone.png ');
  act(() => void fireEvent.error(picture() as HTMLImageElement));
  expect(picture()).toBeNull();
  expect(container).toHaveTextContent(/^AFC$/);
  crest('new.png');
  expect(picture()).toBeInTheDocument();
});
