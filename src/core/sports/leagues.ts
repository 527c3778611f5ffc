import { findLeague } from './data/findLeague';
import type { HubGame } from './hubGame';

/** What each league is called, and the colour that stands for it. */
const LEAGUES: Readonly<Partial<Record<string, readonly [name: string, color: string]>>> = {
  nba: ['NBA', '#1D428A'],
  wnba: ['WNBA', '#F57B20'],
  ncaab: ['NCAA Basketball', '#005EB8'],
  cbb: ['College Basketball', '#005EB8'],
  cwbb: ['Women’s College Basketball', '#7C3AED'],
  euroleague: ['EuroLeague', '#F26A21'],
  nfl: ['NFL', '#013369'],
  cfb: ['College Football', '#9A3412'],
  nhl: ['NHL', '#475569'],
  mlb: ['MLB', '#002D72'],
  kbo: ['KBO', '#1E3A8A'],
  epl: ['Premier League', '#7A2A8C'],
  lal: ['La Liga', '#EE3524'],
  bun: ['Bundesliga', '#D20515'],
  sea: ['Serie A', '#0B64D2'],
  fl1: ['Ligue 1', '#0F766E'],
  mls: ['MLS', '#B91C1C'],
  ucl: ['Champions League', '#1E40AF'],
  uel: ['Europa League', '#EA580C'],
  fifwc: ['World Cup', '#8A1538'],
  ere: ['Eredivisie', '#C2410C'],
  por: ['Primeira Liga', '#15803D'],
  tur: ['Süper Lig', '#B91C1C'],
  rus: ['Russian Premier League', '#1D4ED8'],
  den: ['Danish Superliga', '#BE123C'],
  nor: ['Eliteserien', '#1E3A8A'],
  bel: ['Belgian Pro League', '#A16207'],
  sco: ['Scottish Premiership', '#4338CA'],
  gre: ['Super League Greece', '#0369A1'],
  sui: ['Swiss Super League', '#DC2626'],
  ukr: ['Ukrainian Premier League', '#0284C7'],
  aut: ['Austrian Bundesliga', '#B91C1C'],
  pol: ['Ekstraklasa', '#BE123C'],
  cze1: ['Czech First League', '#1D4ED8'],
  rou1: ['Romanian SuperLiga', '#A16207'],
  wsl: ['Women’s Super League', '#7C3AED'],
  fac: ['FA Cup', '#B91C1C'],
  cdr: ['Copa del Rey', '#A16207'],
  cde: ['Coupe de France', '#1E40AF'],
  dfb: ['DFB-Pokal', '#15803D'],
  itc: ['Coppa Italia', '#0F766E'],
  spl: ['Saudi Pro League', '#15803D'],
  bra: ['Brasileirão', '#15803D'],
  bra2: ['Brasileirão Série B', '#A16207'],
  atp: ['ATP', '#00529B'],
  wta: ['WTA', '#6D28D9'],
  ufc: ['UFC', '#D20A0A'],
  mma: ['MMA', '#B91C1C'],
  f1: ['Formula 1', '#E10600'],
  ipl: ['IPL', '#1D4ED8'],
  cs2: ['Counter-Strike 2', '#D97706'],
  lol: ['League of Legends', '#0E7490'],
  dota2: ['Dota 2', '#B91C1C'],
  val: ['Valorant', '#E11D48'],
};

const SOCCER_LEAGUES: ReadonlySet<string> = new Set(
  'epl lal bun sea fl1 mls fifwc ucl uel col efl ere por lig tur rus den nor bel sco gre sui ukr aut pol cze1 rou1 wsl efa fac cdr cde dfb itc ssc spl afc bra bra2'.split(
    ' ',
  ),
);

export const isSoccerLeague = (key: string): boolean => SOCCER_LEAGUES.has(key.toLowerCase());

/** A league that the app does not know may tell by the hub's list, or by its markets. */
export const isSoccerGame = ({ league, marketsByType }: Pick<HubGame, 'league' | 'marketsByType'>): boolean =>
  isSoccerLeague(league) ||
  findLeague(league)?.sport === 'soccer' ||
  Object.keys(marketsByType).some((type) => /^(soccer_.*|both_teams_to_score|double_chance)$/.test(type));

export interface LeagueDisplay {
  name: string;
  color: string;
  image?: string;
}

/** The feed's own name counts where it says more than the key or an abbreviation does. */
export function getLeagueDisplay(
  key: string,
  feed: { name?: string; image?: string } | undefined = findLeague(key),
): LeagueDisplay {
  const [name, color = '#666666'] = LEAGUES[key.toLowerCase()] ?? [];
  const given = feed?.name?.trim() ?? '';
  const saysNothingNew = [key.trim().toLowerCase(), toWords(key)].includes(given.toLowerCase());
  const keepsName = given === '' || saysNothingNew || /^[a-z]{1,3}$/i.test(given);
  const shown = name !== undefined && keepsName ? name : given || key.toUpperCase();
  return { name: shown, color, image: feed?.image };
}

const toWords = (key: string): string =>
  key
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();
