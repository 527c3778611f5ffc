import type { ReactNode } from 'react';
import { ActivityIndicator, type StyleProp, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface ClanActionProps {
  /** The label. */
  children: string;
  onPress: () => void;
  variant?: 'primary' | 'secondary' | 'danger' | 'quiet';
  disabled?: boolean;
  busy?: boolean;
  icon?: { name: string; sf?: string };
  testID?: string;
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
}

/** The button of the clan screens. */
export function ClanAction({
  children,
  onPress,
  variant = 'primary',
  disabled = false,
  busy = false,
  icon,
  testID,
  style,
  accessibilityLabel = children,
}: ClanActionProps) {
  const { colors, semanticColors } = useUnistyles().theme;
  const color = {
    primary: colors.primaryContent,
    secondary: colors.typography,
    danger: semanticColors.finance.down,
    quiet: colors.secondaryText,
  }[variant];
  let mark: ReactNode = icon && <NativeIcon {...icon} size={18} color={color} />;
  if (busy) mark = <ActivityIndicator size="small" color={color} />;
  return (
    <MotionPressable
      feedback="compact"
      disabled={disabled || busy}
      onPress={onPress}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ busy }}
      testID={testID}
      style={[styles.button, styles[variant], style]}
    >
      {mark}
      <Text variant="body" fontWeight="semiBold" align="center" style={[styles.label, { color }]}>
        {children}
      </Text>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  button: {
    minHeight: theme.layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.sm,
    paddingHorizontal: theme.spacing.lg,
    paddingVertical: theme.spacing.md,
    borderRadius: 14,
  },
  primary: { backgroundColor: theme.colors.primary },
  secondary: { backgroundColor: theme.colors.surface2 },
  danger: {},
  quiet: {},
  label: { flexShrink: 1 },
}));
