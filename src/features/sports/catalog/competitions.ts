/*
 * Turns the backend's sports and leagues, together with the app's own tables, into ordered lists
 * for browsing. The popular list puts curated leagues first and caps the result, while the full
 * catalog merges curated, listed and looked-up leagues and sorts them by market count. Both get
 * their curated ids and each league's sport from the same helpers and build their items through
 * one function, so a league reads alike in both. Everything here is computed from the arguments
 * and fixed tables, apart from texts in the current language.
 */
import type { LeagueEntry, SportEntry } from '@/core/sports/data/sportsViews';
import { getLeagueDisplay } from '@/core/sports/leagues';
import { t } from '@/ui/language';
import {
  CURATED_POPULAR_LEAGUE_IDS,
  DEFAULT_COMPETITION_COLOR,
  FALLBACK_SPORTS,
  POPULAR_COMPETITION_CAP,
  PREFERRED_SPORT_ORDER,
  SPORT_CURATED_LEAGUE_IDS,
  SPORT_LEAGUE_ORDER,
  SPORTS_SHORTCUT_ORDER,
} from './leagueTables';

export { CURATED_POPULAR_LEAGUE_IDS };

/** Sports and their competitions in the order in which people browse them. */

type Id = string | number;
/** None: no sport is chosen. "all": every sport is. */
type SportChoice = string | null | undefined;
/**
 * Keys are league ids as text, unnormalized, and are looked up exactly. An entry may lack fields,
 * so readers need a default for a missing market count.
 */
export type LeagueLookup = ReadonlyMap<string, Partial<LeagueEntry>>;

/**
 * For comparing ids only: results keep the id as it came. Null and undefined become the empty
 * string.
 */
const normalize = (id: Id | null | undefined): string =>
  String(id ?? '')
    .trim()
    .toLowerCase();

const isOneSport = (sportId: SportChoice): sportId is string => Boolean(sportId) && sportId !== 'all';

export interface SortedSport {
  id: string;
  name: string;
  leagueCount: number;
  color?: string;
  /** The backend does not name it. */
  isFallback: boolean;
}

/**
 * The own-property check keeps an id such as "constructor" from finding something on the object's
 * prototype.
 */
const fallbackOf = (sportId: string) =>
  Object.hasOwn(FALLBACK_SPORTS, sportId) ? FALLBACK_SPORTS[sportId] : undefined;

export function getSortedSports(sports: readonly SportEntry[]): SortedSport[] {
  const entries = new Map(sports.map((sport) => [String(sport.id), sport]));
  // A set keeps the place of the first insertion, so preferred sports lead in table order and the
  // backend's others follow in theirs, without repeats.
  return [...new Set([...PREFERRED_SPORT_ORDER, ...entries.keys()])].flatMap((id) => {
    const [entry, fallback] = [entries.get(id), fallbackOf(id)];
    const known = entry ? { name: entry.name, leagueCount: entry.leagues.length } : fallback;
    // Golf, motorsport and rugby have a preferred place but no fallback, so they appear only once
    // the backend lists them.
    if (!known) return [];
    const { name, leagueCount } = known;
    // The color comes from the fallback table even when the backend names the sport, so a sport
    // outside that table has none.
    return [{ id, name, leagueCount, color: fallback?.color, isFallback: !entry }];
  });
}

/** The sports that the hub offers in one press. */
export function getSportsDiscoveryShortcuts(sports: readonly SportEntry[], limit = 6): SportEntry[] {
  const entries = new Map(sports.map((sport) => [normalize(sport.id), sport]));
  return SPORTS_SHORTCUT_ORDER.flatMap((id) => entries.get(id) ?? []).slice(0, limit);
}

/** The leagues that people know first; the others as they come. */
export function getOrderedLeagueIdsForSport(sportId: string, leagueIds: readonly string[]): string[] {
  // Known leagues get their index in the table and the others the table's length plus their own
  // index, so no unknown can overtake a known one. For tennis, with 2 known leagues, ["itf",
  // "wta"] gives 2 + 0 = 2 and 1, so "wta" leads.
  const order = tableOf(SPORT_LEAGUE_ORDER, normalize(sportId));
  const places = new Map(
    leagueIds.map((id, index) => {
      const place = order.indexOf(normalize(id));
      return [id, place < 0 ? order.length + index : place];
    }),
  );
  return [...places].sort(([, one], [, other]) => one - other).map(([id]) => id);
}

