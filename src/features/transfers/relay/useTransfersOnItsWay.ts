import { useAuth } from '@/core/auth/AuthProvider';
import { mayBeForgotten } from '@/core/chains/mayBeForgotten';
import { usePredictionClock } from '@/core/markets/usePredictionClock';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { type Translate, useTranslation } from '@/ui/language';
import { describeReturn } from '../usdce/describeReturn';
import { formatUsdce } from '../usdce/legacyUsdce';
import { openUsdceConversion } from '../usdce/openUsdceConversion';
import { useOlderDollars } from '../usdce/useOlderDollars';
import { comesBackAsUsdce, nameTransfer } from './nameTransfer';
import { openTransferReceipt } from './openTransferReceipt';
import { openUnsettledTransfers, type UnsettledTransfer, useUnsettledTransfers } from './unsettledTransfers';
import { isLate, isOverdue } from './whyNeverPaid';

/** The person's conversions, withdrawals and deposits to a venue, and the dollars that have come back as others. */
export function useTransfersOnItsWay(): MoneyOnItsWay[] {
  const { t } = useTranslation();
  const isShown = useIsScreenShown();
  const now = usePredictionClock(isShown);
  const wallet = useAuth().user?.bnbWallet ?? '';
  const transfers = useUnsettledTransfers() ?? [];
  const usdceRaw = useOlderDollars(isShown);
  /** Its receipt offers to convert them. */
  const isNamed = transfers.some((one) => one.end === 'refunded' && comesBackAsUsdce(one, wallet));
  return [
    ...transfers.map((transfer) => nameOnItsWay(transfer, { wallet, now, usdceRaw }, t)),
    ...(usdceRaw > 0n && !isNamed ? [nameOlderDollars(usdceRaw, t)] : []),
  ];
}

interface Situation {
  wallet: string;
  now: number;
  /** The older dollars that nobody has converted yet. */
  usdceRaw: bigint;
}

function nameOnItsWay(transfer: UnsettledTransfer, situation: Situation, t: Translate): MoneyOnItsWay {
  const { requestId, startedAt, end, label } = transfer;
  // Perhaps Relay will never say how it has ended.
  const isOver = end !== undefined || mayBeForgotten(startedAt, situation.now);
  const { amount, from, to } = nameTransfer(transfer, label, situation.wallet);
  return {
    ...describe(transfer, situation, t),
    id: requestId ?? `${startedAt}`,
    title: t('relay.status.route', '{{from}} → {{to}}', { from, to }),
    amount,
    action: t('chat.message.details', 'Details'),
    open: () => openTransferReceipt(transfer),
    onDismiss: isOver ? () => void openUnsettledTransfers().forget(transfer, requestId) : undefined,
  };
}

function describe(
  transfer: UnsettledTransfer,
  { wallet, now, usdceRaw }: Situation,
  t: Translate,
): Pick<MoneyOnItsWay, 'stage' | 'detail'> {
  if (transfer.end === 'failed') {
    return {
      stage: 'stuck',
      detail: t('relay.card.failed', 'It did not arrive. Support can look for it.'),
    };
  }
  if (transfer.end === 'refunded') {
    return {
      stage: 'returned',
      detail: describeReturn(usdceRaw > 0n && comesBackAsUsdce(transfer, wallet), t),
    };
  }
  if (!isLate(transfer, now)) {
    const hasLeft = transfer.txHashes.length > 0;
    return {
      stage: 'moving',
      detail: hasLeft
        ? t('relay.status.soon', 'Usually less than a minute')
        : t('relay.status.unconfirmed', 'Not confirmed yet'),
    };
  }
  return {
    stage: isOverdue(transfer, now) ? 'stuck' : 'moving',
    detail: t(
      'relay.status.doNotResend',
      'This takes longer than usual. Don’t send this amount again: it may still arrive.',
    ),
  };
}

const nameOlderDollars = (raw: bigint, t: Translate): MoneyOnItsWay => ({
  id: 'usdce',
  stage: 'unfinished',
  title: t('prediction.usdce.convertTitle', 'Make all your cash tradeable'),
  amount: `${formatUsdce(raw)} USDC.e`,
  detail: t('relay.card.olderDollars', 'No total counts it until you convert it to Cash.'),
  action: t('portfolio.needsYou.convert', 'Convert'),
  open: () => openUsdceConversion(raw),
});
