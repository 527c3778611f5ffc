/*
 * Gives tags the names they are shown by, and lists the categories of the explore page as plain
 * data. A category's slug and its filter are kept apart because they need not agree: `trending`
 * filters nothing out, and `mentions` goes by theme where the others go by tag. With `as const`
 * the slugs, kinds and modules keep their literal types, and the list is readonly to the type
 * checker.
 */
import { leagueById } from './leagues.ts';

/** Tags whose labels are more than their slug with capitals. */
const LABELS: Record<string, string> = {
  ai: 'AI',
  atp: 'ATP',
  bnb: 'BNB',
  btc: 'Bitcoin',
  'climate-science': 'Climate & Science',
  cs2: 'CS2',
  doge: 'Dogecoin',
  epl: 'EPL',
  eth: 'Ethereum',
  fed: 'Fed',
  'global-elections': 'Global Elections',
  lol: 'LoL',
  nba: 'NBA',
  sol: 'Solana',
  tv: 'TV',
  'up-or-down': 'Up or Down',
  'world-cup': 'World Cup',
  xrp: 'XRP',
};

/**
 * Looks in the table first, so a label there wins over the name of a league with the same slug.
 * What neither knows gets capitals: "real-estate" becomes "Real Estate", as the first letter has
 * no hyphen before it and the second trades its hyphen for a space. Only a hyphen before a small
 * letter is replaced, so "top-10" becomes "Top-10".
 */
export const tagLabel = (slug: string): string =>
  LABELS[slug] ??
  leagueById(slug)?.name ??
  slug.replace(/(^|-)([a-z])/g, (_, gap: string, letter: string) => (gap ? ' ' : '') + letter.toUpperCase());

/** The categories of the explore page, in its order, with what is said about them. */
export const EXPLORE_CATEGORIES = [
  {
    slug: 'trending',
    description: 'What people are trading right now.',
    filter: { kind: 'all', value: '' },
    modules: ['markets'],
  },
  {
    slug: 'sports',
    description: 'Games, leagues and champions.',
    filter: { kind: 'tag', value: 'sports' },
    modules: ['live_games', 'top_leagues', 'markets'],
  },
  {
    slug: 'politics',
    description: 'Elections, bills and people in office.',
    filter: { kind: 'tag', value: 'politics' },
    modules: ['markets'],
  },
  {
    slug: 'crypto',
    description: 'Coin prices by the minute, the day and the month.',
    filter: { kind: 'tag', value: 'crypto' },
    modules: ['markets'],
  },
  {
    slug: 'esports',
    description: 'Series and tournaments.',
    filter: { kind: 'tag', value: 'esports' },
    modules: ['esports_games', 'markets'],
  },
  {
    slug: 'finance',
    description: 'Stocks, companies and commodities.',
    filter: { kind: 'tag', value: 'finance' },
    modules: ['ticker_filters', 'markets'],
  },
  {
    slug: 'economy',
    description: 'Rates, prices and jobs.',
    filter: { kind: 'tag', value: 'economy' },
    modules: ['markets'],
  },
  {
    slug: 'tech',
    description: 'Launches, models and machines.',
    filter: { kind: 'tag', value: 'tech' },
    modules: ['markets'],
  },
  {
    slug: 'culture',
    description: 'Films, music and awards.',
    filter: { kind: 'tag', value: 'culture' },
    modules: ['markets'],
  },
  {
    slug: 'geopolitics',
    description: 'Treaties, borders and conflicts.',
    filter: { kind: 'tag', value: 'geopolitics' },
    modules: ['markets'],
  },
  {
    slug: 'world',
    description: 'News from everywhere.',
    filter: { kind: 'tag', value: 'world' },
    modules: ['markets'],
  },
  {
    slug: 'climate-science',
    description: 'Weather, climate and discoveries.',
    filter: { kind: 'tag', value: 'climate-science' },
    modules: ['markets'],
  },
  {
    slug: 'mentions',
    description: 'What will be said, and how often.',
    filter: { kind: 'theme', value: 'mentions' },
    modules: ['markets'],
  },
] as const;
