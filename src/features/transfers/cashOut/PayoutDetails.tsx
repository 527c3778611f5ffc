import { useTranslation } from '@/ui/language';
import { TransferRow } from '../kit/TransferPieces';
import type { CashOutFlow } from './useCashOutFlow';

type Route = Pick<
  CashOutFlow,
  | 'payoutCurrency'
  | 'canChangePayoutCurrency'
  | 'openPayoutCurrencyPicker'
  | 'countryCode'
  | 'countryName'
  | 'payoutLoading'
  | 'canRefreshPayoutRegion'
  | 'refreshPayoutRegion'
>;

/** Where MoonPay pays out, and in which currency. */
export function PayoutDetails({ flow }: { flow: Route }) {
  const { t } = useTranslation();
  const { payoutCurrency, countryCode, countryName, payoutLoading, canRefreshPayoutRegion } = flow;
  const country = countryName || countryCode || t('cashOut.country.unknown', 'Not detected');
  const canRefresh = canRefreshPayoutRegion && !payoutLoading;
  return (
    <>
      <TransferRow
        label={t('cashOut.currency', 'Payout currency')}
        value={payoutCurrency || 'USD'}
        onPress={flow.canChangePayoutCurrency ? flow.openPayoutCurrencyPicker : undefined}
        testID="cashout.payout.currency"
      />
      <TransferRow
        label={t('cashOut.country', 'Detected country')}
        value={
          payoutLoading
            ? t('cashOut.country.checking', 'Checking…')
            : canRefresh
              ? t('cashOut.country.refresh', '{{country}} · Refresh', { country })
              : country
        }
        onPress={canRefresh ? flow.refreshPayoutRegion : undefined}
        testID="cashout.payout.country"
      />
    </>
  );
}
