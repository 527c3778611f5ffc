import { type MenuAction as NativeAction, MenuView as NativeMenuView } from '@react-native-menu/menu';
import { Platform, View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import type { MenuViewProps } from './MenuViewProps';
import { getMenuActionId, getVisibleActions, type MenuAction } from './menuActions';

/** The platform's drop-down menu on any trigger. */
export function MenuView({ actions, colorScheme, style, children, ...rest }: MenuViewProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={style}>
      <NativeMenuView {...rest} themeVariant={colorScheme} actions={toNativeActions(actions, colors.error)}>
        {children}
      </NativeMenuView>
    </View>
  );
}

/**
 * The platform's menu knows neither dividers nor pictures: inline groups become plain items. So do submenus of a
 * submenu, which it would not open.
 */
function toNativeActions(
  actions: readonly MenuAction[],
  errorColor: string,
  isSubmenu = false,
): NativeAction[] {
  return getVisibleActions(actions).flatMap((action) => {
    const { title, attributes, state, subactions = [] } = action;
    if (subactions.length > 0 && (action.displayInline || (isSubmenu && !attributes?.disabled))) {
      return toNativeActions(subactions, errorColor, isSubmenu);
    }
    const item = {
      id: getMenuActionId(action),
      title,
      titleColor: action.titleColor ?? (attributes?.destructive ? errorColor : undefined),
      attributes: {
        disabled: attributes?.disabled,
        // An iPhone has its own look for these, and no other colours. On Android it would replace ours.
        destructive: Platform.OS === 'ios' && attributes?.destructive,
      },
    };
    if (subactions.length > 0) return { ...item, subactions: toNativeActions(subactions, errorColor, true) };
    return state === 'on' ? { ...item, state } : item;
  });
}
