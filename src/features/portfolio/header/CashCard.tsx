import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatWorth } from '@/core/assets/prices/useWorth';
import { Button } from '@/ui/controls/Button';
import { BUTTON_SIZES } from '@/ui/controls/buttonStyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Card } from '@/ui/display/Card';
import { useIsOnline } from '@/ui/feedback/useIsOnline';
import { type Translate, useTranslation } from '@/ui/language';
import { useHasLargeText } from '@/ui/layout/largeText';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { ConvertSummary, PortfolioDataStatus } from './headerRecords';
import { getAmountText, isAmountKnown, maskUsd } from './shownAmount';

interface CashCardProps {
  cash: number;
  cashStatus: PortfolioDataStatus;
  inPlay?: number;
  isBalanceHidden: boolean;
  onAddFunds?: () => void;
  onWithdraw?: () => void;
  onRetry?: () => void;
  convertSummary?: ConvertSummary;
}

/** The money that is free, and the ways for more to come in or go out. */
export function CashCard({
  cash,
  cashStatus,
  inPlay,
  isBalanceHidden,
  onAddFunds,
  onWithdraw,
  onRetry,
  convertSummary,
}: CashCardProps) {
  const { t } = useTranslation();
  const hasLargeText = useHasLargeText();
  const isKnown = isAmountKnown(cashStatus);
  const isOnline = useIsOnline();
  const statusText =
    cashStatus === 'unavailable' && !isOnline
      ? t('prediction.discovery.empty.offlineTitle', 'You’re offline')
      : getStatusText(cashStatus, t);
  const canRetry = onRetry && (cashStatus === 'unavailable' || cashStatus === 'stale');
  return (
    <Card style={styles.card} testID="portfolio.cash-card">
      <View style={styles.figures}>
        <View style={styles.amounts}>
          <Text variant="caption" color="secondary">
            {t('portfolio.cash.caption', 'Cash')}
          </Text>
          <Text
            variant="balance"
            color={isKnown ? 'primary' : 'tertiary'}
            fontWeight={isKnown ? 'bold' : 'regular'}
            numberOfLines={1}
            adjustsFontSizeToFit
            testID="portfolio.cash.value"
          >
            {getAmountText(cash, cashStatus, isBalanceHidden)}
          </Text>
          <View style={styles.notes}>
            {inPlay !== undefined && (
              <Text variant="caption" color="secondary" style={styles.inPlay} testID="portfolio.cash.in-play">
                {t('portfolio.cash.inPlay', 'In play {{amount}}', {
                  amount: maskUsd(inPlay, isBalanceHidden),
                })}
              </Text>
            )}
            {statusText && (
              <Text variant="caption" color="secondary">
                {statusText}
              </Text>
            )}
          </View>
        </View>
        {canRetry && (
          <Button
            variant="text"
            size="small"
            onPress={onRetry}
            style={styles.retry}
            testID="portfolio.cash.retry"
          >
            {t('portfolio.cash.retry', 'Refresh')}
          </Button>
        )}
      </View>
      {convertSummary && convertSummary.count > 0 && (
        <ConvertShortcut summary={convertSummary} isBalanceHidden={isBalanceHidden} />
      )}
      {(onAddFunds || onWithdraw) && (
        <View style={[styles.actions, hasLargeText && styles.stacked]}>
          {onAddFunds && (
            <Button
              onPress={onAddFunds}
              style={!hasLargeText && styles.action}
              testID="portfolio.cash.deposit"
            >
              {t('portfolio.cash.add', 'Add funds')}
            </Button>
          )}
          {onWithdraw && (
            <Button
              variant="secondary"
              onPress={onWithdraw}
              style={!hasLargeText && styles.action}
              testID="portfolio.cash.withdraw"
            >
              {t('portfolio.cash.withdraw', 'Withdraw')}
            </Button>
          )}
        </View>
      )}
    </Card>
  );
}

function getStatusText(status: PortfolioDataStatus, t: Translate): string | undefined {
  switch (status) {
    case 'loading':
      return t('portfolio.cash.loading', 'Loading cash balance…');
    case 'unavailable':
      return t('portfolio.cash.unavailable', 'Cash balance unavailable');
    case 'stale':
      return t('portfolio.cash.stale', 'Showing saved cash balance');
    case 'partial':
      return t('portfolio.partial', 'Not complete');
    default:
      return undefined;
  }
}

/** Leads to the wallet tokens that can become cash. */
function ConvertShortcut({
  summary: { count, totalUsd, isWhole = true, onPress },
  isBalanceHidden,
}: {
  summary: ConvertSummary;
  isBalanceHidden: boolean;
}) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const total = formatWorth({ usd: totalUsd, isWhole });
  const text = t('portfolio.cash.convert', {
    count,
    defaultValue_one: '{{count}} asset ready to convert',
    defaultValue_other: '{{count}} assets ready to convert',
  });
  return (
    <MotionPressable
      feedback="compact"
      accessibilityRole="button"
      accessibilityLabel={t('portfolio.cash.convertSpoken', '{{assets}}, {{amount}}. Open Assets', {
        assets: text,
        amount: total,
      })}
      hitSlop={{ top: 8, bottom: 8 }}
      onPress={onPress}
      style={styles.convert}
      testID="portfolio.cash.convert-indicator"
    >
      <View style={styles.dot} />
      <Text variant="caption" color="success" fontWeight="medium" style={styles.convertText}>
        {`${text} · ${isBalanceHidden ? HIDDEN : total}`}
      </Text>
      <NativeIcon name="chevron-forward" size={10} color={colors.success} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create(({ spacing, radius, layout, colors }) => ({
  card: { marginHorizontal: layout.pageGutter },
  figures: { flexDirection: 'row', gap: spacing.sm },
  amounts: { flex: 1, minWidth: 0 },
  notes: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.sm },
  inPlay: { ...tabularFigures },
  // Its label, not its room, ends with the card's content.
  retry: { alignSelf: 'center', marginRight: -BUTTON_SIZES.small.padding },
  convert: { alignSelf: 'flex-start', minHeight: 32, flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 6, height: 6, borderRadius: radius.full, backgroundColor: colors.success },
  convertText: { flexShrink: 1, ...tabularFigures },
  actions: { flexDirection: 'row', gap: spacing.sm },
  stacked: { flexDirection: 'column' },
  action: { flex: 1 },
}));
