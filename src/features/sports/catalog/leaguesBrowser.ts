import type { LeagueEntry, SportEntry } from '@/core/sports/data/sportsViews';
import { excludeRetiredSportsCatalog, excludeRetiredSportsEntities } from '@/core/sports/retiredLeagues';
import {
  competitionMatchesFilter,
  competitionMatchesSearch,
  type FilterOption,
  getSportFilterOptions,
} from './competitionFilters';
import {
  buildCatalogCompetitions,
  buildPopularCompetitions,
  type CompetitionItem,
  getPopularSectionTitle,
  getSortedSports,
  getSportsLeaguesBrowserTitle,
  type SortedSport,
} from './competitions';
import { POPULAR_COMPETITION_CAP } from './leagueTables';

interface LeaguesBrowserInput {
  home: { sports: readonly SportEntry[]; leagues: readonly LeagueEntry[] };
  /** Empty on the first page; "all", or one sport, on those that it leads to. */
  sportId: string;
  filterId: string;
  query: string;
  favoriteLeagueIds: readonly string[];
}

export interface LeaguesBrowser {
  title: string;
  sports: SortedSport[];
  /** There are more sports than the first page has cards. */
  hasMoreSports: boolean;
  featured?: CompetitionItem;
  popularTitle: string;
  popular: CompetitionItem[];
  filters: FilterOption[];
  /** What filter and search leave of the whole catalog. */
  leagues: CompetitionItem[];
}

const MOST_SPORTS_FIRST = 5;
/** So few leagues are seen at a glance: none is put first. */
const SHORT_CATALOG = 3;

/** What one page of the leagues browser shows. Only leagues that the backend has: the others could not be opened. */
export function buildLeaguesBrowser({
  home,
  sportId,
  filterId,
  query,
  favoriteLeagueIds,
}: LeaguesBrowserInput): LeaguesBrowser {
  const sports = excludeRetiredSportsCatalog(home.sports);
  const entries = excludeRetiredSportsEntities(home.leagues);
  const leagueLookup = new Map(entries.map((league) => [String(league.id), league]));
  const known = new Set([...leagueLookup.keys(), ...sports.flatMap(({ leagues }) => leagues.map(String))]);
  const isKnown = ({ leagueId }: CompetitionItem) => known.has(leagueId);
  const catalog = { sports, leagueLookup, selectedSportId: sportId };

  const competitions = buildCatalogCompetitions(catalog).filter(isKnown);
  const [featured, ...popular] = buildPopularCompetitions({ ...catalog, cap: Number.POSITIVE_INFINITY })
    .filter(isKnown)
    .slice(0, competitions.length > SHORT_CATALOG ? POPULAR_COMPETITION_CAP : 0);
  const allSports = getSortedSports(sports).filter(({ isFallback }) => !isFallback);
  // A single card is no shorter than what it hides.
  const hasMoreSports = sportId === '' && allSports.length > MOST_SPORTS_FIRST + 1;
  const shownSports = hasMoreSports ? allSports.slice(0, MOST_SPORTS_FIRST) : allSports;
  return {
    title: getSportsLeaguesBrowserTitle(sports, sportId),
    sports: ['', 'all'].includes(sportId) ? shownSports : [],
    hasMoreSports,
    featured,
    popularTitle: getPopularSectionTitle(sportId),
    popular,
    filters: getSportFilterOptions(sportId),
    leagues: competitions
      .filter((item) => competitionMatchesFilter(item, filterId, { favoriteLeagueIds }))
      .filter((item) => competitionMatchesSearch(item, query)),
  };
}
