import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { type Translate, useTranslation } from '@/ui/language';
import { useHasLargeText } from '@/ui/layout/largeText';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { getSignedColor } from '../chips/scoreboardColors';
import { getActivitySubline, getSignedCashAmount } from './activityModel';
import { ARTWORK_SIZE, HistoryArtwork } from './HistoryArtwork';
import type { HistoryEntry } from './historyEntry';
import { historyMoney, historyTime } from './historyTexts';
import { sayHistoryWord } from './historyWords';

interface HistoryEntryRowProps {
  entry: HistoryEntry;
  /** Says the day, too, where no header above the row does. */
  withDate?: boolean;
}

/** One thing that an account did: what, when, and the money it moved. */
export function HistoryEntryRow({ entry, withDate = false }: HistoryEntryRowProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const isBalanceHidden = usePortfolioStore(selectIsBalanceHidden);
  const isStacked = useHasLargeText();
  const { figure, label } = describeMoney(entry, t);
  const pnl = entry.positionPnl;
  const mask = (text: string) => (isBalanceHidden ? HIDDEN : text);
  const money = (
    <View style={[styles.money, isStacked && styles.moneyBelow]}>
      {figure && (
        <Text variant="bodySmall" fontWeight="semiBold" style={styles.figures} testID="history.entry.figure">
          {mask(figure)}
        </Text>
      )}
      {label && (
        <Text variant="small" color="secondary">
          {label}
        </Text>
      )}
      {pnl !== undefined && (
        <Text variant="caption" style={[styles.figures, { color: getSignedColor(theme, pnl) }]}>
          {t('portfolio.activity.pnl', 'P&L {{amount}}', { amount: mask(historyMoney(pnl, true)) })}
        </Text>
      )}
    </View>
  );
  return (
    <View testID="history.entry">
      <View style={styles.row}>
        <View style={styles.leading}>
          <HistoryArtwork entry={entry} />
          <View style={styles.texts}>
            <Text variant="bodySmall" fontWeight="semiBold">
              {entry.title}
            </Text>
            <Text variant="caption" color="secondary">
              {getActivitySubline(entry, isBalanceHidden, t)}
            </Text>
            <Text variant="caption" color="tertiary" style={styles.figures}>
              {entry.timestamp
                ? historyTime(entry.timestamp, withDate)
                : t('history.noTime', 'Time unavailable')}
            </Text>
          </View>
        </View>
        {!isStacked && money}
      </View>
      {isStacked && money}
      <View style={styles.separator} />
    </View>
  );
}

function describeMoney(entry: HistoryEntry, t: Translate): { figure?: string; label?: string } {
  const { kind, action, pnl, amount, amountLabel } = entry;
  if (kind === 'result') {
    if (pnl === undefined) return {};
    return { figure: historyMoney(pnl, true), label: t('positions.facts.pnl', 'P&L') };
  }
  if (amountLabel) return { label: sayHistoryWord(amountLabel, t) };
  if (kind === 'order') return { figure: historyMoney(amount), label: sayHistoryWord('Filled', t) };
  const cash = getSignedCashAmount(entry);
  if (cash === undefined) return { figure: historyMoney(amount) };
  // The venue tells no fees, neither of a trade nor of collecting a payout.
  const isBeforeFees = kind === 'trade' || action === 'Payout received';
  const label = isBeforeFees ? t('history.beforeFees', 'Before fees') : t('history.received', 'Received');
  return { figure: historyMoney(cash, true), label };
}

const styles = StyleSheet.create(({ layout, spacing, semanticColors }) => {
  /** Where the texts begin. */
  const indent = layout.pageGutter + ARTWORK_SIZE + spacing.md;
  return {
    row: {
      minHeight: layout.rowMinHeight,
      flexDirection: 'row',
      alignItems: 'flex-start',
      gap: spacing.md,
      paddingVertical: spacing.sm,
      paddingHorizontal: layout.pageGutter,
    },
    leading: { flex: 1, minWidth: 0, flexDirection: 'row', gap: spacing.md },
    texts: { flex: 1, minWidth: 0, gap: 2 },
    money: { maxWidth: '34%', alignItems: 'flex-end', gap: 2 },
    moneyBelow: {
      maxWidth: '100%',
      alignItems: 'flex-start',
      paddingLeft: indent,
      paddingRight: layout.pageGutter,
      paddingBottom: spacing.sm,
    },
    figures: tabularFigures,
    separator: {
      height: StyleSheet.hairlineWidth,
      marginLeft: indent,
      marginRight: layout.pageGutter,
      backgroundColor: semanticColors.separator.subtle,
    },
  };
});
