import { type Href, router, useFocusEffect, useLocalSearchParams } from 'expo-router';
import { useCallback } from 'react';
import { isRetiredSportsLeague } from '@/core/sports/retiredLeagues';
import { firstParam } from '@/frame/routeParams';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';
import { GlobalTabBarMotionProvider } from '@/frame/tabs/tabBarMotion';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { LeaguePage } from './LeaguePage';

/** The screen of "/sports/league/[leagueId]". A league that is over has no page any more. */
export function LeagueDetailScreen() {
  const leagueId = firstParam(useLocalSearchParams().leagueId);
  return isRetiredSportsLeague(leagueId) ? <ToSportsTab /> : <ActiveLeagueDetailScreen leagueId={leagueId} />;
}

function ToSportsTab() {
  // A plain redirect would lay a second set of tabs over those that are open.
  useFocusEffect(useCallback(() => router.dismissTo(GLOBAL_DESTINATION_ROUTES.sports as Href), []));
  return null;
}

export const ActiveLeagueDetailScreen = ({ leagueId }: { leagueId: string }) => (
  <GlobalTabBarMotionProvider>
    <ScreenWrapper safeAreaEdges={['top', 'left', 'right']} testID="sports.league">
      <LeaguePage key={leagueId} leagueId={leagueId} />
    </ScreenWrapper>
  </GlobalTabBarMotionProvider>
);
