/*
 * Decides which filter chips a page offers and whether a competition passes the chosen filter and
 * the search text. The regional filters look at league ids in fixed tables and at keywords in the
 * item's own texts, since the item itself carries no region. The functions are pure and judge one
 * item at a time, so the caller can chain filter and search over a list.
 */
import { t } from '@/ui/language';
import type { CompetitionItem } from './competitions';
import {
  AMERICAS_KEYWORDS,
  AMERICAS_LEAGUE_IDS,
  DEFAULT_POPULAR_LEAGUE_IDS,
  EUROPE_EXCLUDED_KEYWORDS,
  EUROPE_EXCLUDED_LEAGUE_IDS,
  EUROPE_KEYWORDS,
  EUROPE_LEAGUE_IDS,
  INTERNATIONAL_KEYWORDS,
  INTERNATIONAL_LEAGUE_IDS,
  WOMEN_KEYWORDS,
} from './leagueTables';

export interface FilterOption {
  id: string;
  label: string;
}

const option = (id: string, label: string): FilterOption => ({ id, label });

const listRegions = () => [
  option('europe', t('sports.leagues.europe', 'Europe')),
  option('international', t('sports.leagues.world', 'World')),
  option('americas', t('sports.leagues.americas', 'Americas')),
  option('women', t('sports.leagues.women', 'Women')),
];

export function getSportFilterOptions(sportId: string | null | undefined): FilterOption[] {
  // No chosen sport means no chips at all. "all" gets 4, and soccer gets 8 because its regions are
  // added.
  if (!sportId) return [];
  return [
    option('all', t('sports.discovery.all', 'All')),
    option('popular', t('sheets.ownedTokenSelector.popular', 'Popular')),
    ...(sportId === 'soccer' ? listRegions() : []),
    option('active', t('sports.leagues.active', 'Active')),
    option('favorites', t('sports.esports.saved', 'Saved')),
  ];
}

interface FilterContext {
  popularLeagueIds?: Iterable<string | number>;
  favoriteLeagueIds?: Iterable<string | number>;
}

const plain = (text: string | null | undefined): string => (text ?? '').trim().toLowerCase();

/**
 * Both sides are compared as text, so a numeric 7 matches the league id "7"; case and spaces still
 * count.
 */
const holds = (ids: Iterable<string | number>, leagueId: string): boolean =>
  [...ids].some((id) => String(id) === leagueId);

export function competitionMatchesFilter(
  item: CompetitionItem,
  filterId: string,
  { popularLeagueIds = DEFAULT_POPULAR_LEAGUE_IDS, favoriteLeagueIds = [] }: FilterContext = {},
): boolean {
  const leagueId = plain(item.leagueId);
  // The joining spaces matter: a keyword that ends in a space, such as "afc ", can still match at
  // the end of a title because the league id follows.
  const words = [item.title, item.leagueId, item.sportId].map(plain).join(' ');
  const says = (keywords: readonly string[]) => keywords.some((keyword) => words.includes(keyword));
  switch (filterId) {
    case 'popular':
      return item.isCurated || holds(popularLeagueIds, item.leagueId);
    case 'favorites':
      return holds(favoriteLeagueIds, item.leagueId);
    case 'active':
      return item.marketCount > 0;
    case 'europe':
      // The exclusion has to come first, because "Brazil Serie A" also contains the European
      // keyword "serie a".
      if (EUROPE_EXCLUDED_LEAGUE_IDS.has(leagueId) || says(EUROPE_EXCLUDED_KEYWORDS)) return false;
      return EUROPE_LEAGUE_IDS.has(leagueId) || says(EUROPE_KEYWORDS);
    case 'international':
      return INTERNATIONAL_LEAGUE_IDS.has(leagueId) || says(INTERNATIONAL_KEYWORDS);
    case 'americas':
      return AMERICAS_LEAGUE_IDS.has(leagueId) || says(AMERICAS_KEYWORDS);
    case 'women':
      return says(WOMEN_KEYWORDS);
    // "all" has no case of its own and lands here, as does an unknown id.
    default:
      return true;
  }
}

export function competitionMatchesSearch(item: CompetitionItem, query: string): boolean {
  // A blank query becomes the empty string, which every text contains, so all items pass.
  const wanted = plain(query);
  return [item.title, item.leagueId, item.sportId, item.subtitle].some((text) =>
    plain(text).includes(wanted),
  );
}
