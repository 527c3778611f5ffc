import { translate } from '@/core/translate';
import type { HubGame, SportsGameScore, SportsMarket, SportsSetScore } from './hubGame';
import { getLeagueDisplay, isSoccerLeague } from './leagues';

/** What the feed's codes stand for; some name a set or a round by its number. */
type PeriodNames = readonly (readonly [code: RegExp, name: (number: string) => string])[];

const HALFTIME: PeriodNames[number] = [/^(half|ht)$/, () => translate('sports.period.halftime', 'Halftime')];
const OVERTIME: PeriodNames[number] = [/^ot$/, () => translate('sports.period.overtime', 'Overtime')];
const FINAL: PeriodNames[number] = [/^ft$/, () => translate('sports.status.finished', 'Final')];

const QUARTERS: PeriodNames = [
  [/^q?1$/, () => translate('sports.period.quarter1', '1st Quarter')],
  [/^q?2$/, () => translate('sports.period.quarter2', '2nd Quarter')],
  [/^q?3$/, () => translate('sports.period.quarter3', '3rd Quarter')],
  [/^q?4$/, () => translate('sports.period.quarter4', '4th Quarter')],
  OVERTIME,
  HALFTIME,
];
const HOCKEY: PeriodNames = [
  [/^p?1$/, () => translate('sports.period.period1', '1st Period')],
  [/^p?2$/, () => translate('sports.period.period2', '2nd Period')],
  [/^p?3$/, () => translate('sports.period.period3', '3rd Period')],
  OVERTIME,
  [/^so$/, () => translate('sports.period.shootout', 'Shootout')],
];
const SOCCER: PeriodNames = [
  [/^(1|h1|1h)$/, () => translate('sports.period.half1', '1st Half')],
  [/^(2|h2|2h)$/, () => translate('sports.period.half2', '2nd Half')],
  [/^et$/, () => translate('sports.period.extraTime', 'Extra Time')],
  [/^pk$/, () => translate('sports.period.penalties', 'Penalties')],
  HALFTIME,
  [/^ft$/, () => translate('sports.period.fullTime', 'Full Time')],
];
const BASEBALL: PeriodNames = [
  [/^1(?!\d)/, () => translate('sports.period.inning1', '1st Inning')],
  [/^2(?!\d)/, () => translate('sports.period.inning2', '2nd Inning')],
  [/^3(?!\d)/, () => translate('sports.period.inning3', '3rd Inning')],
  [/^(\d+)/, (number) => translate('sports.period.inning', '{{number}}th Inning', { number })],
];
const TENNIS: PeriodNames = [[/^set\s*(\d+)$/, formatSetName], FINAL];
const FIGHTS: PeriodNames = [
  [/^(?:r|round)\s*(\d+)$/, (number) => translate('sports.period.round', 'Round {{number}}', { number })],
  FINAL,
];

export function formatSetName(number: string | number): string {
  return translate('sports.period.set', 'Set {{number}}', { number });
}

const isTennisLeague = (league: string): boolean => /^(atp|wta)( |$)|tennis/.test(league);

function periodNamesOf(league: string): PeriodNames {
  if (['nba', 'ncaab', 'wnba', 'cbb', 'cwbb', 'nfl', 'cfb'].includes(league)) return QUARTERS;
  if (league === 'nhl') return HOCKEY;
  if (isSoccerLeague(league)) return SOCCER;
  if (isTennisLeague(league)) return TENNIS;
  if (['mlb', 'kbo'].includes(league)) return BASEBALL;
  return ['ufc', 'mma'].includes(league) ? FIGHTS : [];
}

/** The feed's code for a period in words. One that is not known, or is words already, stays as it is. */
export function formatPeriod(code: string, league: string): string {
  if (code.includes(' ')) return code;
  const [period, key] = [code.toLowerCase(), league.toLowerCase()];
  if (/^s\d+$/.test(period)) return formatSetName(period.slice(1));
  for (const [pattern, name] of periodNamesOf(key)) {
    const found = pattern.exec(period);
    if (found) return name(found[1] ?? '');
  }
  return code;
}

export const isTennisScore = ({ kind, sets }: SportsGameScore): boolean =>
  kind === 'tennis' || Boolean(sets?.length);

