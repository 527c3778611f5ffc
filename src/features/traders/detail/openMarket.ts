import { openScreen } from '@/frame/navigationGuard';
import { getPredictionDetailRoute } from '@/frame/routes/predictionRoutes';
import { getTraderHighlightRouteIdentifier } from '../highlights/highlightRoute';

type MarketNames = Parameters<typeof getTraderHighlightRouteIdentifier>[0];

/** Opens the market of a trade or a position. Missing for one that names no market. */
export function getMarketOpener(identifier: string | null | undefined): (() => void) | undefined {
  if (!identifier) return undefined;
  return () => openScreen(getPredictionDetailRoute(identifier));
}

export const getPositionOpener = (position: MarketNames) =>
  getMarketOpener(getTraderHighlightRouteIdentifier(position));
