import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useServerTime } from '@/core/serverClock';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { formatTimeToExpiry, isUrgent } from './expiryText';

interface ExpiryCountdownProps {
  endDate: string | number | Date;
  variant?: 'compact' | 'long';
  showIcon?: boolean;
  /** It was decided, maybe before its end: then no time is left. */
  isOver?: boolean;
}

/** The time until a market ends, to the second. */
export function ExpiryCountdown({
  endDate,
  variant = 'compact',
  showIcon = true,
  isOver = false,
}: ExpiryCountdownProps) {
  const { colors } = useUnistyles().theme;
  const left = new Date(endDate).getTime() - useServerTime();
  if (isOver && left > 0) return null;
  const urgent = isUrgent(left);
  return (
    <View style={styles.row}>
      {showIcon && (
        <NativeIcon name="time-outline" size={11} color={urgent ? colors.warning : colors.secondaryText} />
      )}
      <Text variant="caption" color={urgent ? 'warning' : 'secondary'} numberOfLines={1} style={styles.time}>
        {formatTimeToExpiry(left, variant !== 'compact')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  time: { ...tabularFigures },
}));
