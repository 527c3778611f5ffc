import { formatSetName } from '@/core/sports/gameTexts';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { findWinnerAskedFor, resolveMoneylineMarkets } from '@/core/sports/moneyline';
import { namesDraw } from '@/core/sports/teamWords';
import type { Translate } from '@/core/translate';
import { t } from '@/ui/language';
import { getMarketTypeLabel } from '../markets/gameTabs';

export type TerminalMarketListItem =
  | { type: 'market'; id: string; market: SportsMarket }
  /** Home, draw and away of one game, drawn as one row. */
  | {
      type: 'three_way_moneyline';
      id: string;
      homeMarket: SportsMarket;
      drawMarket: SportsMarket;
      awayMarket: SportsMarket;
    };

/** The markets of one kind, and in tennis of one set. */
export interface TerminalMarketSection {
  id: string;
  title: string;
  /** How many markets it holds; a row may stand for three. */
  count: number;
  items: readonly TerminalMarketListItem[];
  /** The same items when they differ only by their line. */
  selectorItems: readonly TerminalMarketListItem[];
  usesSelector: boolean;
}

/** Feeds have more than one name for some kinds. */
const MARKET_TYPE_ALIASES: Partial<Record<string, string>> = {
  h2h: 'moneyline',
  spreads: 'spread',
  total_goals: 'totals',
};

const teamTotals = () => t('sports.sections.teamTotals', 'Team Totals');

const SECTION_TITLES: Partial<Record<string, () => string>> = {
  moneyline: () => t('sports.sections.moneyline', 'Moneyline'),
  spread: () => t('sports.sections.spread', 'Spread'),
  totals: () => t('sports.sections.total', 'Total'),
  first_half_moneyline: () => t('sports.sections.firstHalfMoneyline', '1st Half Moneyline'),
  first_half_spreads: () => t('sports.sections.firstHalfSpread', '1st Half Spread'),
  first_half_totals: () => t('sports.sections.firstHalfTotal', '1st Half Total'),
  both_teams_to_score: () => t('sports.sections.bothTeamsToScore', 'Both Teams To Score'),
  double_chance: () => t('sports.sections.doubleChance', 'Double Chance'),
  soccer_team_totals: teamTotals,
  soccer_home_team_totals: teamTotals,
  soccer_away_team_totals: teamTotals,
  soccer_first_half_team_totals: () => t('sports.sections.firstHalfTeamTotals', '1st Half Team Totals'),
  soccer_second_half_team_totals: () => t('sports.sections.secondHalfTeamTotals', '2nd Half Team Totals'),
  soccer_exact_score: () => t('sports.sections.exactScore', 'Exact Score'),
  soccer_halftime_result: () => t('sports.sections.halftimeResult', 'Half Time Result'),
};

/** Every type that the feed gives markets that differ by a line; the last words also cover other sports. */
const LINE_MARKET_TYPES = /^total_goals$|spread|handicap|totals/;

const toPositiveInteger = (digits: string | undefined): number | null => Number(digits) || null;

/** The tennis set that a market is about. */
export function getMarketSetNumber(market: SportsMarket): number | null {
  if (/tennis_first_set/i.test(market.sportsMarketType ?? '')) return 1;
  const text = [market.question, market.groupItemTitle, market.slug].filter(Boolean).join(' ');
  return toPositiveInteger(/\bset\s*(\d+)\b/i.exec(text)?.[1]);
}

/** The tennis set that is being played. */
export function getCurrentTennisSet({ live, period = '' }: HubGame): number | null {
  return live ? toPositiveInteger(/^(?:set\s*|s)(\d+)\b/i.exec(period)?.[1]) : null;
}

export function isMarketPeriodFinished(market: SportsMarket, game: HubGame): boolean {
  const [own, current] = [getMarketSetNumber(market), getCurrentTennisSet(game)];
  return own !== null && current !== null && own < current;
}

function getSectionType({ sportsMarketType }: SportsMarket): string {
  const type = sportsMarketType || 'other';
  return MARKET_TYPE_ALIASES[type] ?? type;
}

function getSectionKey(market: SportsMarket): string {
  const [type, set] = [getSectionType(market), getMarketSetNumber(market)];
  return set === null || /(^|_)first_set(_|$)/i.test(type) ? type : `${type}::set-${set}`;
}

