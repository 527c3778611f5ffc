import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { late, useOptionalLate } from '@/ui/late';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import type { MenuAction } from '@/ui/menu/menuActions';
import { Text } from '@/ui/text/Text';

const lateMenu = late(() => import('@/ui/menu/MenuView'), 'MenuView');

export interface ModePillProps {
  label: string;
  menuTitle: string;
  actions: readonly MenuAction[];
  /** Receives the id of the chosen action. */
  onSelect: (id: string) => void;
  showDot?: boolean;
  accessibilityLabel: string;
  testID: string;
  /** False while something more urgent loads: the menu then waits. */
  loadsMenu?: boolean;
}

/** Names what a screen shows, and opens the menu that changes it. */
export function ModePill({ loadsMenu = true, ...pill }: ModePillProps) {
  const { menuTitle, actions, onSelect, testID } = pill;
  const { fontScale } = useAppDimensions();
  const Menu = useOptionalLate(lateMenu, loadsMenu);
  if (!Menu) return <Trigger {...pill} />;
  return (
    <Menu
      // The platform's menu keeps the size it was built with.
      key={`${fontScale} ${pill.label}`}
      title={menuTitle}
      actions={actions.map((action) => ({ state: 'off', ...action }))}
      onPressAction={({ nativeEvent }) => onSelect(nativeEvent.event)}
      style={styles.menu}
      testID={testID}
    >
      <Trigger {...pill} />
    </Menu>
  );
}

function Trigger({ label, showDot = false, accessibilityLabel, testID }: ModePillProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View
      accessible
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ expanded: false }}
      style={styles.trigger}
      testID={`${testID}.trigger`}
    >
      <View style={styles.pill}>
        {showDot && <View style={styles.dot} testID={`${testID}.dot`} />}
        <Text variant="bodySmall" fontWeight="bold" numberOfLines={1} style={styles.label}>
          {label}
        </Text>
        <NativeIcon
          name="chevron-down"
          sf="chevron.down"
          size={responsiveSize(12)}
          color={colors.secondaryText}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  menu: { flexShrink: 1, maxWidth: '100%' },
  trigger: {
    flexShrink: 1,
    maxWidth: '100%',
    minHeight: theme.layout.controlMinHeight,
    justifyContent: 'center',
    alignItems: 'flex-start',
  },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    maxWidth: '100%',
    minHeight: responsiveSize(34),
    paddingHorizontal: theme.spacing.md,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.raised,
  },
  dot: {
    width: responsiveSize(6),
    height: responsiveSize(6),
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primary,
  },
  label: { flexShrink: 1 },
}));
