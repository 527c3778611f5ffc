/*
 * Pins down how teams, questions and outcome labels become colours and names. The tables of cases
 * go from a single team's colour, through opacity, to the palette of a whole game and the labels
 * of its markets. Fallbacks such as 'none' and 'neither' are no colours, so a result shows at once
 * whether anything was found.
 */
import { hubGame } from './hubGame.fixture';
import { NATIONAL_TEAM_ALIASES, NATIONAL_TEAM_COLORS } from './nationalTeams';
import {
  getGamePalette,
  getMoneylineOutcomeLabel,
  getOutcomeColorForLabel,
  getSportsTeamColor,
  getTeamAccentColor,
  toRgba,
} from './teamColors';

test('every known nation has a colour, also by its other names', () => {
  // The counts have to change with the tables. A name put under a second colour adds no key, so
  // the total would fall short.
  expect([NATIONAL_TEAM_COLORS, NATIONAL_TEAM_ALIASES].map((table) => Object.keys(table).length)).toEqual([
    65, 27,
  ]);
  // An alias is followed only once, so its target must itself be a key with a colour.
  for (const key of Object.values(NATIONAL_TEAM_ALIASES)) {
    expect(NATIONAL_TEAM_COLORS[key ?? '']).toMatch(/^#[0-9A-F]{6}$/);
  }
});

// "Côte d'Ivoire" is found only as a whole text, since splitting leaves "C", "te", "d" and
// "Ivoire". Arsenal's '#abc' is passed over because only the nation counts here.
test.each([
  [{ name: "Côte d'Ivoire" }, '#F97316'],
  [{ name: 'Ivory Coast' }, '#F97316'],
  [{ name: 'Elephants', logo: 'https://crests.test/teams/ivorycoast.png' }, '#F97316'],
  [{ name: 'Türkiye' }, '#EF4444'],
  [{ name: 'Turkey' }, '#EF4444'],
  [{ name: 'United States' }, '#2563EB'],
  [{ name: 'Bosnia & Herzegovina' }, '#2563EB'],
  [{ name: 'South Stars', abbreviation: 'RSA' }, '#2EBE69'],
  [{ name: 'Arsenal', color: '#abc' }, 'none'],
  [{ name: 'Constructor' }, 'none'],
  [{}, 'none'],
])('the national colour of %j is %s', (team, color) => {
  expect(getSportsTeamColor(team, 'none')).toBe(color);
});

// Brazil's green answers wherever the own colour is refused, so 'none' is never reached.
test.each([
  [' #aBc ', '#aBc'],
  ['#DB0007', '#DB0007'],
  ['DB0007', '#2EBE69'],
  ['#DB0007FF', '#2EBE69'],
  [undefined, '#2EBE69'],
])('a team’s own colour %p counts when it can be drawn', (color, accent) => {
  expect(getTeamAccentColor({ name: 'Brazil', color }, 'none')).toBe(accent);
});

// Doubling the digits of '#abc' gives aa, bb, cc, which is 170, 187, 204. A missing channel
// becomes 255, and an opacity already there is replaced.
test.each([
  ['#abc', 0.5, 'rgba(170, 187, 204, 0.5)'],
  ['RGB(1, 2)', 0.1, 'rgba(1, 2, 255, 0.1)'],
  ['rgba(1,2,3,0.9)', 0.34, 'rgba(1, 2, 3, 0.34)'],
  ['red', 0.1, 'red'],
  ['#12345678', 0.1, '#12345678'],
])('%s at %d is %s', (color, alpha, shown) => {
  expect(toRgba(color, alpha)).toBe(shown);
});

const game = (home: string, away: string, abbreviations: string[] = []) =>
  hubGame({
    homeTeam: { id: 1, name: home, abbreviation: abbreviations[0] },
    awayTeam: { id: 2, name: away, abbreviation: abbreviations[1] },
  });

/**
 * '#010203' reads as 1, 2, 3 in the rgba() tints.
 */
const colors = { primaryColor: '#010203', downColor: '#FF0000', secondaryTextColor: '#777777' };

test('a game takes its sides’ national colours, and the theme’s for clubs', () => {
  expect(getGamePalette(game('Arsenal', 'Spain'), undefined, undefined, colors)).toMatchObject({
    homeColor: '#010203',
    awayColor: '#EF4444',
    drawColor: '#777777',
    homeGlow: 'rgba(1, 2, 3, 0.24)',
    awayGlow: 'rgba(239, 68, 68, 0.2)',
  });
});

// "Will Dundee win?" has all of Dundee's name but half of Dundee United's, so the complete name
// wins. "Who wins?" fits neither team and falls back to the first outcome.
test.each([
  ['Will Arsenal beat Chelsea?', ['Arsenal', 'Chelsea'], 'Arsenal'],
  ['Will Chelsea beat Arsenal?', ['Arsenal', 'Chelsea'], 'Chelsea'],
  ['Will Chelsea win on Saturday?', ['Arsenal', 'Chelsea'], 'Chelsea'],
  ['Will Arsenal vs. Chelsea end in a draw?', ['Arsenal', 'Chelsea'], 'Draw'],
  ['Will Dundee United win?', ['Dundee', 'Dundee United'], 'Dundee United'],
  ['Will Dundee win?', ['Dundee', 'Dundee United'], 'Dundee'],
  ['Who wins?', ['Arsenal', 'Chelsea'], 'Yes'],
] as const)('"%s" is about %s: %s', (question, [home, away], label) => {
  expect(getMoneylineOutcomeLabel(game(home, away), { question, outcomes: ['Yes', 'No'] }, 'Draw')).toBe(
    label,
  );
});

// "LAX" is no word of either team; it counts as home only because it contains "LA".
test.each([
  ['Draw (LA vs Dallas)', 'draw'],
  ['LAX', 'home'],
  ['DAL', 'away'],
  // "Dallas" contains "LA".
  ['Dallas Mavericks', 'away'],
  ['Los Angeles Lakers or Dallas Mavericks', 'home'],
  ['Over 210.5', 'neither'],
  ['No', 'neither'],
])('the outcome "%s" has the colour of: %s', (label, side) => {
  // Each colour is the name of its side, so the answer tells which side was chosen.
  const palette = { homeColor: 'home', awayColor: 'away', drawColor: 'draw' };
  const lakers = game('Los Angeles Lakers', 'Dallas Mavericks', ['LA', 'DAL']);
  expect(getOutcomeColorForLabel(label, lakers, palette, 'neither')).toBe(side);
});
