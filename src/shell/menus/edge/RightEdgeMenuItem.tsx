import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { MenuMarks } from '../MenuMarks';
import { EdgeSurface } from './EdgeSurface';
import type { RightEdgeMenuAction } from './rightEdgeActions';

interface RightEdgeMenuItemProps {
  action: RightEdgeMenuAction;
  index: number;
  itemHeight: number;
  menuWidth: number;
  /** 0 while the drawer is open, `menuWidth` while it is closed. */
  drawerOffset: SharedValue<number>;
  onPress: (action: RightEdgeMenuAction) => void;
}

const SHIFT = responsiveSize(12);

/** Each button sets out a little later than the one above it. */
export function getItemEntrance(index: number, drawerOffset: number, menuWidth: number) {
  'worklet';
  const arrived = interpolate(1 - drawerOffset / menuWidth, [0.025 * index, 1], [0, 1], 'clamp');
  return { transform: [{ translateX: (SHIFT + index) * (1 - arrived) }, { scale: 0.96 + 0.04 * arrived }] };
}

export function RightEdgeMenuItem({
  action,
  index,
  itemHeight,
  menuWidth,
  drawerOffset,
  onPress,
}: RightEdgeMenuItemProps) {
  const { colors } = useUnistyles().theme;
  const { icon } = action;
  const entrance = useAnimatedStyle(() => getItemEntrance(index, drawerOffset.get(), menuWidth));
  return (
    <Animated.View style={[{ height: itemHeight }, entrance]}>
      <EdgeSurface
        intensity={42}
        accessibilityLabel={action.accessibilityLabel ?? action.label}
        onPress={() => onPress(action)}
        style={styles.button}
        contentStyle={styles.content}
        testID={`right-edge-menu.${action.id}`}
      >
        <NativeIcon
          {...icon}
          weight={icon.weight ?? 'regular'}
          size={responsiveSize(21)}
          color={colors.typography}
        />
        <Text
          variant="bodySmall"
          color="primary"
          fontWeight="semiBold"
          numberOfLines={1}
          style={styles.label}
        >
          {action.label}
        </Text>
        <MenuMarks badge={action.badge} showStatusDot={action.showStatusDot} />
      </EdgeSurface>
    </Animated.View>
  );
}

const styles = StyleSheet.create((theme) => ({
  button: { flex: 1, borderRadius: theme.radius.lg },
  content: { gap: theme.spacing.sm, paddingHorizontal: theme.spacing.md },
  label: { flex: 1 },
}));
