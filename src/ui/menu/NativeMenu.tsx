import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { Text } from '@/ui/text/Text';
import { NUVRA_TYPE_SIZE } from '@/ui/theme/tokens';
import { MenuView } from './MenuView';
import type { MenuAction } from './menuActions';

export interface NativeMenuProps {
  /** The trigger's text, and its spoken label unless said otherwise. */
  label: string;
  actions: readonly MenuAction[];
  /** Receives the id of the chosen action. */
  onSelect: (id: string) => void;
  /** Of the menu view. */
  testID?: string;
  /** Of the trigger's touch target. */
  triggerTestID?: string;
  iconOnly?: boolean;
  menuTitle?: string;
  accessibilityLabel?: string;
  icon?: { name: string; sf?: string; size?: number };
  showChevron?: boolean;
  variant?: 'secondary' | 'ghost';
  size?: 'regular' | 'compact';
  style?: StyleProp<ViewStyle>;
}

const ELLIPSIS = { name: 'ellipsis-horizontal', sf: 'ellipsis' };

/** A button that opens a menu. */
export function NativeMenu({
  label,
  actions,
  onSelect,
  testID,
  triggerTestID,
  iconOnly = false,
  menuTitle = label,
  accessibilityLabel = label,
  icon = iconOnly ? ELLIPSIS : undefined,
  showChevron = !iconOnly,
  variant = 'secondary',
  size = 'regular',
  style,
}: NativeMenuProps) {
  const { colors } = useUnistyles().theme;
  const { fontScale } = useAppDimensions();
  const isCompact = size === 'compact';
  return (
    <MenuView
      // The platform's menu keeps the size it was built with.
      key={fontScale}
      title={menuTitle}
      actions={actions}
      onPressAction={({ nativeEvent }) => onSelect(nativeEvent.event)}
      testID={testID}
      style={[styles.menu, style]}
    >
      <View
        accessible
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        testID={triggerTestID}
        style={styles.target}
      >
        <View
          style={[styles.trigger, isCompact && styles.compact, variant === 'secondary' && styles.secondary]}
        >
          {icon && (
            <NativeIcon name={icon.name} sf={icon.sf} size={icon.size ?? 20} color={colors.typography} />
          )}
          {!iconOnly && (
            <Text
              variant={isCompact ? 'caption' : 'body'}
              color={isCompact && variant === 'ghost' ? 'secondary' : 'primary'}
              fontWeight={isCompact ? 'regular' : 'bold'}
              allowFontScaling={false}
              fontSize={(isCompact ? NUVRA_TYPE_SIZE.caption : NUVRA_TYPE_SIZE.body) * fontScale}
              lineHeight={(isCompact ? 18 : 24) * fontScale}
              numberOfLines={1}
              style={styles.label}
            >
              {label}
            </Text>
          )}
          {showChevron && (
            <NativeIcon name="chevron-down" sf="chevron.down" size={12} color={colors.secondaryText} />
          )}
        </View>
      </View>
    </MenuView>
  );
}

const styles = StyleSheet.create((theme) => ({
  menu: { flexShrink: 1, maxWidth: '100%' },
  target: {
    minWidth: theme.layout.controlMinHeight,
    minHeight: theme.layout.controlMinHeight,
    justifyContent: 'center',
    // The ring around the focused control follows it.
    borderRadius: theme.radius.full,
  },
  trigger: {
    minWidth: theme.layout.controlMinHeight,
    minHeight: theme.layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.sm,
    paddingHorizontal: theme.spacing.md,
  },
  compact: { minHeight: theme.spacing.xxxl },
  secondary: {
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  label: { flexShrink: 1 },
}));
