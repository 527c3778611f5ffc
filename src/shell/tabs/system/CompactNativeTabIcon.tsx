import { NativeTabs } from 'expo-router/native-tabs';
import type { GlobalDestination } from '@/frame/tabs/destinations';
import { ROUNDED_NATIVE_TAB_AVATAR_SCALE, ROUNDED_NATIVE_TAB_AVATAR_SIZE } from './RoundedNativeTabAvatar';

/** The system's bar takes pictures only. `tools/drawTabIcons.mjs` draws them from `tabMarks`. */
export const NUVRA_TAB_ICON_ASSETS: Readonly<Record<GlobalDestination, number>> = {
  markets: require('@assets/icons/tabs/markets.png'),
  'up-down': require('@assets/icons/tabs/up-down.png'),
  sports: require('@assets/icons/tabs/sports.png'),
  feed: require('@assets/icons/tabs/feed.png'),
  portfolio: require('@assets/icons/tabs/portfolio.png'),
};

export const NUVRA_TAB_ICON_SELECTED_ASSETS: Readonly<Record<GlobalDestination, number>> = {
  markets: require('@assets/icons/tabs/markets-selected.png'),
  'up-down': require('@assets/icons/tabs/up-down-selected.png'),
  sports: require('@assets/icons/tabs/sports-selected.png'),
  feed: require('@assets/icons/tabs/feed-selected.png'),
  portfolio: require('@assets/icons/tabs/portfolio-selected.png'),
};

/** The icon of one tab of the system's bar: a shape that it tints, or the person's picture as it is. */
export function CompactNativeTabIcon({ name, avatarUri }: { name: GlobalDestination; avatarUri?: string }) {
  // The bar calls this as a plain function, where the compiler's cache has no place.
  'use no memo';
  if (name === 'portfolio' && avatarUri) {
    const size = ROUNDED_NATIVE_TAB_AVATAR_SIZE;
    const src = { uri: avatarUri, width: size, height: size, scale: ROUNDED_NATIVE_TAB_AVATAR_SCALE };
    return <NativeTabs.Trigger.Icon src={src} renderingMode="original" />;
  }
  const src = { default: NUVRA_TAB_ICON_ASSETS[name], selected: NUVRA_TAB_ICON_SELECTED_ASSETS[name] };
  return <NativeTabs.Trigger.Icon src={src} renderingMode="template" />;
}
