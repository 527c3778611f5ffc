import type { HubGame, SportsTeam } from '../hubGame';

export type TeamSide = 'home' | 'away';

/** Letters that are no accented ones, as feeds write them where they have no such letter. */
const PLAIN_LETTERS: Readonly<Partial<Record<string, string>>> = {
  ø: 'o',
  ł: 'l',
  đ: 'd',
  ð: 'd',
  ı: 'i',
  æ: 'ae',
  œ: 'oe',
  ß: 'ss',
  þ: 'th',
};

/**
 * A text as bare words: "Saint-Étienne" reads "saint etienne", "Bodø/Glimt" "bodo glimt", "O/U 2.5" "o u 2 5". Other
 * alphabets keep their letters.
 */
export const normalizeWords = (text: string | null | undefined): string =>
  (text ?? '')
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/[øłđðıæœßþ]/g, (letter) => PLAIN_LETTERS[letter] ?? letter)
    .replace(/[^\p{L}\p{M}\p{Nd}]+/gu, ' ')
    .trim();

/** Whether the words stand in the text, whole and side by side: "Dallas" does not contain "LA". */
export function containsWords(text: string | null | undefined, words: string | null | undefined): boolean {
  const wanted = normalizeWords(words);
  return wanted !== '' && ` ${normalizeWords(text)} `.includes(` ${wanted} `);
}

export const namesDraw = (text: string | null | undefined): boolean =>
  containsWords(text, 'draw') || containsWords(text, 'tie');

type Teams = Pick<HubGame, 'homeTeam' | 'awayTeam'>;

/** Finds each side by one of its texts and crosses out what it found; the longer text first. */
function take(text: string, teams: Teams, textOf: (team: SportsTeam) => string | undefined) {
  const wanted = [
    { side: 'home' as TeamSide, words: normalizeWords(textOf(teams.homeTeam)) },
    { side: 'away' as TeamSide, words: normalizeWords(textOf(teams.awayTeam)) },
  ].sort((one, other) => other.words.length - one.words.length);
  const found = new Set<TeamSide>();
  let rest = text;
  for (const { side, words } of wanted) {
    if (!containsWords(rest, words)) continue;
    found.add(side);
    rest = rest.replace(new RegExp(`(?<![^ ])${words}(?![^ ])`, 'g'), '/');
  }
  return { found: (['home', 'away'] as const).filter((side) => found.has(side)), rest };
}

/** The teams that the text names in full. "Dundee United" does not name Dundee. */
export const findFullNames = (text: string | null | undefined, teams: Teams): TeamSide[] =>
  take(normalizeWords(text), teams, ({ name }) => name).found;

/** The teams that the text names: those named in full come first, then those named by their abbreviation. */
export function findTeams(text: string | null | undefined, teams: Teams): TeamSide[] {
  const words = normalizeWords(text);
  // The answer "No" is not New Orleans.
  if (words === 'yes' || words === 'no') return [];
  const { found, rest } = take(words, teams, ({ name }) => name);
  const { found: shortened } = take(rest, teams, ({ abbreviation }) => abbreviation);
  return [...new Set([...found, ...shortened])];
}
