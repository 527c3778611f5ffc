import { Redirect, router, useFocusEffect, useLocalSearchParams } from 'expo-router';
import { useCallback } from 'react';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';
import { getLegacyMarketsHref } from './legacyTargets';

export function LegacyMarketsCompatibilityRoute() {
  return <Redirect href={getLegacyMarketsHref(useLocalSearchParams())} />;
}

export function YouCompatibilityRoute() {
  return <Redirect href="/account" />;
}

export function LegacyPortfolioRoute() {
  // A plain redirect would lay a second set of tabs over those that are open.
  useFocusEffect(useCallback(() => router.dismissTo(GLOBAL_DESTINATION_ROUTES.portfolio), []));
  return null;
}
