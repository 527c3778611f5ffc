/*
 * Holds the sports and leagues that games are planned from, and finds leagues by id and teams by
 * name. The large leagues are written out here, with their teams packed into one string each that
 * is parsed when the module loads. The small ones are appended from their own module to form the
 * one list that the lookups and the game planning share.
 */
import type { League, Team } from './leagueModel.ts';
import { SMALL_LEAGUES } from './smallLeagues.ts';

export const SPORTS = [
  { id: 'basketball', name: 'Basketball' },
  { id: 'soccer', name: 'Soccer' },
  { id: 'tennis', name: 'Tennis' },
  { id: 'esports', name: 'Esports' },
  { id: 'football', name: 'Football' },
  { id: 'baseball', name: 'Baseball' },
  { id: 'hockey', name: 'Hockey' },
  { id: 'mma', name: 'MMA' },
] as const;

/** "Boston BOS #007A33 1.12; …" */
function teams(list: string): Team[] {
  // Every semicolon starts a new team, so one at the end of the list would add a team without a
  // name.
  return list.split(';').map((entry) => {
    const words = entry.trim().split(' ');
    // Takes the last three words off and leaves the name in words, however long it is: "New York
    // NYK #006BB6 1.02" leaves "New York". It must run before the join below.
    const [abbreviation = '', color = '', strength = '1'] = words.splice(-3);
    return { name: words.join(' '), abbreviation, color, strength: Number(strength) };
  });
}

/**
 * The pairing in gameDays.ts needs an even number of teams and at most half as many hours as
 * teams, or a team would meet itself or play twice a day. Six teams fill three hours. Hours may be
 * fractions: 2.5 is 02:30 UTC.
 */
const LARGE_LEAGUES: readonly League[] = [
  {
    id: 'nba',
    name: 'NBA',
    sport: 'basketball',
    motif: 'basketball',
    scoring: 'points',
    usualPoints: 112,
    minutes: 150,
    hours: [0, 2.5, 23],
    order: 'away-first',
    teams: teams(
      'Boston BOS #007A33 1.03; Denver DEN #0E2240 1.03; Milwaukee MIL #00471B 0.99; Phoenix PHX #E56020 1; New York NYK #006BB6 1.02; Dallas DAL #00538C 0.99; Cleveland CLE #860038 1.03; Miami MIA #98002E 0.98; Minnesota MIN #236192 1.01; Sacramento SAC #5A2D81 0.97; Orlando ORL #0077C0 1.01; Oklahoma City OKC #007AC1 1.05',
    ),
  },
  {
    id: 'epl',
    name: 'Premier League',
    sport: 'soccer',
    motif: 'sports',
    scoring: 'points',
    usualPoints: 1.45,
    minutes: 115,
    hours: [12.5, 15, 17.5, 20],
    teams: teams(
      'Arsenal ARS #DB0007 1.25; Liverpool LIV #C8102E 1.22; Manchester City MCI #3A8FC7 1.25; Chelsea CHE #034694 1.1; Newcastle NEW #41404B 1.08; Tottenham TOT #132257 1.02; Aston Villa AVL #670E36 1.05; Brighton BHA #0057B8 1; West Ham WHU #7A263A 0.9; Everton EVE #003399 0.88; Fulham FUL #2B2B2B 0.94; Brentford BRE #D20000 0.92',
    ),
  },
  {
    id: 'atp',
    name: 'ATP Tour',
    sport: 'tennis',
    motif: 'tennis',
    scoring: 'sets',
    parts: { name: 'Set', unit: 'games' },
    usualPoints: 1,
    minutes: 130,
    hours: [9, 11.5, 14, 16.5],
    teams: teams(
      'Luka Marent MAR #2563EB 1.3; Diego Salvat SAL #DC2626 1.2; Jonas Eklund EKL #0891B2 1.1; Matteo Ricci RIC #16A34A 1.05; Hugo Perrin PER #7C3AED 1; Adam Novotny NOV #EA580C 0.95; Kei Morita MOR #DB2777 0.9; Sam Whitlock WHI #475569 0.85',
    ),
  },
  {
    id: 'lol',
    name: 'League of Legends',
    sport: 'esports',
    motif: 'esports',
    scoring: 'maps',
    parts: { name: 'Game', unit: 'kills' },
    usualPoints: 1,
    minutes: 170,
    hours: [4.5, 7, 19, 21.5],
    rematchHour: 10,
    order: 'away-first',
    teams: teams(
      'Crimson Tide CRT #B91C1C 1.2; Frostbyte FRB #0284C7 1.15; Nova Five NV5 #7C3AED 1.1; Iron Owls IRO #57534E 1; Jade Circuit JDC #059669 1; Solar Kings SLK #D97706 0.95; Night Shift NSH #1E293B 0.9; Paper Tigers PPT #DB2777 0.85',
    ),
  },
  {
    id: 'cs2',
    name: 'Counter-Strike 2',
    sport: 'esports',
    motif: 'esports',
    scoring: 'maps',
    parts: { name: 'Map', unit: 'rounds' },
    usualPoints: 1,
    minutes: 160,
    hours: [1.5, 13, 17],
    teams: teams(
      'Granite GRN #78716C 1.2; Echo Base ECB #0E7490 1.1; Redline RED #DC2626 1.05; Lowlanders LOW #15803D 1; Midnight Sun MID #A16207 0.95; Outlast OUT #4338CA 0.85',
    ),
  },
];

/**
 * The position in this list goes into game ids and decides on which days a small league plays, so
 * a league put in the middle changes both for those after it.
 */
export const LEAGUES: readonly League[] = [...LARGE_LEAGUES, ...SMALL_LEAGUES];

const byId = new Map(LEAGUES.map((league) => [league.id, league]));
export const leagueById = (id: string): League | undefined => byId.get(id);
/**
 * Needs the full name, such as "Manchester City", which is also what gameEvent stores for both
 * sides.
 */
export const teamByName = (league: League, name: string): Team | undefined =>
  league.teams.find((team) => team.name === name);
