/*
 * Holds the table of prediction sections and answers from it which section a word stands for,
 * where a section leads and what a search there covers. Words from links go through the parser,
 * which knows aliases and ignores case and outer spaces. The lookups by section take exact keys
 * instead, so a word has to be parsed before it reaches them.
 */
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';

type PredictionSection = 'prediction' | 'up-or-down' | 'sports' | 'feed';

/** One section of the prediction area. Description, group and icon belong to spaces only. */
export interface PredictionSectionItem {
  key: PredictionSection;
  label: string;
  labelKey: string;
  description?: string;
  descriptionKey?: string;
  kind: 'home' | 'space';
  group?: 'trade' | 'community' | 'featured';
  icon?: { family: 'Ionicons'; name: string };
  route: string;
}

export const PREDICTION_HOME_SECTION = 'prediction';
export const PREDICTION_SECTION_DEFAULT_ROUTE = GLOBAL_DESTINATION_ROUTES.markets;

export const PREDICTION_SECTION_ITEMS: readonly PredictionSectionItem[] = [
  {
    key: PREDICTION_HOME_SECTION,
    label: 'Markets',
    labelKey: 'prediction.sectionNav.prediction',
    kind: 'home',
    route: PREDICTION_SECTION_DEFAULT_ROUTE,
  },
  {
    key: 'up-or-down',
    label: 'Up/Down',
    labelKey: 'prediction.sectionNav.up-or-down',
    description: 'Fast crypto rounds that settle in minutes.',
    descriptionKey: 'prediction.space.up-or-down.description',
    kind: 'space',
    group: 'trade',
    icon: { family: 'Ionicons', name: 'swap-vertical-outline' },
    route: GLOBAL_DESTINATION_ROUTES['up-down'],
  },
  {
    key: 'sports',
    label: 'Sports',
    labelKey: 'prediction.sectionNav.sports',
    description: 'Live games, leagues, and match markets.',
    descriptionKey: 'prediction.space.sports.description',
    kind: 'space',
    group: 'trade',
    icon: { family: 'Ionicons', name: 'football-outline' },
    route: GLOBAL_DESTINATION_ROUTES.sports,
  },
  {
    key: 'feed',
    label: 'Feed',
    labelKey: 'prediction.sectionNav.feed',
    description: 'Follow traders, discuss the thesis, and Tail.',
    descriptionKey: 'prediction.space.feed.description',
    kind: 'space',
    group: 'community',
    icon: { family: 'Ionicons', name: 'people-outline' },
    route: GLOBAL_DESTINATION_ROUTES.feed,
  },
];

/** Other words that links use for a section. */
const ALIASES = new Map<string, PredictionSection>([
  ['predict', 'prediction'],
  ['markets', 'prediction'],
  ['worldcup', 'sports'],
  ['world-cup', 'sports'],
  ['sport', 'sports'],
  ['updown', 'up-or-down'],
  ['social', 'feed'],
  ['copy', 'feed'],
  ['copy-trading', 'feed'],
]);

const findSection = (key: string) => PREDICTION_SECTION_ITEMS.find((item) => item.key === key);

export const getPredictionSectionItems = () => PREDICTION_SECTION_ITEMS;

/**
 * Description and its key are optional on the type, so a featured space that lacks either is left
 * out.
 */
export const getPredictionHomeFeatureItems = () =>
  PREDICTION_SECTION_ITEMS.filter(
    ({ kind, group, description, descriptionKey }) =>
      kind === 'space' && group === 'featured' && description && descriptionKey,
  );

/** The section that a word from a link or a parameter stands for. */
export function parsePredictionSection(value?: string | null): PredictionSection | undefined {
  // " World-Cup " becomes "world-cup", which the aliases turn into "sports". Null and undefined
  // pass through without throwing.
  const word = value?.trim().toLowerCase() ?? '';
  // Aliases come first, then the keys themselves, so "feed" is found in the second step. A Map has
  // no inherited names, so "constructor" stays unknown.
  return ALIASES.get(word) ?? findSection(word)?.key;
}

/**
 * An unknown word such as "traders" gives the home section. A caller that must tell unknown words
 * apart needs parsePredictionSection.
 */
export const resolvePredictionSection = (value?: string | null): PredictionSection =>
  parsePredictionSection(value) ?? PREDICTION_HOME_SECTION;

/**
 * Aliases don't count here: "up-or-down" has a route, "updown" gives undefined.
 */
export const getPredictionSectionRoute = (section: string): string | undefined => findSection(section)?.route;

export const getPredictionSectionRouteParams = (section: string) => ({ section });

/** What a search that starts in this section looks through. */
export function getPredictionSmartSearchScope(section?: string | null) {
  if (section === 'up-or-down') return 'up_or_down';
  if (section === 'sports') return 'sports';
  // Home, a missing section and an unknown word all search the markets.
  return section === 'feed' ? 'traders' : 'markets';
}

export const getPredictionNativeSearchScope = getPredictionSmartSearchScope;
