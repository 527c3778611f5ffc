import type { Translate } from '@/ui/language';
import type { CashOutAttempt } from './attemptStore';
import { getCashOutExpectedArrival } from './cashOutProgress';
import type { DepositState } from './payout/depositMark';

interface CashOutSituation {
  attempt: Pick<CashOutAttempt, 'record' | 'legacy'>;
  /** What this device knows of the deposit to MoonPay. */
  deposit: DepositState;
  /** There is too little left of the USDC that it waits for. */
  isGone?: boolean;
  /** It should have come to its end by now. */
  isLate?: boolean;
}

interface CashOutStatusCopy {
  /** As `TransferProgress` takes it. */
  state: 'done' | 'failed' | 'running';
  title: string;
  description: string;
}

/** Beside what has left: nobody tells the app what then reached the bank. */
export const describeBeforeFee = (t: Translate): string => t('cashOut.beforeFee', 'Before MoonPay’s fee');

/** Where the money is, and what it waits for. */
export function getCashOutStatusCopy(
  { attempt: { record, legacy }, deposit, isGone, isLate }: CashOutSituation,
  t: Translate,
): CashOutStatusCopy {
  const running = (title: string, description: string): CashOutStatusCopy => ({
    state: 'running',
    title,
    description,
  });
  if (!record) {
    return legacy
      ? running(
          t('cashOut.status.legacy', 'An earlier cash-out'),
          t('cashOut.status.legacyText', 'We’re looking for it. You can also start over.'),
        )
      : running(
          t('cashOut.status.unheard', 'Checking your cash-out'),
          t('cashOut.status.unheardText', 'We’re finding out whether it has started. Your money is safe.'),
        );
  }
  if (isGone) {
    return {
      state: 'failed',
      title: t('cashOut.status.gone', 'Not enough USDC left'),
      description: t(
        'cashOut.status.goneText',
        'There is not enough of it left in your wallet for this cash-out. Start over to cash out what you have now.',
      ),
    };
  }
  switch (record.stage) {
    case 'consolidating':
      return record.nextAction === 'SIGN_CONSOLIDATION'
        ? running(
            t('cashOut.status.gather', 'Confirm to go on'),
            t(
              'cashOut.status.gatherText',
              'Your cash is in two places and has to be brought together first.',
            ),
          )
        : running(
            t('cashOut.status.gathering', 'Bringing your cash together'),
            t('cashOut.status.gatheringText', 'This takes a moment.'),
          );
    case 'awaiting_transfer_signature':
      return running(
        t('cashOut.status.convert', 'Confirm to go on'),
        t('cashOut.status.convertText', 'Your cash is ready to be turned into USDC.'),
      );
    case 'converting':
      return running(
        t('cashOut.status.converting', 'Preparing your cash'),
        t('cashOut.status.convertingText', 'It becomes USDC in your wallet. Then you choose your bank.'),
      );
    case 'choose_payout':
      return running(
        t('cashOut.status.choose', 'Choose your bank'),
        t('cashOut.status.chooseText', 'Your USDC is in Assets. Continue to MoonPay to have it paid out.'),
      );
    case 'finish_sending':
      return finishSendingCopy(deposit, running, t);
    case 'sent': {
      // It may have waited for days until the bank was chosen.
      const date = getCashOutExpectedArrival(new Date(record.updatedAt));
      return running(
        t('cashOut.status.sent', 'On its way to your bank'),
        isLate
          ? t(
              'cashOut.status.lateText',
              'It was expected by {{date}} and takes longer. Support can find out why.',
              { date },
            )
          : t('cashOut.status.sentText', 'Expected by {{date}}. You can close this.', { date }),
      );
    }
    case 'settled':
      return {
        state: 'done',
        title: t('cashOut.status.settled', 'Paid to your bank'),
        description: t('cashOut.status.settledText', 'MoonPay has confirmed the payout.'),
      };
    case 'failed':
      return {
        state: 'failed',
        title: t('cashOut.status.failed', 'Cash out stopped'),
        description: t(
          'cashOut.status.failedText',
          'What did not reach your bank is in your Cash, or as USDC in Assets.',
        ),
      };
  }
}

function finishSendingCopy(
  deposit: CashOutSituation['deposit'],
  running: (title: string, description: string) => CashOutStatusCopy,
  t: Translate,
): CashOutStatusCopy {
  if (deposit === 'unsent') {
    return running(
      t('cashOut.status.finish', 'Finish your cash-out'),
      t('cashOut.status.finishText', 'MoonPay is waiting for your USDC.'),
    );
  }
  return deposit === 'sent'
    ? running(
        t('cashOut.status.depositSent', 'Sent to MoonPay'),
        t('cashOut.status.depositSentText', 'We’re waiting for the deposit to be confirmed.'),
      )
    : running(
        t('cashOut.status.unclear', 'Checking your deposit'),
        t(
          'cashOut.status.unclearText',
          'Your USDC may be on its way to MoonPay. Don’t send it again: this page changes as soon as it has arrived.',
        ),
      );
}
