import type { ReactNode, Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { MenuAction, MenuHandle, MenuPressEvent } from './menuActions';

export interface MenuViewProps {
  actions: readonly MenuAction[];
  onPressAction?: (event: MenuPressEvent) => void;
  onOpenMenu?: () => void;
  onCloseMenu?: () => void;
  shouldOpenOnLongPress?: boolean;
  /** For the phone's own menu, where it must not follow the app's theme. */
  colorScheme?: 'light' | 'dark';
  /** Not shown: menus have no title here. */
  title?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  /** The trigger. It brings its own role and label. */
  children: ReactNode;
  ref?: Ref<MenuHandle>;
}
