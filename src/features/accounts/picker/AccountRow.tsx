import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { MOTION_CSS_CHIP } from '@/ui/motion/motionTokens';
import { Text } from '@/ui/text/Text';
import { AccountLogo } from '../AccountLogo';

interface AccountRowProps {
  label: string;
  detail: string;
  selected: boolean;
  /** Stands in where there is no logo. */
  icon?: string;
  polymarket?: boolean;
  nuvra?: boolean;
  onPress: () => void;
  actionLabel?: string;
  onAction?: () => void;
  testID: string;
}

/** One account among several, of which one is chosen. */
export function AccountRow({
  label,
  detail,
  selected,
  icon = 'wallet-outline',
  polymarket = false,
  nuvra = false,
  onPress,
  actionLabel,
  onAction,
  testID,
}: AccountRowProps) {
  const { colors, semanticColors, sizes, radius } = useUnistyles().theme;
  const ground = {
    ...MOTION_CSS_CHIP,
    transitionProperty: [...MOTION_CSS_CHIP.transitionProperty],
    borderRadius: radius.xl,
    borderWidth: 1.5,
    borderColor: selected ? colors.brandLime : semanticColors.surface.interactive,
    backgroundColor: selected ? semanticColors.surface.selected : semanticColors.surface.interactive,
  };
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="radio"
      accessibilityState={{ checked: selected }}
      accessibilityLabel={`${label}, ${detail}`}
      onPress={onPress}
      testID={testID}
    >
      <Animated.View style={ground}>
        <View style={styles.row}>
          {polymarket || nuvra ? (
            <AccountLogo kind={polymarket ? 'linked' : 'nuvra'} />
          ) : (
            <View style={styles.tile}>
              <NativeIcon name={icon} color={colors.primary} />
            </View>
          )}
          <View style={styles.texts}>
            <Text variant="bodySmall" fontWeight="semiBold" color="primary">
              {label}
            </Text>
            <Text variant="caption" color="secondary">
              {detail}
            </Text>
          </View>
          {actionLabel && onAction ? (
            <MotionPressable
              accessibilityRole="button"
              accessibilityLabel={`${actionLabel} ${label}`}
              hitSlop={8}
              onPress={onAction}
              testID={`${testID}.action`}
              style={styles.action}
            >
              <Text variant="caption" fontWeight="semiBold" color="neon">
                {actionLabel}
              </Text>
            </MotionPressable>
          ) : null}
          <NativeIcon
            name={selected ? 'radio-button-on' : 'radio-button-off'}
            size={sizes.iconLg}
            color={selected ? colors.brandLime : colors.border}
          />
        </View>
      </Animated.View>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md, padding: theme.spacing.md },
  tile: {
    width: theme.sizes.containerMd,
    height: theme.sizes.containerMd,
    borderRadius: theme.radius.md,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.colors.container,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  action: {
    paddingHorizontal: theme.spacing.md,
    paddingVertical: theme.spacing.sm,
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.container,
  },
}));
