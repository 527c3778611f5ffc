import { type MenuAction as NativeAction, MenuView as NativeMenuView } from '@react-native-menu/menu';
import { View } from 'react-native';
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

/** The platform's menu knows neither dividers nor pictures: inline groups become plain items. */
function toNativeActions(actions: readonly MenuAction[], errorColor: string): NativeAction[] {
  return getVisibleActions(actions).flatMap((action) => {
    const { title, attributes, state, subactions = [] } = action;
    if (subactions.length > 0 && action.displayInline) return toNativeActions(subactions, errorColor);
    const item = {
      id: getMenuActionId(action),
      title,
      titleColor: action.titleColor ?? (attributes?.destructive ? errorColor : undefined),
      attributes: { disabled: attributes?.disabled },
    };
    if (subactions.length > 0) return { ...item, subactions: toNativeActions(subactions, errorColor) };
    return state === 'on' ? { ...item, state } : item;
  });
}
