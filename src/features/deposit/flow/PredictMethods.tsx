import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { useResponsiveLayout } from '@/ui/layout/responsiveLayout';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Shimmer } from '@/ui/motion/Shimmer';
import { Text } from '@/ui/text/Text';
import { receiptStrip } from '../data/receiptTexts';
import { type BalanceShortcutRow, ExistingBalanceShortcuts } from '../pieces/ExistingBalanceShortcuts';
import { StatusStrip } from '../receipts/StatusStrip';

interface PredictMethodsProps {
  /** What the balance is called. */
  balance: string;
  /** Why nothing can be added where the person is. */
  regionBlock?: string;
  shortcuts: readonly BalanceShortcutRow[];
  pending?: DepositIntent;
  /** Undefined until they are known. */
  recent?: readonly DepositIntent[];
  /** Given when they could not be read. */
  onRetryRecent?: () => void;
  onOpenHistory: () => void;
}

/** The ways to add Cash, and where earlier deposits stand. */
export function PredictMethods({
  balance,
  regionBlock,
  shortcuts,
  pending,
  recent,
  onRetryRecent,
  onOpenHistory,
}: PredictMethodsProps) {
  const { t } = useTranslation();
  const { isCompact } = useResponsiveLayout();
  const bottom = useBottomSafeArea();
  const unavailable = { disabled: true, disabledLabel: t('deposit.shortcut.unavailable', 'Unavailable') };
  const strip = (deposit: DepositIntent, testID: string) => (
    <StatusStrip
      key={deposit.id}
      variant="filled"
      {...receiptStrip(deposit, balance)}
      onPress={onOpenHistory}
      testID={testID}
    />
  );
  return (
    <ScrollView
      contentContainerStyle={styles.content(isCompact, bottom)}
      testID="funding.predict.method-chooser"
    >
      {regionBlock ? (
        <RegionNotice balance={balance} reason={regionBlock} />
      ) : (
        pending && strip(pending, 'funding.deposit-pending')
      )}
      <Text variant="caption">{t('deposit.methods.title', 'Add money with')}</Text>
      <ExistingBalanceShortcuts
        rows={regionBlock ? shortcuts.map((row) => ({ ...row, ...unavailable })) : shortcuts}
      />
      {!regionBlock && (
        <>
          <View style={styles.recent}>
            <Text variant="bodyLarge" fontWeight="semiBold" accessibilityRole="header" style={styles.title}>
              {t('deposit.recent.title', 'Recent deposits')}
            </Text>
            <MotionPressable
              accessibilityRole="button"
              accessibilityLabel={t('deposit.recent.allSpoken', 'See all deposits')}
              onPress={onOpenHistory}
              style={styles.all}
              testID="funding.deposit-history"
            >
              <Text variant="bodySmall" fontWeight="semiBold">
                {t('deposit.recent.all', 'See all')}
              </Text>
            </MotionPressable>
          </View>
          {recent?.map((deposit) => strip(deposit, `funding.recent-deposit.${deposit.id}`))}
          {recent?.length === 0 && (
            <Text variant="caption">{t('deposit.recent.none', 'Deposits you send will show up here.')}</Text>
          )}
          {!recent &&
            (onRetryRecent ? (
              <RetryNotice
                message={t('deposit.history.failed', 'Your deposits could not load')}
                onRetry={onRetryRecent}
                testID="funding.recent.failed"
              />
            ) : (
              <Shimmer height={responsiveSize(56)} />
            ))}
        </>
      )}
    </ScrollView>
  );
}

function RegionNotice({ balance, reason }: { balance: string; reason: string }) {
  const { t } = useTranslation();
  const { status } = useUnistyles().theme.semanticColors;
  return (
    <View accessibilityRole="alert" style={styles.notice} testID="funding.predict.region-blocked">
      <NativeIcon name="alert-circle-outline" size={responsiveSize(20)} color={status.warning} />
      <View style={styles.noticeTexts}>
        <Text variant="bodySmall" fontWeight="semiBold">
          {t('deposit.region.title', '{{balance}} isn’t available where you are', { balance })}
        </Text>
        <Text variant="caption">{reason}</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  content: (isCompact: boolean, bottomInset: number) => ({
    gap: isCompact ? theme.spacing.sm : theme.spacing.md,
    paddingTop: isCompact ? theme.spacing.sm : theme.spacing.lg,
    paddingHorizontal: theme.layout.pageGutter,
    paddingBottom: bottomInset + theme.spacing.xxl,
  }),
  recent: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md, paddingTop: theme.spacing.lg },
  title: { flex: 1 },
  all: { minHeight: responsiveSize(44), justifyContent: 'center' },
  notice: {
    flexDirection: 'row',
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.radius.lg,
    backgroundColor: theme.colors.warningSoft,
  },
  noticeTexts: { flex: 1, gap: 2 },
}));
