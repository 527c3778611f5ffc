import type { HubGame, SportsGameScore } from './hubGame';
import { isSoccerLeague } from './leagues';

const DAY_MS = 86_400_000;

/** "Today" and "Tomorrow" in the device's language; nothing where the platform has no such words. */
function dayWord(offset: 0 | 1, locale: string | undefined): string | undefined {
  if (typeof Intl.RelativeTimeFormat !== 'function') return undefined;
  const word = new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(offset, 'day');
  return word.charAt(0).toLocaleUpperCase(locale) + word.slice(1);
}

/** When a game starts: "Today 7:30 PM", "Sat 7:30 PM" within a week, "Mar 5, 7:30 PM" later. */
export function formatGameTime(startsAt: string, locale?: string, now = new Date()): string {
  const start = new Date(startsAt);
  const tomorrow = new Date(now);
  tomorrow.setDate(now.getDate() + 1);
  const time = start.toLocaleTimeString(locale, { hour: 'numeric', minute: '2-digit' });
  const weekday = start.toLocaleDateString(locale, { weekday: 'short' });
  const isOn = (day: Date) => start.toDateString() === day.toDateString();
  if (isOn(now)) return `${dayWord(0, locale) ?? weekday} ${time}`;
  if (isOn(tomorrow)) return `${dayWord(1, locale) ?? weekday} ${time}`;
  if (Math.ceil((start.getTime() - now.getTime()) / DAY_MS) <= 7) return `${weekday} ${time}`;
  return `${start.toLocaleDateString(locale, { month: 'short', day: 'numeric' })}, ${time}`;
}

type PeriodNames = readonly (readonly [code: RegExp, name: string])[];

const ORDINALS = ['', '1st', '2nd', '3rd', '4th'];
const counted = (prefix: string, count: number, name: string): PeriodNames =>
  Array.from({ length: count }, (_, index) => [
    new RegExp(`^${prefix}?${index + 1}$`),
    `${ORDINALS[index + 1]} ${name}`,
  ]);

const QUARTERS: PeriodNames = [...counted('q', 4, 'Quarter'), [/^ot$/, 'Overtime'], [/^half$/, 'Halftime']];
const HOCKEY: PeriodNames = [...counted('p', 3, 'Period'), [/^ot$/, 'Overtime'], [/^so$/, 'Shootout']];
const SOCCER: PeriodNames = [
  [/^(1|h1|1h)$/, '1st Half'],
  [/^(2|h2|2h)$/, '2nd Half'],
  [/^et$/, 'Extra Time'],
  [/^pk$/, 'Penalties'],
  [/^(half|ht)$/, 'Halftime'],
  [/^ft$/, 'Full Time'],
];
const TENNIS: PeriodNames = [
  [/^set\s*(\d+)$/, 'Set $1'],
  [/^ft$/, 'Final'],
];
const FIGHTS: PeriodNames = [
  [/^(?:r|round)\s*(\d+)$/, 'Round $1'],
  [/^ft$/, 'Final'],
];

function periodNamesOf(league: string): PeriodNames {
  if (['nba', 'ncaab', 'wnba', 'cbb', 'cwbb', 'nfl', 'cfb'].includes(league)) return QUARTERS;
  if (league === 'nhl') return HOCKEY;
  if (isSoccerLeague(league)) return SOCCER;
  if (/^(atp|wta)( |$)|tennis/.test(league)) return TENNIS;
  return ['ufc', 'mma'].includes(league) ? FIGHTS : [];
}

/** The feed's code for a period in words. One that is not known, or is words already, stays as it is. */
export function formatPeriod(code: string, league: string): string {
  if (code.includes(' ')) return code;
  const [period, key] = [code.toLowerCase(), league.toLowerCase()];
  if (/^s\d+$/.test(period)) return `Set ${period.slice(1)}`;
  const inning = ['mlb', 'kbo'].includes(key) ? /^\d+/.exec(period)?.[0] : undefined;
  if (inning) return `${ORDINALS[Number(inning)] || `${inning}th`} Inning`;
  const known = periodNamesOf(key).find(([pattern]) => pattern.test(period));
  return known ? period.replace(...known) : code;
}

export const isTennisScore = ({ kind, sets }: SportsGameScore): boolean =>
  kind === 'tennis' || Boolean(sets?.length);

/** A side's points; in tennis its games of every set, with the tiebreak in brackets. */
function formatSide(score: SportsGameScore, side: 'home' | 'away'): string {
  if (!isTennisScore(score) || !score.sets?.length) return String(score[side]);
  return score.sets
    .map((set) => {
      const tiebreak = side === 'home' ? set.homeTiebreak : set.awayTiebreak;
      return tiebreak === undefined ? String(set[side]) : `${set[side]}(${tiebreak})`;
    })
    .join(' ');
}

/** "LAL 102 - 99 BOS"; empty without a score. */
export function formatCompactGameScore({ score, homeTeam, awayTeam }: HubGame): string {
  if (!score) return '';
  const [home, away] = [homeTeam.abbreviation || homeTeam.name, awayTeam.abbreviation || awayTeam.name];
  const isTennis = isTennisScore(score);
  if (isTennis && !score.sets?.length && score.raw) return `${home} ${score.raw} ${away}`;
  const separator = isTennis ? '·' : '-';
  return `${home} ${formatSide(score, 'home')} ${separator} ${formatSide(score, 'away')} ${away}`;
}
