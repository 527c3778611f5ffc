/** What the app knows of sports and leagues beside what the backend says: which come first, and where they are played. */

const ids = (list: string): readonly string[] => list.split(' ');

/** The leagues that most people look for. The soccer leagues among them fill the hub's list of today's soccer. */
export const CURATED_POPULAR_LEAGUE_IDS = ids(
  'epl ucl nba nfl lal mlb nhl atp sea bun fl1 wta uel mls ufc lol cs2',
);

/** What counts as popular where nobody says it. */
export const DEFAULT_POPULAR_LEAGUE_IDS: ReadonlySet<string> = new Set(CURATED_POPULAR_LEAGUE_IDS);

export const POPULAR_COMPETITION_CAP = 8;

export const PREFERRED_SPORT_ORDER = ids(
  'soccer basketball football baseball tennis hockey esports mma cricket golf motorsport rugby',
);

/** Esports has a page of its own, and is offered beside these. */
export const SPORTS_SHORTCUT_ORDER = ids(
  'soccer basketball football baseball tennis hockey mma cricket golf motorsport rugby',
);

interface FallbackSport {
  name: string;
  leagueCount: number;
  color: string;
}

/** Stand in while the backend does not name a sport. */
export const FALLBACK_SPORTS: Readonly<Partial<Record<string, FallbackSport>>> = {
  soccer: { name: 'Soccer', leagueCount: 40, color: '#16A34A' },
  basketball: { name: 'Basketball', leagueCount: 6, color: '#EA580C' },
  football: { name: 'Football', leagueCount: 2, color: '#9A3412' },
  baseball: { name: 'Baseball', leagueCount: 2, color: '#1D4ED8' },
  tennis: { name: 'Tennis', leagueCount: 2, color: '#65A30D' },
  hockey: { name: 'Hockey', leagueCount: 1, color: '#0E7490' },
  esports: { name: 'Esports', leagueCount: 4, color: '#7C3AED' },
  mma: { name: 'MMA', leagueCount: 1, color: '#DC2626' },
  cricket: { name: 'Cricket', leagueCount: 1, color: '#0D9488' },
};

export const DEFAULT_COMPETITION_COLOR = '#64748B';

export const SPORT_LEAGUE_ORDER: Readonly<Partial<Record<string, readonly string[]>>> = {
  soccer: ids('epl ucl lal sea bun fl1 uel mls ere por tur bra efa cdr dfb itc'),
  basketball: ids('nba wnba euroleague ncaab cbb cwbb'),
  football: ids('nfl cfb'),
  baseball: ids('mlb kbo'),
  tennis: ids('atp wta'),
  hockey: ids('nhl'),
  esports: ids('lol cs2 dota2 val'),
  mma: ids('ufc mma'),
  cricket: ids('ipl'),
};

/** The feed lists some leagues under a sport of their own, such as "college". People look for them here. */
export const SPORT_CURATED_LEAGUE_IDS: Readonly<Partial<Record<string, readonly string[]>>> = {
  basketball: ids('ncaab cbb cwbb'),
  football: ids('cfb'),
  mma: ids('ufc'),
};

// Where a soccer league is played: by its id, or by what its name says.

export const EUROPE_LEAGUE_IDS: ReadonlySet<string> = new Set(
  ids(
    'epl lal bun sea fl1 ucl uel ere por tur rus den nor bel sco gre sui ukr aut pol cze1 rou1 wsl efa fac cdr cde dfb itc ssc',
  ),
);
export const EUROPE_KEYWORDS = [
  'premier league',
  'la liga',
  'bundesliga',
  'serie a',
  'ligue 1',
  'uefa',
  'champions league',
  'europa',
  'eredivisie',
  'primeira liga',
  'super lig',
  'scottish',
] as const;

/** They share their names with leagues in Europe. */
export const EUROPE_EXCLUDED_LEAGUE_IDS: ReadonlySet<string> = new Set(ids('mls bra bra2 afc'));
export const EUROPE_EXCLUDED_KEYWORDS = [
  'brazil',
  'brasil',
  'saudi',
  'egypt',
  'afc ',
  'caf ',
  'concacaf',
  'world cup',
] as const;

export const INTERNATIONAL_LEAGUE_IDS: ReadonlySet<string> = new Set(ids('fifwc'));
export const INTERNATIONAL_KEYWORDS = [
  'world cup',
  'nations league',
  'international',
  'friendl',
  'copa america',
  'asian cup',
  'nations cup',
  'olympic',
  'club world',
] as const;

export const AMERICAS_LEAGUE_IDS: ReadonlySet<string> = new Set(ids('mls bra bra2'));
export const AMERICAS_KEYWORDS = [
  'major league soccer',
  'liga mx',
  'brazil',
  'brasil',
  'argentin',
  'libertadores',
  'sudamericana',
  'concacaf',
  'copa america',
  'colombia',
  'nwsl',
] as const;

export const WOMEN_KEYWORDS = ['women', 'wsl', 'femin', 'femen', 'frauen'] as const;
