import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface PickerRowProps {
  leading: ReactNode;
  title: string;
  subtitle: string;
  selected: boolean;
  accessibilityLabel: string;
  onPress: () => void;
  testID: string;
}

export function PickerRow({
  leading,
  title,
  subtitle,
  selected,
  accessibilityLabel,
  onPress,
  testID,
}: PickerRowProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ selected }}
      onPress={onPress}
      style={styles.row}
      testID={testID}
    >
      {leading}
      <View style={styles.texts}>
        <Text variant="body" fontWeight="semiBold" numberOfLines={1}>
          {title}
        </Text>
        <Text variant="caption" color="secondary" numberOfLines={2}>
          {subtitle}
        </Text>
      </View>
      {selected && <NativeIcon name="checkmark" size={responsiveSize(20)} color={colors.typography} />}
    </MotionPressable>
  );
}

/** Rows of one kind under their name. */
export function PickerGroup({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.group}>
      <Text variant="caption" color="secondary" fontWeight="semiBold" accessibilityRole="header">
        {title}
      </Text>
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: responsiveSize(76),
    paddingVertical: theme.spacing.md,
    borderTopWidth: 1,
    borderTopColor: theme.semanticColors.separator.subtle,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  group: { gap: theme.spacing.sm, paddingBottom: theme.spacing.lg },
}));
