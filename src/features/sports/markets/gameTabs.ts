import type { HubGame } from '@/core/sports/hubGame';
import { isSoccerGame } from '@/core/sports/leagues';
import { t } from '@/ui/language';

type MarketsByType = HubGame['marketsByType'];

/** One tab over the markets of a game. */
export interface GameTab {
  id: string;
  label: string;
  types: readonly string[];
  /** How many markets are under it. */
  count: number;
}

interface TabPlan {
  id: string;
  label: () => string;
  types: readonly string[];
}

const inMain = () => t('sports.tabs.main', 'Main');
const inHalves = () => t('sports.tabs.halves', 'Halves');
const inProps = () => t('sports.tabs.props', 'Props');

const SOCCER_TABS: readonly TabPlan[] = [
  {
    id: 'markets',
    label: inMain,
    types: [
      'moneyline',
      'h2h',
      'spreads',
      'spread',
      'totals',
      'total_goals',
      'soccer_team_totals',
      'soccer_home_team_totals',
      'soccer_away_team_totals',
      'double_chance',
      'both_teams_to_score',
      'soccer_team_to_advance',
      'soccer_extra_time',
      'soccer_penalty_shootout',
    ],
  },
  {
    id: 'halves',
    label: inHalves,
    types: ['first', 'second'].flatMap((half) => [
      `${half}_half_moneyline`,
      `${half}_half_spreads`,
      `${half}_half_totals`,
      `soccer_${half}_half_team_totals`,
      `both_teams_to_score_${half}_half`,
      `soccer_both_teams_to_score_${half}_half`,
    ]),
  },
  {
    id: 'props',
    label: inProps,
    types: ['soccer_first_to_score', 'soccer_anytime_goalscorer', 'total_corners', 'total_cards'],
  },
  {
    id: 'score',
    label: () => t('sports.tabs.score', 'Score'),
    types: ['soccer_exact_score', 'soccer_halftime_result'],
  },
];

const OTHER_TABS: readonly TabPlan[] = [
  { id: 'markets', label: inMain, types: ['moneyline', 'h2h', 'spreads', 'spread', 'totals'] },
  {
    id: 'halves',
    label: inHalves,
    types: ['first_half_moneyline', 'first_half_spreads', 'first_half_totals'],
  },
];

/** Of the types that no tab plans for, these come first. */
const FIRST_PROPS = ['points', 'rebounds', 'assists', 'anytime_touchdowns', 'goals'];

/** The tabs of a game's markets; whatever no tab plans for stands in one more at the end. */
export function buildGameTabs(markets: MarketsByType, league: string): GameTab[] {
  const countOf = (types: readonly string[]) =>
    types.reduce((sum, type) => sum + (markets[type]?.length ?? 0), 0);
  const isSoccer = isSoccerGame({ league, marketsByType: markets });
  const plans = isSoccer ? SOCCER_TABS : OTHER_TABS;
  const tabs = plans.map(({ id, label, types }) => ({ id, label: label(), types, count: countOf(types) }));

  const planned = new Set(plans.flatMap(({ types }) => types));
  const left = Object.keys(markets).filter((type) => !planned.has(type) && countOf([type]) > 0);
  const rest = [...new Set([...FIRST_PROPS.filter((type) => left.includes(type)), ...left])];
  const last = isSoccer
    ? { id: 'more', label: t('sports.tabs.more', 'More') }
    : { id: 'props', label: inProps() };
  return [...tabs, { ...last, types: rest, count: countOf(rest) }].filter(({ count }) => count > 0);
}

/** A market type in words: "soccer_first_to_score" reads "First To Score". */
export const getMarketTypeLabel = (type: string): string =>
  type
    .replace(/^soccer_/, '')
    .split(/[_\s-]+/)
    .filter(Boolean)
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ');
