import { useGlobalSearchParams, usePathname } from 'expo-router';
import { decodeText } from '@/core/records';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { buildMarketRoomId, buildSocialPostRoomId, type ChatRoomId, GLOBAL_ROOM_ID } from './chatRooms';

/** Addresses below "/prediction/" that are no market's. */
const PREDICTION_PAGES = new Set([
  'index',
  'positions',
  'signals',
  'signal-dashboard',
  'baskets',
  'social',
  'trader',
  'create',
  'search',
  'watchlist',
  'category',
  'cross-venue',
  'first-prediction',
]);
const PERPS_PAGES = new Set(['index', 'orders']);

/** The room that belongs to a screen's address. */
export function roomOfPath(path: string, conditionId: string): ChatRoomId {
  const parts = path.split('?')[0]?.split('/').filter(Boolean).map(decodeText) ?? [];
  const isInTabs = parts[0] === '(tabs)';
  const [area, page, kind, id] = isInTabs ? parts.slice(1) : parts;
  if (area === 'prediction' && page === 'social' && kind === 'post' && id) return buildSocialPostRoomId(id);
  if (area === 'prediction' && page && !PREDICTION_PAGES.has(page))
    return buildMarketRoomId('polymarket', page);
  if (area === 'perps' && page && !PERPS_PAGES.has(page)) return buildMarketRoomId('hyperliquid', page);
  if (area === 'chat' && page && !isInTabs) return page;
  return conditionId ? buildMarketRoomId('polymarket', conditionId) : GLOBAL_ROOM_ID;
}

/** The room that belongs to the screen in front. */
export function useCurrentRoomId(): ChatRoomId {
  const { conditionId } = useGlobalSearchParams<{ conditionId?: RouteParam }>();
  return roomOfPath(usePathname(), firstParam(conditionId));
}
