import { Redirect, router, useFocusEffect, useLocalSearchParams } from 'expo-router';
import { useCallback } from 'react';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';
import { getLegacyMarketsHref } from './legacyTargets';

const TRADER_ARENA = `${GLOBAL_DESTINATION_ROUTES.feed}?view=arena&arena=traders` as const;

export function LegacyMarketsCompatibilityRoute() {
  return <Redirect href={getLegacyMarketsHref(useLocalSearchParams())} />;
}

export function YouCompatibilityRoute() {
  return <Redirect href="/account" />;
}

/** Finding traders has become a part of the social tab. */
export function TraderDiscoveryRoute() {
  // Back to the tab's own screen, where there is one: a plain redirect would lay a second over it.
  useFocusEffect(useCallback(() => router.dismissTo(TRADER_ARENA), []));
  return null;
}

export function LegacyPortfolioRoute() {
  // A plain redirect would lay a second set of tabs over those that are open.
  useFocusEffect(useCallback(() => router.dismissTo(GLOBAL_DESTINATION_ROUTES.portfolio), []));
  return null;
}

/** The markets' address on the website, which shared links carry. */
export function WebMarketsRoute() {
  useFocusEffect(useCallback(() => router.dismissTo(GLOBAL_DESTINATION_ROUTES.markets), []));
  return null;
}
