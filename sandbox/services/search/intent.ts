import { LEAGUES, SPORTS } from '../../world/markets/catalogue/leagues.ts';
import { FACET_KEYS, type FacetKey } from './entries.ts';

export interface Intent {
  /** What is left to look for in texts. */
  words: readonly string[];
  filters: Record<FacetKey, string[]>;
  sort?: string;
  onlyPicks: boolean;
}

interface Meaning {
  filter?: readonly [FacetKey, string];
  sort?: string;
  onlyPicks?: true;
}

/** Phrases that say how to search, not what for. The longer of two that begin alike stands first. */
const MEANINGS: readonly (readonly [phrase: string, meaning: Meaning])[] = [
  ['my picks', { onlyPicks: true }],
  ['top volume', { sort: 'volume_desc', filter: ['statuses', 'open'] }],
  ['ending soon', { sort: 'ending_soon' }],
  ['up or down', { filter: ['platforms', 'up_or_down'] }],
  ['live now', { filter: ['statuses', 'live'] }],
  ['live', { filter: ['statuses', 'live'] }],
  // The Premier League is not Russia's. "sea", "den" and "por" are words, too.
  ...[...LEAGUES]
    .sort((one, other) => other.name.length - one.name.length)
    .flatMap(({ id, name, isSmall }) =>
      [name.toLowerCase(), ...(isSmall ? [] : [id])].map(
        (phrase) => [phrase, { filter: ['leagues', id] }] as const,
      ),
    ),
  ...SPORTS.map(({ id }) => [id, { filter: ['sports', id] }] as const),
];

/** What the words of a query mean. */
export function readIntent(query: string): Intent {
  let text = ` ${query.toLowerCase().replace(/\s+/g, ' ').trim()} `;
  const intent: Omit<Intent, 'words'> = {
    filters: { platforms: [], sports: [], leagues: [], marketTypes: [], statuses: [] },
    onlyPicks: false,
  };
  for (const [phrase, { filter, sort, onlyPicks }] of MEANINGS) {
    if (!text.includes(` ${phrase} `)) continue;
    text = text.replace(` ${phrase} `, ' ');
    if (filter && !intent.filters[filter[0]].includes(filter[1])) intent.filters[filter[0]].push(filter[1]);
    intent.sort ??= sort;
    intent.onlyPicks ||= onlyPicks === true;
  }
  return { ...intent, words: text.split(' ').filter(Boolean) };
}

export const entitiesOf = ({ filters }: Intent) =>
  FACET_KEYS.flatMap((key) => filters[key].map((slug) => ({ type: key, slug })));
