import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { ProgressBar } from '@/ui/display/ProgressBar';
import { Input, type InputProps } from '@/ui/inputs/Input';
import { Text } from '@/ui/text/Text';
import { Shimmer } from './Shimmer';

/** The kit's text input under its motion name. */
export function MotionInput(props: InputProps) {
  return <Input {...props} />;
}

export function MotionReveal({ children, style }: { children?: ReactNode; style?: StyleProp<ViewStyle> }) {
  return <View style={style}>{children}</View>;
}

export interface MotionShimmerProps {
  width?: number;
  height?: number;
  radius?: number;
  style?: StyleProp<ViewStyle>;
}

/** A placeholder the size of a line of text. */
export function MotionShimmer({ width = 220, height = 14, radius = 7, style }: MotionShimmerProps) {
  return <Shimmer width={width} height={height} borderRadius={radius} style={style} />;
}

export interface MotionPulseProps {
  color?: string;
  size?: number;
  style?: StyleProp<ViewStyle>;
}

/** A small round mark beside something that is live. */
export function MotionPulse({ color, size = 10, style }: MotionPulseProps) {
  return (
    <View
      style={[
        styles.pulse,
        { width: size, height: size, borderRadius: size / 2 },
        color !== undefined && { backgroundColor: color },
        style,
      ]}
    />
  );
}

/** The mark of a chosen or finished entry. */
export function MotionCheckmark({ active }: { active: boolean }) {
  const { theme } = useUnistyles();
  return active ? (
    <NativeIcon
      name="checkmark-circle"
      sf="checkmark.circle.fill"
      size={32}
      color={theme.semanticColors.status.success}
    />
  ) : (
    <NativeIcon name="ellipse-outline" sf="circle" size={32} color={theme.colors.secondaryText} />
  );
}

/** How much of something is done, from 0 to 1. */
export function MotionMeter({ progress }: { progress: number }) {
  return <ProgressBar progress={progress} />;
}

/** A name and its value at the two ends of a row. */
export function MotionListRow({ title, value }: { title: string; value: string }) {
  return (
    <View style={styles.listRow}>
      <Text variant="bodySmall" style={styles.listTitle}>
        {title}
      </Text>
      <Text variant="caption">{value}</Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  pulse: { backgroundColor: theme.semanticColors.status.success },
  listRow: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.md,
  },
  listTitle: { flexShrink: 1 },
}));