/**
 * An unknown sport, or the empty string of no choice, gives an empty list, so callers need no
 * check of their own.
 */
const tableOf = (table: Readonly<Partial<Record<string, readonly string[]>>>, sportId: string) =>
  (Object.hasOwn(table, sportId) && table[sportId]) || [];

export interface CompetitionItem {
  id: string;
  leagueId: string;
  sportId?: string;
  title: string;
  subtitle: string;
  /** "#RRGGBB" */
  color: string;
  /**
   * Zero also stands for a count that the backend did not give.
   */
  marketCount: number;
  imageUrl: string | null;
  /** One of the app's own choice. */
  isCurated: boolean;
}

export function toCompetitionItem({
  leagueId,
  sportId,
  backend,
  isCurated = false,
}: {
  leagueId: string;
  sportId?: string;
  backend?: Partial<LeagueEntry>;
  isCurated?: boolean;
}): CompetitionItem {
  // The count drives the subtitle too: 0 or a missing count reads as open markets, without a
  // number.
  const marketCount = typeof backend?.marketCount === 'number' ? backend.marketCount : 0;
  const display = getLeagueDisplay(leagueId, backend && { name: backend.name, image: backend.image });
  return {
    id: leagueId,
    leagueId,
    sportId: sportId ?? backend?.sport,
    title: normalize(leagueId) === 'fifwc' ? 'World Cup' : display.name,
    subtitle:
      marketCount === 0
        ? t('prediction.search.value.open', 'Open markets')
        : t('prediction.explore.eventCount', {
            count: marketCount,
            defaultValue_one: '{{count}} market',
            defaultValue_other: '{{count}} markets',
          }),
    color: display.color || DEFAULT_COMPETITION_COLOR,
    marketCount,
    imageUrl: display.image || backend?.image || null,
    isCurated,
  };
}

function curatedIdsForSport(sportId: SportChoice): readonly string[] {
  if (!isOneSport(sportId)) return CURATED_POPULAR_LEAGUE_IDS;
  // The general list is narrowed to this sport's leagues, then the sport's own additions follow:
  // football gives "nfl", then "cfb". The outer set matters for mma, where "ufc" is in both lists.
  const own = new Set(tableOf(SPORT_LEAGUE_ORDER, normalize(sportId)));
  const popular = CURATED_POPULAR_LEAGUE_IDS.filter((id) => own.has(id));
  return [...new Set([...popular, ...tableOf(SPORT_CURATED_LEAGUE_IDS, normalize(sportId))])];
}

function leagueSportId(
  leagueId: string,
  backend: Partial<LeagueEntry> | undefined,
  sports: readonly SportEntry[],
): string | undefined {
  const listing = sports.find(({ leagues }) => leagues.some((id) => String(id) === leagueId));
  // The league's own entry outranks the sport that lists it; the listing helps only when the entry
  // names no sport.
  const sportId = backend?.sport ?? listing?.id;
  return sportId === undefined ? undefined : String(sportId);
}

interface CatalogInput {
  sports: readonly SportEntry[];
  leagueLookup: LeagueLookup;
  selectedSportId?: SportChoice;
}

/** The sports whose leagues count: the chosen one, or all. */
const sportsInScope = ({ sports, selectedSportId }: CatalogInput): readonly SportEntry[] =>
  isOneSport(selectedSportId)
    ? sports.filter(({ id }) => normalize(id) === normalize(selectedSportId))
    : sports;

