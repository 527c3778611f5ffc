import { useMinute } from '@/core/markets/useMinute';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import type { DepositIntent, DepositIntentStatus } from '@/core/sdk/funding/depositIntent';
import { type Translate, useTranslation } from '@/ui/language';
import { useAllDeposits, useAwaitedDeposits } from '../data/depositQueries';
import { needsSupport, receiptTime } from '../data/depositReceipts';
import { receiptNetwork, receiptOutcome, receiptTitle } from '../data/receiptTexts';
import { noteSeenDeposit, useSeenDeposits } from '../data/seenDeposits';
import { openDepositFlow, openDepositReceipt } from '../entry/fundingRoutes';
import { getBalanceLabel } from '../flow/depositBalances';

/** By then support has taken over, or nobody asks any more. */
const LONGEST_NAMED_MS = 30 * 24 * 60 * 60_000;

/** All deposits that have been seen and have not arrived, of whatever balance. */
export function useDepositsOnTheirWay(): MoneyOnItsWay[] {
  const { t } = useTranslation();
  const now = useMinute();
  const deposits = useAllDeposits();
  const awaited = useAwaitedDeposits();
  const { seen } = useSeenDeposits();
  return [
    ...deposits
      .filter(
        (deposit) =>
          deposit.status !== 'completed' &&
          !seen.includes(deposit.id) &&
          !(now - receiptTime(deposit) > LONGEST_NAMED_MS),
      )
      .map((deposit) => nameDeposit(deposit, now, t)),
    ...awaited
      .filter(({ route }) => route !== undefined && route.unattributedCount > 0)
      .map((status) => nameUnattributed(status, t)),
  ];
}

const nameRoute = (intent: DepositIntent, t: Translate): string =>
  t('relay.status.route', '{{from}} → {{to}}', {
    from: receiptNetwork(intent),
    to: getBalanceLabel(intent.destination, t),
  });

const nameAction = (t: Translate): string => t('chat.message.details', 'Details');

function nameDeposit(deposit: DepositIntent, now: number, t: Translate): MoneyOnItsWay {
  const { id, status } = deposit;
  const isStuck = needsSupport(deposit, now);
  return {
    id: `deposit-${id}`,
    title: nameRoute(deposit, t),
    amount: receiptTitle(deposit),
    stage: isStuck ? 'stuck' : 'moving',
    detail:
      status === 'failed'
        ? t('deposit.notice.openReceipt', 'Open your deposit receipt for details and support.')
        : isStuck
          ? t(
              'deposit.receipts.delayed',
              'Updates are taking longer than usual. You don’t need to send again.',
            )
          : receiptOutcome(deposit),
    action: nameAction(t),
    open: () => openDepositReceipt(deposit),
    onDismiss: isStuck ? () => noteSeenDeposit(id) : undefined,
  };
}

/** Money lies at the address, and nobody can tell yet how much or from whom. */
const nameUnattributed = ({ intent }: DepositIntentStatus, t: Translate): MoneyOnItsWay => ({
  id: `deposit-route-${intent.routeId}`,
  title: nameRoute(intent, t),
  stage: 'moving',
  detail: t('deposit.receipts.unattributed', 'We’ve spotted a transfer and are checking its details.'),
  action: nameAction(t),
  open: () => openDepositFlow({ destination: intent.destination, method: 'transfer' }),
});
