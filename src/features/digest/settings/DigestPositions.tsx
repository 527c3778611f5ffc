import {
  MANAGED_ACCOUNT_ID,
  useLinkedPredictionTradingAccount,
} from '@/core/trading/linked/linkedAccountStore';
import { SettingsForm } from '@/features/settings/kit/SettingsForm';
import type { SettingsRow } from '@/features/settings/kit/settingsSections';
import { useTranslation } from '@/ui/language';
import { useDigestAccountName } from '../useDigestAccountName';
import type { MorningDigestSettings } from './useMorningDigestSettings';

/** Whether the digest tells of positions, and of which account's: that is the one the person trades with. */
export function DigestPositions({ settings }: { settings: MorningDigestSettings }) {
  const { t } = useTranslation();
  const nameOf = useDigestAccountName();
  const tradingAccountId = useLinkedPredictionTradingAccount()?.accountId ?? MANAGED_ACCOUNT_ID;
  const { shown, savingAction, failedAction, save } = settings;
  if (!shown) return null;
  const { positionAccountId } = shown;
  const disabled = savingAction !== null;

  const items: SettingsRow[] = [
    {
      key: 'positions',
      title: t('digest.positions', 'Include my positions'),
      subtitle: nameOf(positionAccountId ?? tradingAccountId),
      value: positionAccountId !== null,
      disabled,
      loading: savingAction === 'position_account',
      error:
        failedAction === 'position_account'
          ? t('settings.form.saveError', 'Could not save your preference. Try again.')
          : undefined,
      onValueChange: (isOn) =>
        save({ positionAccountId: isOn ? tradingAccountId : null }, 'position_account'),
      testID: 'morning-digest.positions',
    },
  ];
  if (positionAccountId !== null && positionAccountId !== tradingAccountId) {
    items.push({
      key: 'other-account',
      kind: 'action',
      title: t('digest.useTradingAccount', 'Use {{account}}', { account: nameOf(tradingAccountId) }),
      subtitle: t('digest.useTradingAccountHint', 'You trade with this account now.'),
      disabled,
      onPress: () => void save({ positionAccountId: tradingAccountId }, 'position_account'),
      testID: 'morning-digest.use-trading-account',
    });
  }
  return (
    <SettingsForm
      scrollEnabled={false}
      testID="morning-digest.account"
      sections={[{ key: 'positions', items }]}
    />
  );
}
