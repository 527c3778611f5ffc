/*
 * Holds the ways into the search and out of it. On the way in, a scope and a query are written
 * into the route's parameters, and the reader below takes them out again, checking the scope
 * against the known list. On the way out, a result's action is turned into a path, which the
 * caller has to open itself.
 */
import { segment } from '@/core/backendPaths';
import { openScreen } from '@/frame/navigationGuard';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import {
  getPredictionDetailRoute,
  getPredictionSportsGameRoute,
  getPredictionUpOrDownRoute,
} from '@/frame/routes/predictionRoutes';
import type { PredictionSmartSearchAction } from './answers/searchRecords';

/**
 * The type and the check below both follow from this list, so a new scope is added here alone.
 */
const SCOPES = ['all', 'markets', 'sports', 'up_or_down', 'traders', 'my_positions'] as const;

/** What a search looks through. "my_positions" are the person's own positions and what they watch. */
export type PredictionSmartSearchScope = (typeof SCOPES)[number];

export const isPredictionSmartSearchScope = (value: unknown): value is PredictionSmartSearchScope =>
  SCOPES.some((scope) => scope === value);

/**
 * Parameters come from outside the code's types: a repeated one counts by its first value, and a
 * scope that is not listed is dropped.
 */
export function resolvePredictionSmartSearchRouteParams(params: { scope?: RouteParam; query?: RouteParam }) {
  const scope = firstParam(params.scope);
  return {
    initialScope: isPredictionSmartSearchScope(scope) ? scope : undefined,
    initialQuery: params.query === undefined ? undefined : firstParam(params.query),
  };
}

export interface PredictionSmartSearchStart {
  initialScope?: PredictionSmartSearchScope;
  initialQuery?: string;
}

/** Opens the search over the present screen. */
export function openPredictionSmartSearchModal({
  initialScope,
  initialQuery,
}: PredictionSmartSearchStart = {}): void {
  // An empty text spreads to nothing, so neither an empty scope nor an empty query reaches the
  // route.
  const params = {
    ...(initialScope && { scope: initialScope }),
    ...(initialQuery && { query: initialQuery }),
  };
  openScreen({ pathname: '/prediction/search', params });
}

/**
 * Spellings are compared in lower case, so "Up-or-Down" is found as well.
 */
const ROUND_PLATFORMS = ['up_or_down', 'up-or-down', 'updown'];

export const isRoundPlatform = (platform: string | undefined): boolean =>
  ROUND_PLATFORMS.includes(platform?.toLowerCase() ?? '');

/** Where a result leads. Null: it filters the search instead. Undefined: nowhere that this version knows. */
export function getPredictionSmartSearchResultHref({
  action,
}: {
  action: PredictionSmartSearchAction;
}): string | null | undefined {
  switch (action.type) {
    case 'open_prediction':
      // Asked first, because a round can also come as an ordinary prediction and would otherwise
      // open the market's detail page.
      if (isRoundPlatform(action.platform)) return getPredictionUpOrDownRoute(action.slug);
      return action.platform === 'hyperliquid'
        ? `/hip4/${segment(action.slug)}`
        : getPredictionDetailRoute(action.slug);
    case 'open_up_or_down':
      return getPredictionUpOrDownRoute(action.slug);
    case 'open_sports_game':
      return getPredictionSportsGameRoute(action.gameId);
    case 'open_sports_league':
      // The segment is encoded, so an id such as "a?b" becomes "a%3Fb" and does not start a query
      // string.
      return `/sports/league/${segment(action.leagueId)}`;
    case 'open_trader':
      return `/prediction/trader/${segment(action.address)}`;
    case 'apply_filter':
      return null;
    // An action type that is not listed above ends here instead of throwing.
    default:
      return undefined;
  }
}

/** The same for a search that is shown as a tab. */
export const getPredictionNativeSearchResultHref = getPredictionSmartSearchResultHref;
