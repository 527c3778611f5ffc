import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { noteOwner } from '@/core/session/owner';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetProps } from '@/frame/sheets/sheetPayloads';
import { Button } from '@/ui/controls/Button';
import { FactRow } from '@/ui/display/FactRow';
import { useTranslation } from '@/ui/language';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { Text } from '@/ui/text/Text';
import { HistoryEntryRow } from '../HistoryEntryRow';
import type { HistoryFact } from '../historyEntry';
import { sayHistoryWord } from '../historyWords';

/** What opens in the frame in which the sheet goes would go with it. */
const closeThen = (next: () => void) => () => {
  const owner = noteOwner();
  void dismissSheet(SHEET_IDS.PREDICTION_HISTORY_DETAILS).then(
    () => void requestAnimationFrame(() => owner.isCurrent() && next()),
    // It still stands there, and would cover what opens.
    () => undefined,
  );
};

/** One line of the history in full: what happened, the money, and the facts behind it. */
export function PredictionHistoryDetailsSheet({
  item,
  accountLabel,
  onViewMarket,
  onShare,
  onClose,
  scrollRef,
}: SheetProps<typeof SHEET_IDS.PREDICTION_HISTORY_DETAILS>) {
  const { t } = useTranslation();
  const { spacing } = useUnistyles().theme;
  const paddingBottom = useBottomSafeArea() + spacing.xxl;
  const { platform, facts, linkedResult } = item;
  const places = [
    { label: t('sheets.historyDetails.venue', 'Venue'), value: platform ?? '' },
    { label: t('sheets.historyDetails.account', 'Account'), value: accountLabel ?? '' },
  ];
  return (
    <View style={styles.sheet} testID="history.details">
      <SheetHeader
        title={t('sheets.historyDetails.title', 'Activity')}
        onClose={onClose}
        testID="history.details.header"
      />
      <ScrollView
        ref={scrollRef}
        nestedScrollEnabled
        showsVerticalScrollIndicator={false}
        style={styles.scroll}
      >
        <View style={{ paddingBottom }}>
          <HistoryEntryRow entry={item} withDate />
          <FactList facts={[...facts, ...places]} />
          {linkedResult && (
            <FactList
              title={t('sheets.historyDetails.position', 'The position it closed')}
              facts={linkedResult.facts}
            />
          )}
          {(onViewMarket || onShare) && (
            <View style={styles.actions}>
              {onViewMarket && (
                <Button size="full" onPress={closeThen(onViewMarket)} testID="history.details.market">
                  {t('sheets.historyDetails.viewMarket', 'View market')}
                </Button>
              )}
              {onShare && (
                <Button
                  variant="secondary"
                  size="full"
                  leftIcon={{ name: 'share-outline' }}
                  onPress={closeThen(onShare)}
                  testID="history.details.share"
                >
                  {t('sheets.historyDetails.share', 'Share')}
                </Button>
              )}
            </View>
          )}
        </View>
      </ScrollView>
    </View>
  );
}

/** What is not known is left out. */
function FactList({ title, facts }: { title?: string; facts: readonly HistoryFact[] }) {
  const { t } = useTranslation();
  const isBalanceHidden = usePortfolioStore(selectIsBalanceHidden);
  const known = facts.filter(({ value }) => value !== '' && value !== '—');
  if (known.length === 0) return null;
  return (
    <View style={styles.facts}>
      {title && (
        <Text variant="bodySmall" fontWeight="semiBold" accessibilityRole="header" style={styles.heading}>
          {title}
        </Text>
      )}
      {known.map(({ label, value, isPrivate }, index) => (
        <FactRow
          key={label}
          label={sayHistoryWord(label, t)}
          value={isPrivate && isBalanceHidden ? HIDDEN : sayHistoryWord(value, t)}
          divider={index < known.length - 1}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create(({ layout, spacing }) => ({
  sheet: { flex: 1, gap: spacing.md },
  scroll: { flex: 1 },
  facts: { paddingHorizontal: layout.pageGutter, paddingTop: spacing.sm },
  heading: { paddingTop: spacing.lg, paddingBottom: spacing.xs },
  actions: { gap: spacing.sm, paddingTop: spacing.xl, paddingHorizontal: layout.pageGutter },
}));
