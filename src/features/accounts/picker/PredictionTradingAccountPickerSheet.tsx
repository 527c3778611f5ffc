import { ActivityIndicator, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openConnectedAccounts } from '@/core/trading/linked/linkedAccountRecovery';
import { getLinkedAccountStatus } from '@/core/trading/linked/linkedAccountStatus';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetProps } from '@/frame/sheets/sheetPayloads';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { ErrorBanner } from '@/ui/feedback/ErrorBanner';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { accountDetail, accountLabel } from '../accountTexts';
import { AccountRow } from './AccountRow';
import { useAccountPicker } from './useAccountPicker';

const ID = 'prediction.account-picker';

/** A sheet that comes up while this one is closing would go with it. */
const closeThen = (next?: () => void) => () =>
  void dismissSheet(SHEET_IDS.TRADING_ACCOUNT_PICKER).then(next, () => undefined);

/** Chooses the account whose cash new trades spend. */
export function PredictionTradingAccountPickerSheet({
  onAddFunds,
  onClose,
  scrollRef,
}: SheetProps<typeof SHEET_IDS.TRADING_ACCOUNT_PICKER>) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const picker = useAccountPicker(onClose);
  const { accounts, tradingAccount } = picker;
  const title = t('accountPicker.title', 'Trading account');
  const manage = t('accountPicker.manage', 'Manage accounts');

  const linkedRows = accounts.map((account) => {
    const isAvailable = picker.signerAvailability[account.accountId];
    const status = isAvailable === undefined ? null : getLinkedAccountStatus(account, isAvailable, t);
    let actionLabel: string | undefined;
    if (status?.capability === 'reimport_required') {
      actionLabel = t('accountPicker.reimport', 'Re-import');
    } else if (status?.capability === 'local_signer' && account.providerAuthentication !== 'ready') {
      actionLabel = t('accountPicker.authorize', 'Authorize');
    }
    const choose = () => picker.chooseLinked(account);
    return (
      <AccountRow
        key={account.accountId}
        polymarket
        label={accountLabel(account, accounts, t)}
        detail={`${accountDetail(account, t)} · ${status?.label ?? t('accountPicker.checking', 'Checking access…')}`}
        selected={account.accountId === tradingAccount?.accountId}
        onPress={choose}
        actionLabel={actionLabel}
        onAction={choose}
        testID={`${ID}.${account.accountId}`}
      />
    );
  });

  return (
    <ScrollView ref={scrollRef} style={styles.sheet} contentContainerStyle={styles.content} testID={ID}>
      <View style={styles.heading}>
        <Text variant="h1" fontWeight="bold" align="center" accessibilityRole="header">
          {title}
        </Text>
        <Text variant="bodySmall" color="secondary" align="center">
          {t('accountPicker.subtitle', 'New prediction trades use cash from this exact account.')}
        </Text>
        {/* In the corner, so that the sheet keeps its height under the finger. */}
        {picker.isBusy && (
          <View style={styles.spinner} testID={`${ID}.busy`}>
            <ActivityIndicator
              color={theme.colors.secondaryText}
              accessibilityLabel={t('common.loading', 'Loading')}
            />
          </View>
        )}
      </View>
      <View style={styles.rows} accessibilityRole="radiogroup" accessibilityLabel={title}>
        <AccountRow
          nuvra
          label={accountLabel(null, accounts, t)}
          detail={accountDetail(null, t)}
          selected={!tradingAccount}
          onPress={picker.chooseMpc}
          testID={`${ID}.mpc`}
        />
        {linkedRows}
      </View>
      {picker.hasFailedToLoad && (
        <RetryNotice
          message={t('accountPicker.loadFailed', 'Prediction accounts could not load.')}
          onRetry={() => void picker.loadAccounts()}
          testID={`${ID}.unavailable`}
        />
      )}
      <Button size="full" disabled={!onAddFunds} onPress={closeThen(onAddFunds)} testID={`${ID}.addFunds`}>
        {t('accountPicker.addFunds', 'Add funds to {{account}}', {
          account: accountLabel(tradingAccount, accounts, t),
        })}
      </Button>
      <MotionPressable
        accessibilityRole="button"
        accessibilityLabel={manage}
        hitSlop={12}
        onPress={closeThen(openConnectedAccounts)}
        testID={`${ID}.manage`}
        style={styles.manage}
      >
        <Text variant="caption" color="secondary" fontWeight="semiBold">
          {manage}
        </Text>
        <NativeIcon name="chevron-forward" size={theme.sizes.iconSm} color={theme.colors.secondaryText} />
      </MotionPressable>
      {picker.error !== null && <ErrorBanner message={picker.error} testID={`${ID}.error`} />}
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  sheet: { flexGrow: 0 },
  content: { gap: theme.spacing.xl, padding: theme.layout.pageGutter },
  heading: { gap: theme.spacing.xs },
  spinner: { position: 'absolute', top: theme.spacing.xs, right: 0 },
  rows: { gap: theme.spacing.sm },
  manage: { flexDirection: 'row', alignItems: 'center', alignSelf: 'center', gap: theme.spacing.xs },
}));
