import { type Href, router, useFocusEffect, useLocalSearchParams } from 'expo-router';
import { useCallback } from 'react';
import { getPredictionDetailRoute } from '@/frame/routes/predictionRoutes';
import { GLOBAL_DESTINATION_ROUTES as TABS } from '@/frame/tabs/destinations';
import { NotFoundScreen } from './NotFoundScreen';

/** For an address that no route has. One of an earlier version leads to what has taken its place. */
export function UnknownAddressRoute() {
  const path = useLocalSearchParams()['not-found'];
  const target = getRetiredAddressTarget([path ?? []].flat());
  return target ? <Onward target={target} /> : <NotFoundScreen />;
}

function getRetiredAddressTarget([first, id, ...others]: readonly string[]): string | undefined {
  if (first === 'market' || first === 'predict') {
    return id && others.length === 0 ? getPredictionDetailRoute(id) : TABS.markets;
  }
  if (first === 'hyperliquid') return TABS.markets;
  return first === 'token' || first === 'spot' ? TABS.portfolio : undefined;
}

function Onward({ target }: { target: string }) {
  // A plain redirect would lay a second set of tabs over those that are open.
  useFocusEffect(useCallback(() => router.dismissTo(target as Href), [target]));
  return null;
}
