/*
 * Offers payment in local currency as one `MoneyInOption` card, whose press starts the ramp that
 * `usePredictRampFunding` provides.
 */
import { useTranslation } from '@/ui/language';
import { usePredictRampFunding } from '../usePredictRampFunding';
import { MoneyInOption } from './MoneyInOption';

/** Pays by card or bank. */
export function LocalCurrencyOption() {
  const { t } = useTranslation();
  // `isPreparing` changes the hint and also makes the card busy, so a second press can't start the
  // ramp again meanwhile.
  const { openPredictRampFunding, isPreparing } = usePredictRampFunding();
  return (
    <MoneyInOption
      icon="cash-outline"
      title={t('deposit.add.localCurrency', 'Pay with local currency')}
      description={
        isPreparing
          ? t('deposit.add.preparing', 'Preparing…')
          : t('deposit.add.localCurrencyHint', 'See eligible methods, limits, and provider before you pay.')
      }
      busy={isPreparing}
      onPress={() => void openPredictRampFunding()}
      testID="predict-funding.entry.ramp"
    />
  );
}
