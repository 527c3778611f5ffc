import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getWinColor } from '@/features/positions/chips/scoreboardColors';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';

/** Says that a call was right. */
export function WonMark({ label }: { label: string }) {
  const color = getWinColor(useUnistyles().theme);
  return (
    <View style={styles.mark}>
      <NativeIcon name="checkmark-circle" size={13} color={color} />
      <Text variant="caption" fontWeight="semiBold" style={{ color }}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create(({ spacing }) => ({
  mark: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
}));
