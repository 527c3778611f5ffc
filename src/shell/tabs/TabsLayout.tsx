import { isLiquidGlassAvailable } from 'expo-glass-effect';
import { usePathname } from 'expo-router';
import { type BottomTabBarProps, default as Tabs } from 'expo-router/js-tabs';
import { useDeferredValue } from 'react';
import { Platform } from 'react-native';
import { useAuth } from '@/core/auth/AuthProvider';
import {
  GLOBAL_DESTINATIONS,
  type GlobalDestination,
  getGlobalTabDestinationForPath,
  getTabScreenName,
} from '@/frame/tabs/destinations';
import {
  GlobalTabBarMotionProvider,
  setGlobalTabBarMinimized,
  useGlobalTabBarMotionState,
} from '@/frame/tabs/tabBarMotion';
import { GlobalTabReselectProvider, useGlobalTabReselect } from '@/frame/tabs/tabReselect';
import { useTranslation } from '@/ui/language';
import { TabsDock } from '../docks/TabsDock';
import { RootTabSwipeMenu } from '../menus/RootTabSwipeMenu';
import { NuvraGlassTabBar } from './NuvraGlassTabBar';
import { SystemTabs } from './system/SystemTabs';
import type { SystemTabsProps } from './system/systemTabsProps';
import { shouldUseCustomGlobalTabBar } from './system/tabBarChoice';
import { nameTabs } from './tabNames';

const usesOwnBar = shouldUseCustomGlobalTabBar(Platform.OS, isLiquidGlassAvailable());

/** The five tabs. */
export function TabsLayout() {
  return (
    <GlobalTabReselectProvider>
      <GlobalTabBarMotionProvider>
        <RootTabSwipeMenu>
          <TabsDock floating={usesOwnBar}>
            <NativeTabsNavigator />
          </TabsDock>
        </RootTabSwipeMenu>
      </GlobalTabBarMotionProvider>
    </GlobalTabReselectProvider>
  );
}

/** The rules of a press are the same under the app's own bar and under the system's. */
function NativeTabsNavigator() {
  const { t } = useTranslation();
  const { user } = useAuth();
  const current = getGlobalTabDestinationForPath(usePathname());
  // What covers the tabs is drawn before they learn of it.
  const last = useDeferredValue(current);
  const active = current ?? last;
  const motion = useGlobalTabBarMotionState();
  const reselect = useGlobalTabReselect();
  const expand = () => setGlobalTabBarMinimized(motion, 0);
  const tabs: SystemTabsProps = {
    avatarUri: user?.avatar || undefined,
    labels: nameTabs(t),
    onTabPress(routeName) {
      expand();
      const pressed = getGlobalTabDestinationForPath(`/${routeName}`);
      if (pressed && pressed === active) reselect(pressed);
    },
    onTabFocus: expand,
  };
  if (!usesOwnBar && SystemTabs) return <SystemTabs {...tabs} />;
  return <GlassTabs {...tabs} active={active} />;
}

type GlassTabsProps = SystemTabsProps & { active: GlobalDestination | null };

function GlassTabs(tabs: GlassTabsProps) {
  return (
    <Tabs
      backBehavior="initialRoute"
      screenOptions={{ headerShown: false }}
      screenListeners={({ route }) => ({
        tabPress(event) {
          if (!event.defaultPrevented) tabs.onTabPress(route.name);
        },
        focus: () => tabs.onTabFocus(),
      })}
      tabBar={(props) => <TabBar {...props} {...tabs} />}
    >
      {GLOBAL_DESTINATIONS.map((destination) => (
        <Tabs.Screen key={destination} name={getTabScreenName(destination)} />
      ))}
      {/* Old links pass through here. The bar has no place for it. */}
      <Tabs.Screen name="markets" />
    </Tabs>
  );
}

/** The app's own bar, speaking the navigator's language. */
function TabBar({
  state,
  emitter,
  navigateToTab,
  active,
  avatarUri,
  labels,
}: BottomTabBarProps & GlassTabsProps) {
  const press = (destination: GlobalDestination) => {
    const route = state.routes.find(({ name }) => name === getTabScreenName(destination));
    if (!route) return;
    const { defaultPrevented } = emitter.emit({
      type: 'tabPress',
      target: route.key,
      canPreventDefault: true,
    });
    if (!defaultPrevented && destination !== active) navigateToTab(route.key);
  };
  return (
    <NuvraGlassTabBar activeDestination={active} avatarUri={avatarUri} labels={labels} onPress={press} />
  );
}
