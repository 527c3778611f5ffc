import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface RouteChipProps {
  label: string;
  /** A small logo. */
  leading?: ReactNode;
  /** Lets the person choose anew. Without it the chip only tells. */
  onPress?: () => void;
  disabled?: boolean;
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

export const ROUTE_CHIP_MARK_SIZE = responsiveSize(28);

/** What is chosen, as a pill that can offer to change it. */
export function RouteChip({
  label,
  leading,
  onPress,
  disabled = false,
  accessibilityLabel,
  style,
  testID,
}: RouteChipProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const body = (
    <>
      {leading ? <View style={routeChipStyles.mark}>{leading}</View> : null}
      <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={1} style={routeChipStyles.label}>
        {label}
      </Text>
    </>
  );
  if (!onPress) {
    return (
      <View style={[routeChipStyles.chip, style]} testID={testID}>
        {body}
      </View>
    );
  }
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel ?? t('deposit.chip.change', '{{label}}, change', { label })}
      disabled={disabled}
      onPress={onPress}
      style={[routeChipStyles.chip, style]}
      testID={testID}
    >
      {body}
      <NativeIcon name="chevron-down" size={responsiveSize(14)} color={colors.typography} />
    </MotionPressable>
  );
}

export const routeChipStyles = StyleSheet.create((theme) => ({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    flexShrink: 1,
    gap: theme.spacing.sm,
    minHeight: responsiveSize(40),
    paddingVertical: responsiveSize(6),
    paddingHorizontal: theme.spacing.md,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  mark: {
    width: ROUTE_CHIP_MARK_SIZE,
    height: ROUTE_CHIP_MARK_SIZE,
    borderRadius: ROUTE_CHIP_MARK_SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  label: { flexShrink: 1 },
}));
