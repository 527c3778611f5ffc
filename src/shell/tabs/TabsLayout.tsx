import { Redirect, usePathname } from 'expo-router';
import { type BottomTabBarProps, default as Tabs } from 'expo-router/js-tabs';
import { useAuth } from '@/core/auth/AuthProvider';
import { useSession } from '@/core/session';
import {
  GLOBAL_DESTINATION_ROUTES,
  GLOBAL_DESTINATIONS,
  type GlobalDestination,
  getGlobalTabDestinationForPath,
} from '@/frame/tabs/destinations';
import {
  GlobalTabBarMotionProvider,
  setGlobalTabBarMinimized,
  useGlobalTabBarMotionState,
} from '@/frame/tabs/tabBarMotion';
import { GlobalTabReselectProvider, useGlobalTabReselect } from '@/frame/tabs/tabReselect';
import { useTranslation } from '@/ui/language';
import { NuvraGlassTabBar } from './NuvraGlassTabBar';

/** The five tabs. They belong to somebody who is signed in or looks around as a guest. */
export function TabsLayout() {
  const { isSignedIn } = useSession();
  const { isGuestMode } = useAuth();
  if (!isSignedIn && !isGuestMode) return <Redirect href="/" />;
  return (
    <GlobalTabReselectProvider>
      <GlobalTabBarMotionProvider>
        <TabsNavigator />
      </GlobalTabBarMotionProvider>
    </GlobalTabReselectProvider>
  );
}

/** The name of a tab's screen among the routes. */
const screenName = (destination: GlobalDestination): string =>
  GLOBAL_DESTINATION_ROUTES[destination].slice('/(tabs)/'.length);

function TabsNavigator() {
  const active = getGlobalTabDestinationForPath(usePathname());
  const motion = useGlobalTabBarMotionState();
  const reselect = useGlobalTabReselect();
  const expand = () => setGlobalTabBarMinimized(motion, 0);
  return (
    <Tabs
      backBehavior="initialRoute"
      screenOptions={{ headerShown: false }}
      screenListeners={({ route }) => ({
        tabPress(event) {
          if (event.defaultPrevented) return;
          expand();
          const pressed = getGlobalTabDestinationForPath(`/${route.name}`);
          if (pressed && pressed === active) reselect(pressed);
        },
        focus: expand,
      })}
      tabBar={(props) => <TabBar {...props} active={active} />}
    >
      {GLOBAL_DESTINATIONS.map((destination) => (
        <Tabs.Screen key={destination} name={screenName(destination)} />
      ))}
    </Tabs>
  );
}

/** The app's own bar, speaking the navigator's language. */
function TabBar({
  state,
  emitter,
  navigateToTab,
  active,
}: BottomTabBarProps & { active: GlobalDestination | null }) {
  const { t } = useTranslation();
  const { user } = useAuth();
  const press = (destination: GlobalDestination) => {
    const route = state.routes.find(({ name }) => name === screenName(destination));
    if (!route) return;
    const { defaultPrevented } = emitter.emit({
      type: 'tabPress',
      target: route.key,
      canPreventDefault: true,
    });
    if (!defaultPrevented && destination !== active) navigateToTab(route.key);
  };
  return (
    <NuvraGlassTabBar
      activeDestination={active}
      avatarUri={user?.avatar || undefined}
      labels={{
        markets: t('tabs.markets', 'Markets'),
        'up-down': t('tabs.upDown', 'Up/Down'),
        sports: t('tabs.sports', 'Sports'),
        feed: t('tabs.feed', 'Social'),
        portfolio: t('tabs.portfolio', 'Portfolio'),
      }}
      onPress={press}
    />
  );
}
