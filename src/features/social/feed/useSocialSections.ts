import { router, useLocalSearchParams } from 'expo-router';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { setGlobalTabBarMinimized, useGlobalTabBarMotionState } from '@/frame/tabs/tabBarMotion';

type SocialView = 'feed' | 'arena';
type SocialArena = 'traders' | 'clans';

/** Which part of the social tab is shown. The address tells, so that links can lead to each. */
export function useSocialSections() {
  const params = useLocalSearchParams<{ view?: RouteParam; arena?: RouteParam }>();
  const hasClans = useFeatureFlag('socialGuilds');
  const barMotion = useGlobalTabBarMotionState();
  const show = (next: { view?: SocialView; arena?: SocialArena }) => {
    // The next list may stand at its top, where the whole bar belongs.
    setGlobalTabBarMinimized(barMotion, 0);
    router.setParams(next);
  };
  const view: SocialView = firstParam(params.view) === 'arena' ? 'arena' : 'feed';
  const arena: SocialArena = hasClans && firstParam(params.arena) === 'clans' ? 'clans' : 'traders';
  return {
    view,
    arena,
    hasClans,
    showView: (next: SocialView) => show({ view: next }),
    showArena: (next: SocialArena) => show({ arena: next }),
  };
}
