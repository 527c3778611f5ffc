import { formatSpendableUsd } from '@/core/figures';
import { MoneyEntryFrame } from '@/features/deposit/entry/chooser/MoneyEntryFrame';
import { MoneyInOption as MoneyOutOption } from '@/features/deposit/entry/chooser/MoneyInOption';
import { useSpendableCash } from '@/features/deposit/entry/useSpendableCash';
import { useTranslation } from '@/ui/language';

const ID = 'withdraw.entry';

interface UnifiedWithdrawEntryScreenProps {
  /** Without it, nothing can be paid out to a bank from here. */
  onCashOut?: () => void;
  onSendCrypto: () => void;
  onClose: () => void;
}

/** How much cash there is, and the ways for it to leave. */
export function UnifiedWithdrawEntryScreen({
  onCashOut,
  onSendCrypto,
  onClose,
}: UnifiedWithdrawEntryScreenProps) {
  const { t } = useTranslation();
  const cash = useSpendableCash();
  return (
    <MoneyEntryFrame
      title={t('withdraw.entry.title', 'Send or cash out')}
      intro={
        cash.isLoading || cash.isUnknown
          ? t('withdraw.entry.intro', 'From Cash. You always type dollars.')
          : t('withdraw.entry.introWithCash', 'From Cash · {{amount}} available. You always type dollars.', {
              amount: formatSpendableUsd(cash.free),
            })
      }
      onClose={onClose}
      testID={ID}
    >
      {onCashOut && (
        <MoneyOutOption
          icon="swap-vertical-outline"
          title={t('withdraw.entry.cashOut', 'Cash out to bank')}
          description={t(
            'withdraw.entry.cashOutHint',
            'Dollars to your bank account · 1–3 business days. We handle the crypto.',
          )}
          onPress={onCashOut}
          testID={`${ID}.cash-out-crypto`}
        />
      )}
      <MoneyOutOption
        icon="arrow-up-outline"
        title={t('withdraw.entry.send', 'Send to a wallet')}
        description={t(
          'withdraw.entry.sendHint',
          'Paste any address. They get USDC on their network — no bridging on your side.',
        )}
        onPress={onSendCrypto}
        testID={`${ID}.send-crypto`}
      />
    </MoneyEntryFrame>
  );
}
