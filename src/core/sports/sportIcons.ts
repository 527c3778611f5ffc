/**
 * Turns the id of a sport or a league into an emoji: an exact key of this table wins, then the
 * first pattern that fits, then the trophy.
 */
export const SPORT_ICONS = {
  football: '🏈',
  basketball: '🏀',
  soccer: '⚽',
  baseball: '⚾',
  hockey: '🏒',
  tennis: '🎾',
  combat: '🥊',
  golf: '⛳',
  esports: '🎮',
  cricket: '🏏',
  rugby: '🏉',
  motorsport: '🏎\uFE0F',
  motorsports: '🏎\uFE0F',
  pickleball: '🏓',
  poker: '🃏',
  'table-tennis': '🏓',
  volleyball: '🏐',
  default: '🏆',
} as const;

type Sport = keyof typeof SPORT_ICONS;

/** What the ids of leagues tell of their sport. The first that fits counts. */
const CLUES: readonly (readonly [RegExp, string])[] = [
  [/soccer|futbol|premier|champions-league|uefa|laliga|serie-a|bundesliga|ligue-1/, SPORT_ICONS.soccer],
  [/football|^nfl$|^ncaa-football$/, SPORT_ICONS.football],
  [/basketball|euroleague|^w?nba$/, SPORT_ICONS.basketball],
  [/baseball|^mlb$/, SPORT_ICONS.baseball],
  [/hockey|^nhl$/, SPORT_ICONS.hockey],
  [/tennis|wta|atp|wtt/, SPORT_ICONS.tennis],
  [/cricket|^ipl$/, SPORT_ICONS.cricket],
  [/rugby/, SPORT_ICONS.rugby],
  [/mma|ufc|boxing|combat/, SPORT_ICONS.combat],
  [/f1|nascar|motorsport|formula/, SPORT_ICONS.motorsport],
  [/esports|counter-strike|cs2|dota|valorant|league-of-legends/, SPORT_ICONS.esports],
  [/golf/, SPORT_ICONS.golf],
  [/chess/, '♟'],
];

/** The emoji of a sport, or of the sport that a league plays. */
export function getSportIcon(key: string): string {
  // Both the keys and the patterns are in lower case, so " NFL " has to become "nfl" to fit.
  const name = key.trim().toLowerCase();
  // Own keys only, or "constructor" would return a function. Asking here first also gives
  // "table-tennis" its paddle; the clue for tennis would fit it too.
  if (Object.hasOwn(SPORT_ICONS, name)) return SPORT_ICONS[name as Sport];
  return CLUES.find(([clue]) => clue.test(name))?.[1] ?? SPORT_ICONS.default;
}
