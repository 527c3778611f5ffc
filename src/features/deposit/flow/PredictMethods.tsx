import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useSpokenAlert } from '@/ui/feedback/spokenAlert';
import { useTranslation } from '@/ui/language';
import { useResponsiveLayout } from '@/ui/layout/responsiveLayout';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { Text } from '@/ui/text/Text';
import { receiptStrip } from '../data/receiptTexts';
import { type BalanceShortcutRow, ExistingBalanceShortcuts } from '../pieces/ExistingBalanceShortcuts';
import { type OpenDeposits, RecentDeposits } from '../receipts/RecentDeposits';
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
  onOpenDeposits: OpenDeposits;
}

/** The ways to add Cash, and where earlier deposits stand. */
export function PredictMethods({
  balance,
  regionBlock,
  shortcuts,
  pending,
  recent,
  onRetryRecent,
  onOpenDeposits,
}: PredictMethodsProps) {
  const { t } = useTranslation();
  const { isCompact } = useResponsiveLayout();
  const bottom = useBottomSafeArea();
  const unavailable = { disabled: true, disabledLabel: t('deposit.shortcut.unavailable', 'Unavailable') };
  return (
    <ScrollView
      contentContainerStyle={styles.content(isCompact, bottom)}
      testID="funding.predict.method-chooser"
    >
      {regionBlock ? (
        <RegionNotice balance={balance} reason={regionBlock} />
      ) : (
        pending && (
          <StatusStrip
            variant="filled"
            {...receiptStrip(pending, balance)}
            onPress={() => onOpenDeposits(pending)}
            testID="funding.deposit-pending"
          />
        )
      )}
      <Text variant="caption">{t('deposit.methods.title', 'Add money with')}</Text>
      <ExistingBalanceShortcuts
        rows={regionBlock ? shortcuts.map((row) => ({ ...row, ...unavailable })) : shortcuts}
      />
      {!regionBlock && (
        <RecentDeposits balance={balance} recent={recent} onRetry={onRetryRecent} onOpen={onOpenDeposits} />
      )}
    </ScrollView>
  );
}

function RegionNotice({ balance, reason }: { balance: string; reason: string }) {
  const { t } = useTranslation();
  const { status } = useUnistyles().theme.semanticColors;
  const title = t('deposit.region.title', '{{balance}} isn’t available where you are', { balance });
  const alert = useSpokenAlert(`${title}. ${reason}`);
  return (
    <View {...alert} style={styles.notice} testID="funding.predict.region-blocked">
      <NativeIcon name="alert-circle-outline" size={responsiveSize(20)} color={status.warning} />
      <View style={styles.noticeTexts}>
        <Text variant="bodySmall" fontWeight="semiBold">
          {title}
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
  notice: {
    flexDirection: 'row',
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.radius.lg,
    backgroundColor: theme.colors.warningSoft,
  },
  noticeTexts: { flex: 1, gap: 2 },
}));