/** Says which set it is about, in place of the "set" that the type's own name may hold. */
function getSectionTitle(type: string, set: number | null): string {
  const title = SECTION_TITLES[type]?.() ?? getMarketTypeLabel(type);
  if (set === null) return title;
  const named = /\bfirst set\b/i.test(title) ? /\bfirst set\b/i : /\bset\b/i;
  // Only the feed's own English names have the word in them.
  return named.test(title) ? title.replace(named, `Set ${set}`) : `${title} · ${formatSetName(set)}`;
}

/** The rows of one section's markets. Home, draw and away share a row when all three are there. */
export function buildTerminalMarketListItems(
  markets: readonly SportsMarket[],
  game: HubGame,
): TerminalMarketListItem[] {
  const { homeMarket, drawMarket, awayMarket, isThreeWay } = resolveMoneylineMarkets(game);
  const isHere = (market: SportsMarket | undefined) => markets.some(({ id }) => id === market?.id);
  const toItem = (market: SportsMarket) => ({ type: 'market' as const, id: market.id, market });
  if (!isThreeWay || !homeMarket || !drawMarket || !awayMarket) return markets.map(toItem);
  if (![homeMarket, drawMarket, awayMarket].every(isHere)) return markets.map(toItem);
  const ids = [homeMarket.id, drawMarket.id, awayMarket.id];
  const threeWay: TerminalMarketListItem = {
    type: 'three_way_moneyline',
    id: `three-way-${ids.join('-')}`,
    homeMarket,
    drawMarket,
    awayMarket,
  };
  const first = markets.find(({ id }) => ids.includes(id));
  return markets.flatMap((market): TerminalMarketListItem[] => {
    if (!ids.includes(market.id)) return [toItem(market)];
    return market === first ? [threeWay] : [];
  });
}

/** The markets that stand behind a row. */
export const marketsOfItem = (item: TerminalMarketListItem): SportsMarket[] =>
  item.type === 'market' ? [item.market] : [item.homeMarket, item.drawMarket, item.awayMarket];

/** A game's markets by kind, in the order in which the kinds first appear; finished sets come last. */
export function buildTerminalMarketSections(
  markets: readonly SportsMarket[],
  game: HubGame,
): TerminalMarketSection[] {
  const groups = new Map<string, [SportsMarket, ...SportsMarket[]]>();
  for (const market of markets) {
    const key = getSectionKey(market);
    const group = groups.get(key);
    if (group) group.push(market);
    else groups.set(key, [market]);
  }
  const sections = [...groups].map(([key, group]): TerminalMarketSection => {
    const items = buildTerminalMarketListItems(group, game);
    const usesSelector =
      group.length > 1 &&
      group.every(({ sportsMarketType }) => LINE_MARKET_TYPES.test(sportsMarketType ?? ''));
    return {
      id: key.replace('::', '-'),
      title: getSectionTitle(getSectionType(group[0]), getMarketSetNumber(group[0])),
      count: group.length,
      items,
      selectorItems: usesSelector ? items : [],
      usesSelector,
    };
  });
  const isFinished = ({ items }: TerminalMarketSection) =>
    items.flatMap(marketsOfItem).every((market) => isMarketPeriodFinished(market, game));
  return [
    ...sections.filter((section) => !isFinished(section)),
    ...sections.filter((section) => isFinished(section)),
  ];
}

/** Whom a winner market with one side to buy stands for: a team, the draw, or what its question names. */
export function getNegRiskMoneylineLabel(market: SportsMarket, game: HubGame, t: Translate): string {
  const drawLabel = () => t('sports.common.draw', 'Draw');
  const { homeMarket, drawMarket, awayMarket, isThreeWay } = resolveMoneylineMarkets(game);
  if (isThreeWay) {
    if (market.id === drawMarket?.id) return drawLabel();
    if (market.id === homeMarket?.id) return game.homeTeam.name;
    if (market.id === awayMarket?.id) return game.awayTeam.name;
  }
  const question = market.question ?? '';
  if (namesDraw(question)) return drawLabel();
  const side = findWinnerAskedFor(question, game);
  if (side) return game[`${side}Team`].name;
  const subject = question
    .replace(/^will\s+/i, '')
    .replace(/\s+win.*$/i, '')
    .trim();
  return subject || market.outcomes[0] || t('sports.common.yes', 'Yes');
}

/** What one share costs, in whole cents. */
export function formatSportsBuyPrice(price: number | null | undefined): string {
  if (typeof price !== 'number' || !Number.isFinite(price)) return '--';
  if (price > 0 && price < 0.01) return '<1¢';
  if (price > 0.99 && price < 1) return '>99¢';
  // 0.505 × 100 is a little less than 50.5.
  return `${Math.round(Number((price * 100).toFixed(6)))}¢`;
}
