import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { getMoneyline } from '@/core/sports/moneyline';
import type { GameTab } from '../../markets/gameTabs';

/** The winner block at the top of the page has these. */
const WINNER_TYPES = ['moneyline', 'h2h'];

export const hasWinnerTypes = ({ types }: Pick<GameTab, 'types'>): boolean =>
  types.some((type) => WINNER_TYPES.includes(type));

/** The markets that are listed under a tab. */
export const getListedMarkets = (
  { marketsByType }: Pick<HubGame, 'marketsByType'>,
  tab: Pick<GameTab, 'types'> | undefined,
): SportsMarket[] =>
  (tab?.types ?? [])
    .filter((type) => !WINNER_TYPES.includes(type))
    .flatMap((type) => marketsByType[type] ?? []);

/** The tokens whose prices the page shows. An esports match has its markets under its own tabs, all within reach. */
export function getShownTokenIds(game: HubGame, listed: readonly SportsMarket[]): string[] {
  const shown = game.esports ? game.markets : [...getMoneyline(game), ...listed];
  const tokenIds = shown.flatMap(({ clobTokenIds, negRisk }) => clobTokenIds.slice(0, negRisk ? 1 : 2));
  return [...new Set(tokenIds)];
}