/** The app's own choice first, then the leagues with the most markets. */
export function buildPopularCompetitions({
  cap = POPULAR_COMPETITION_CAP,
  ...input
}: CatalogInput & { cap?: number }): CompetitionItem[] {
  const { sports, leagueLookup, selectedSportId } = input;
  const curated = new Set(curatedIdsForSport(selectedSportId));
  const listed = sportsInScope(input).flatMap(({ leagues }) => leagues.map(String));
  const marketsOf = (id: string) => leagueLookup.get(id)?.marketCount ?? 0;
  // The set drops leagues listed under two sports. The sort is stable, so equal counts keep the
  // order of the listing.
  const others = [...new Set(listed)]
    .filter((id) => !curated.has(id))
    .sort((one, other) => marketsOf(other) - marketsOf(one));
  return [...curated, ...others]
    .flatMap((leagueId) => {
      const backend = leagueLookup.get(leagueId);
      const sportId = leagueSportId(leagueId, backend, sports);
      const isCurated = curated.has(leagueId);
      const chosen = isOneSport(selectedSportId) ? selectedSportId : undefined;
      // A listed league whose own entry names another sport is left out, but a curated one stays
      // even then, because the feed may file it elsewhere.
      if (!isCurated && chosen && sportId && normalize(sportId) !== normalize(chosen)) return [];
      return [toCompetitionItem({ leagueId, sportId: sportId ?? chosen, backend, isCurated })];
    })
    .slice(0, cap);
}

/** Every competition once, those with the most markets first. */
export function buildCatalogCompetitions(input: CatalogInput): CompetitionItem[] {
  const { sports, leagueLookup, selectedSportId } = input;
  const chosen = isOneSport(selectedSportId) ? selectedSportId : undefined;
  const items = new Map<string, CompetitionItem>();
  const add = (leagueId: string, sportId: string | undefined, isCurated = false) => {
    // The first addition wins. Curated leagues must therefore be added before the listed ones, or
    // they would lose their mark.
    if (items.has(leagueId)) return;
    const backend = leagueLookup.get(leagueId);
    items.set(leagueId, toCompetitionItem({ leagueId, sportId, backend, isCurated }));
  };

  const ownLeagues = tableOf(SPORT_CURATED_LEAGUE_IDS, normalize(chosen));
  for (const leagueId of curatedIdsForSport(selectedSportId)) {
    const sportId = leagueSportId(leagueId, leagueLookup.get(leagueId), sports);
    const isOfSport = !chosen || !sportId || normalize(sportId) === normalize(chosen);
    // "cfb" belongs to football here even if the feed files it under "college"; the item then
    // keeps "college" as its sport. A league whose sport is unknown is taken to be of the chosen
    // one.
    if (isOfSport || ownLeagues.includes(leagueId)) add(leagueId, sportId ?? chosen, true);
  }
  for (const { id, leagues } of sportsInScope(input)) {
    for (const leagueId of leagues) add(String(leagueId), String(id));
  }
  // Picks up leagues whose own entry names the chosen sport though that sport does not list them.
  // Without a single chosen sport this pass is skipped.
  if (chosen) {
    for (const [leagueId, { sport }] of leagueLookup) {
      if (normalize(sport) === normalize(chosen)) add(leagueId, chosen);
    }
  }
  // A difference of 0 is falsy, so equal market counts fall through to the title.
  return [...items.values()].sort(
    (one, other) => other.marketCount - one.marketCount || one.title.localeCompare(other.title),
  );
}

export function getSportsLeaguesBrowserTitle(
  sports: readonly SportEntry[],
  selectedSportId: SportChoice,
): string {
  if (!selectedSportId) return t('sports.watchlist.leagues', 'Leagues');
  if (selectedSportId === 'all') return t('sports.leagues.moreSports', 'More sports');
  // The sorted list also holds fallback sports, so a known sport has a title before the backend
  // names it. The id is compared as it stands, without trimming or lowercasing.
  const sorted = getSortedSports(sports).find(({ id }) => id === selectedSportId);
  return sorted?.name ?? fallbackOf(selectedSportId)?.name ?? t('sports.leagues.sports', 'Sports');
}

export function getPopularSectionTitle(sportId: SportChoice): string {
  if (!sportId) return t('sheets.ownedTokenSelector.popular', 'Popular');
  return sportId === 'tennis'
    ? t('sports.leagues.topTours', 'Top tours')
    : t('prediction.explore.topLeagues', 'Top leagues');
}
