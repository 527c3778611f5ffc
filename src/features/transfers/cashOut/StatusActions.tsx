import { Button } from '@/ui/controls/Button';
import { useTranslation } from '@/ui/language';
import type { CashOutAttempt } from './attemptStore';
import type { CashOutFlow } from './useCashOutFlow';

interface StatusActionsProps {
  flow: CashOutFlow;
  attempt: CashOutAttempt;
}

/** What the cash-out waits for the person to do. Without that, the screen can be closed. */
export function NextAction({ flow, attempt, onClose }: StatusActionsProps & { onClose: () => void }) {
  const { t } = useTranslation();
  const { activity, isPayoutReady, payoutLoading, isCheckoutActive } = flow;
  const { record } = attempt;
  if (flow.asksToSign) {
    return (
      <Button size="full" onPress={() => void flow.continueSigning()} testID="cashout.continue">
        {t('cashOut.continue', 'Continue')}
      </Button>
    );
  }
  if (record?.stage === 'choose_payout') {
    return (
      <Button
        size="full"
        disabled={!isPayoutReady}
        loading={activity === 'opening' || payoutLoading || isCheckoutActive}
        onPress={() => void flow.openCheckout()}
        testID="cashout.open-moonpay"
      >
        {t('cashOut.openMoonPay', 'Continue to MoonPay')}
      </Button>
    );
  }
  if (record?.stage === 'finish_sending' && flow.deposit === 'unsent') {
    return (
      <Button
        size="full"
        loading={activity === 'finishing' || isCheckoutActive}
        onPress={() => void flow.finishSending()}
        testID="cashout.finish-sending"
      >
        {t('cashOut.finishSending', 'Send USDC to MoonPay')}
      </Button>
    );
  }
  return (
    <Button size="full" onPress={onClose} testID="cashout.close">
      {record?.active === false ? t('common.done', 'Done') : t('common.close', 'Close')}
    </Button>
  );
}

/** Ends this cash-out, for another one. A payout that is on its way cannot be stopped. */
export function StartOver({ flow, attempt }: StatusActionsProps) {
  const { t } = useTranslation();
  const { activity, isCheckoutActive } = flow;
  const { record } = attempt;
  if (record?.state === 'sent' || (record?.active && flow.deposit === 'sent')) return null;
  return (
    <Button
      size="full"
      variant="text"
      disabled={activity !== undefined || isCheckoutActive}
      loading={activity === 'starting-over'}
      onPress={() => void flow.startOver()}
      testID="cashout.start-over"
    >
      {record?.active === false ? t('cashOut.again', 'Cash out again') : t('cashOut.startOver', 'Start over')}
    </Button>
  );
}