export const isTennisGame = ({ league, score }: Pick<HubGame, 'league' | 'score'>): boolean =>
  isTennisLeague(league.toLowerCase()) || Boolean(score && isTennisScore(score));

type Side = 'home' | 'away';

/** A side's points; in tennis its games of every set, with the tiebreak in brackets. */
function formatSide(score: SportsGameScore, side: Side): string {
  if (!isTennisScore(score) || !score.sets?.length) return String(score[side] ?? '-');
  return score.sets
    .map((set) => {
      const tiebreak = side === 'home' ? set.homeTiebreak : set.awayTiebreak;
      return tiebreak == null ? String(set[side]) : `${set[side]}(${tiebreak})`;
    })
    .join(' ');
}

export const formatTeamScore = (score: SportsGameScore | null | undefined, side: Side): string =>
  score ? formatSide(score, side) : '-';

/** The feed's own text, which tennis without sets has. */
const rawScore = (score: SportsGameScore): string | undefined =>
  (isTennisScore(score) && !score.sets?.length && score.raw) || undefined;

/** "LAL 102 - 99 BOS"; empty without a score. */
export function formatCompactGameScore({ score, homeTeam, awayTeam }: HubGame): string {
  if (!score) return '';
  const [home, away] = [homeTeam.abbreviation || homeTeam.name, awayTeam.abbreviation || awayTeam.name];
  const separator = isTennisScore(score) ? '·' : '-';
  const values = rawScore(score) ?? `${formatSide(score, 'home')} ${separator} ${formatSide(score, 'away')}`;
  return `${home} ${values} ${away}`;
}

/** "102-99", "6 6(5) · 4 7(7)" */
export function formatCompactScoreValues(score: SportsGameScore): string {
  if (!isTennisScore(score)) return `${score.home}-${score.away}`;
  return rawScore(score) ?? `${formatSide(score, 'home')} · ${formatSide(score, 'away')}`;
}

/** A tennis score of which only the sets won are known. */
export const formatScore = ({ home, away }: SportsGameScore): string => `${home}-${away}`;

/** "7-6(5)": of a tiebreak one names the loser's points. */
export function formatTennisSetScore({ home, away, homeTiebreak, awayTiebreak }: SportsSetScore): string {
  const lost = home < away ? homeTiebreak : awayTiebreak;
  return `${home}-${away}${lost == null ? '' : `(${lost})`}`;
}

const TOUR = /\s+(?:ATP|WTA)(?:\s+Doubles)?/.source;
const BEFORE_TOUR = new RegExp(`^(.*?)${TOUR}:\\s`, 'i');
const ENDS_IN_TOUR = new RegExp(`${TOUR}$`, 'i');

/** "Harbor City Open · ATP" */
export function getTennisMatchTitle({
  league,
  tournament,
  markets,
}: Pick<HubGame, 'league' | 'tournament' | 'markets'>): string {
  const { name } = getLeagueDisplay(league);
  const asked = markets.map(({ question }) => BEFORE_TOUR.exec(question)?.[1]).find(Boolean);
  const series = (tournament?.seriesTitle?.trim() || asked || '').replace(ENDS_IN_TOUR, '').trim();
  return series && series.toLowerCase() !== name.toLowerCase() ? `${series} · ${name}` : name;
}

/** "Premier League · MD 12", "NFL · Week 3" */
export function formatLeagueRoundLabel({ league, eventWeek }: Pick<HubGame, 'league' | 'eventWeek'>): string {
  const { name } = getLeagueDisplay(league);
  const title = /^english premier league$/i.test(name) ? 'Premier League' : name;
  if (eventWeek === undefined || eventWeek === null || eventWeek === '') return title;
  const round = isSoccerLeague(league)
    ? translate('sports.matchday', 'MD {{week}}', { week: eventWeek })
    : translate('sports.week', 'Week {{week}}', { week: eventWeek });
  return `${title} · ${round}`;
}

/** "O/U 2.5" of "Arsenal vs. Chelsea: O/U 2.5": what a market asks, without its game. */
export const getMarketName = ({ groupItemTitle, question }: SportsMarket): string =>
  groupItemTitle || question.replace(/^[^:?]+ vs\.? [^:?]+: /i, '');
