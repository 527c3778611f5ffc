import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { usePredictionClock } from '@/core/markets/usePredictionClock';
import { formatCountdown } from '@/core/positions/positionTexts';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { getAmberTint } from './scoreboardColors';

interface CountdownChipProps {
  /** In milliseconds. */
  endTime: number;
  /** Stands before the time that is left. Default: "Resolves in". */
  prefix?: string;
}

/** How long it is until a market ends; from then on its result is awaited. */
export function CountdownChip({ endTime, prefix }: CountdownChipProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const now = usePredictionClock(true);
  const left = formatCountdown(endTime - now);
  return (
    <View style={styles.chip} testID="scoreboard.countdown-chip">
      <NativeIcon name="time-outline" size={12} color={colors.warning} />
      <Text variant="caption" color="warning" fontWeight="semiBold" style={styles.label}>
        {left
          ? `${prefix ?? t('scoreboard.resolvesIn', 'Resolves in')} ${left}`
          : t('scoreboard.awaitingResult', 'Awaiting result')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.xs,
    paddingVertical: 2,
    paddingHorizontal: theme.spacing.sm,
    borderRadius: theme.radius.full,
    backgroundColor: getAmberTint(theme),
  },
  label: { flexShrink: 1, ...tabularFigures },
}));
