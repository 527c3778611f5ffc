import { containsWords, normalizeWords } from '@/core/words';
import type { HubGame, SportsTeam } from './hubGame';

export type TeamSide = 'home' | 'away';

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
    // Older versions of Safari can't look behind a match.
    rest = rest.replace(new RegExp(`(^| )${words}(?![^ ])`, 'g'), '$1/');
  }
  return { found: (['home', 'away'] as const).filter((side) => found.has(side)), rest };
}

/** The teams that the text names in full. "Dundee United" does not name Dundee. */
export const findFullNames = (text: string | null | undefined, teams: Teams): TeamSide[] =>
  take(normalizeWords(text), teams, ({ name }) => name).found;

/** Stand in many names and tell no team from another. */
const COMMON_WORDS = new Set(
  'fc cf cfc sc afc ac as cd ud sd ad rcd sad club the of de di da del and'.split(' '),
);

export const wordsOf = (text: string | undefined): string[] =>
  normalizeWords(text).split(' ').filter(Boolean);

export function getMeaningfulTeamTokens(name: string): string[] {
  const words = wordsOf(name);
  const telling = words.filter((word) => !COMMON_WORDS.has(word));
  return telling.length > 0 ? telling : words;
}

/** The more words of a name a text has, the better; then it counts that the whole name is there. */
function fitName(asked: ReadonlySet<string>, name: readonly string[]): number {
  const found = name.filter((word) => asked.has(word)).length;
  return 2 * found + (found > 0 && found === name.length ? 1 : 0);
}

function fitTeam(text: string, { name, abbreviation }: SportsTeam): number {
  const asked = new Set(wordsOf(text));
  const telling = [getMeaningfulTeamTokens(name), wordsOf(abbreviation)].map((words) =>
    fitName(asked, words),
  );
  // "SC" tells Barcelona SC from Barcelona, but Barcelona SC from no other club.
  return 100 * Math.max(...telling) + fitName(asked, wordsOf(name));
}

const measure = (text: string, { homeTeam, awayTeam }: Teams) =>
  [fitTeam(text, homeTeam), fitTeam(text, awayTeam)] as const;

export const fitsAny = (text: string, teams: Teams): boolean => Math.max(...measure(text, teams)) > 0;

/**
 * The team that a text about one of them means, also where it writes only a part of the name; neither when it could be
 * both. For texts that may be about neither there is `findTeams`: "red cards" are not the Red Bulls'.
 */
export function findBestFit(text: string, teams: Teams): TeamSide | undefined {
  const [home, away] = measure(text, teams);
  if (home === away || findFullNames(text, teams).length === 2) return undefined;
  return home > away ? 'home' : 'away';
}

type Comparison = (word: string, other: string) => boolean;

const isSameWord: Comparison = (word, other) => word === other;

/** "F" stands for "Francisco". */
const isWordOrInitial: Comparison = (word, other) =>
  word === other ||
  (word.length === 1 && other.startsWith(word)) ||
  (other.length === 1 && word.startsWith(other));

/** How well a short text names the team, from 0 to 1. Words that only one of them has count against it. */
function likeness(text: string, { name, abbreviation }: SportsTeam, isSame: Comparison): number {
  const words = wordsOf(text);
  const shares = [name, abbreviation].map((own) => {
    const named = wordsOf(own);
    // An initial alone names nobody: "Cincy" is not D.C. United.
    if (!named.some((word) => words.includes(word))) return 0;
    const shared = named.filter((word) => words.some((other) => isSame(word, other)));
    return (2 * shared.length) / (named.length + words.length);
  });
  return Math.max(...shares);
}

/** Which of two names is the home team's, taken together: feeds begin with either. Undefined when they do not tell. */
export function findHomePlace([first = '', second = '']: readonly string[], teams: Teams): 0 | 1 | undefined {
  const { homeTeam, awayTeam } = teams;
  // The answer "No" is not New Orleans.
  if ([first, second].map(normalizeWords).join() === 'yes,no') return undefined;
  // Initials count only where whole words don't tell: "F. Cerundolo" against "J. Cerundolo".
  for (const isSame of [isSameWord, isWordOrInitial]) {
    const lead =
      likeness(first, homeTeam, isSame) +
      likeness(second, awayTeam, isSame) -
      likeness(first, awayTeam, isSame) -
      likeness(second, homeTeam, isSame);
    if (Math.abs(lead) > 1e-6) return lead > 0 ? 0 : 1;
  }
  return undefined;
}

/** The teams that the text names: those named in full come first, then those named by their abbreviation. */
export function findTeams(text: string | null | undefined, teams: Teams): TeamSide[] {
  const words = normalizeWords(text);
  // The answer "No" is not New Orleans.
  if (words === 'yes' || words === 'no') return [];
  const { found, rest } = take(words, teams, ({ name }) => name);
  const { found: shortened } = take(rest, teams, ({ abbreviation }) => abbreviation);
  const named = [...new Set([...found, ...shortened])];
  // "Dundee United" has all of Dundee's name, and more of Dundee United FC's.
  const meant = named.length === 1 ? findBestFit(words, teams) : undefined;
  return meant ? [meant] : named;
}
