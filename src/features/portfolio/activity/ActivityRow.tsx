import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatSignedUsd } from '@/core/figures';
import { getSignedColor } from '@/features/positions/chips/scoreboardColors';
import {
  getActivityPnl,
  getActivitySubline,
  getSignedCashAmount,
} from '@/features/positions/history/activityModel';
import { HistoryArtwork } from '@/features/positions/history/HistoryArtwork';
import type { HistoryEntry } from '@/features/positions/history/historyEntry';
import { sayHistoryWord } from '@/features/positions/history/historyWords';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

interface ActivityRowProps {
  entry: HistoryEntry;
  onPress: (entry: HistoryEntry) => void;
  isBalanceHidden: boolean;
}

/** One line of the activity: what happened, the money it moved, and what the position brought that it closed. */
export function ActivityRow({ entry, onPress, isBalanceHidden }: ActivityRowProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  // An order moves nothing by itself, and a loss did so when it was bought.
  const cash = getSignedCashAmount(entry) || undefined;
  // A trade that Nuvra has paid for says so in place of a figure.
  const note = entry.kind === 'trade' && entry.amountLabel;
  const pnl = getActivityPnl(entry);
  const write = (amount: number) => (isBalanceHidden ? HIDDEN : formatSignedUsd(amount));
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      onPress={() => onPress(entry)}
      style={styles.row}
      testID="portfolio.activity.entry"
    >
      <HistoryArtwork entry={entry} />
      <View style={styles.texts}>
        <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={2}>
          {entry.title}
        </Text>
        <Text variant="caption" color="secondary">
          {getActivitySubline(entry, isBalanceHidden, t)}
        </Text>
      </View>
      <View style={styles.figures}>
        {cash !== undefined && (
          <Text
            variant="bodySmall"
            fontWeight="semiBold"
            numberOfLines={1}
            adjustsFontSizeToFit
            style={styles.figure}
            testID="portfolio.activity.entry.cash"
          >
            {write(cash)}
          </Text>
        )}
        {note && (
          <Text variant="caption" color="secondary" style={styles.figure}>
            {sayHistoryWord(note, t)}
          </Text>
        )}
        {pnl !== undefined && (
          <Text
            variant="caption"
            fontWeight="semiBold"
            numberOfLines={1}
            adjustsFontSizeToFit
            style={[styles.figure, { color: getSignedColor(theme, pnl) }]}
            testID="portfolio.activity.entry.pnl"
          >
            {t('portfolio.activity.pnl', 'P&L {{amount}}', { amount: write(pnl) })}
          </Text>
        )}
      </View>
    </MotionPressable>
  );
}

const styles = StyleSheet.create(({ layout, spacing }) => ({
  row: {
    minHeight: layout.rowMinHeight,
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: spacing.md,
    paddingVertical: spacing.sm,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  figures: { maxWidth: '36%', alignItems: 'flex-end', gap: 2 },
  figure: { textAlign: 'right', ...tabularFigures },
}));
