import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { BuyFlowSurface } from '../stage/BuyFlowSurface';

interface ChoiceCardProps {
  /** A picture or an icon. */
  leading: ReactNode;
  title: string;
  subtitle?: ReactNode;
  accessibilityLabel?: string;
  onPress: () => void;
  disabled?: boolean;
  /** Default: while it can be pressed. */
  hasChevron?: boolean;
  testID: string;
}

/** Something of the purchase that a press changes. */
export function ChoiceCard({
  leading,
  title,
  subtitle,
  accessibilityLabel,
  onPress,
  disabled = false,
  hasChevron = !disabled,
  testID,
}: ChoiceCardProps) {
  const { colors } = useUnistyles().theme;
  return (
    <BuyFlowSurface intensity={42}>
      <MotionPressable
        feedback="row"
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        disabled={disabled}
        onPress={onPress}
        style={styles.row}
        testID={testID}
      >
        <View style={styles.leading}>{leading}</View>
        <View style={styles.texts}>
          <Text variant="body" fontWeight="semiBold">
            {title}
          </Text>
          {typeof subtitle === 'string' ? (
            <Text variant="caption" color="secondary">
              {subtitle}
            </Text>
          ) : (
            subtitle
          )}
        </View>
        {hasChevron && (
          <NativeIcon name="chevron-forward" size={responsiveSize(18)} color={colors.secondaryText} />
        )}
      </MotionPressable>
    </BuyFlowSurface>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: responsiveSize(60),
    paddingHorizontal: theme.spacing.md,
    paddingVertical: theme.spacing.sm,
  },
  leading: { minWidth: responsiveSize(32), alignItems: 'center' },
  texts: { flex: 1, minWidth: 0 },
}));
