// Every way out of cash begins here. Loaded with the first screen: keep it small.
import { openMoveToNuvra } from '@/features/accounts/accountSheets';
import { type CashOwner, openTransferActionModal, payerOn } from '@/features/deposit/entry/fundingRoutes';
import type { PredictionWithdrawFields } from '@/features/deposit/entry/fundingTransferParams';
import { t } from '@/ui/language';

/** To a bank account. */
export const openCashOut = (): void => openTransferActionModal({ flow: 'cash-out' });

/** Takes cash out. That of a linked account goes to the managed one first, and on from there. */
export function openPredictionWithdraw({
  account,
  ...fields
}: PredictionWithdrawFields & { account?: CashOwner } = {}): void {
  const withdraw = () => openTransferActionModal({ ...fields, flow: 'prediction-withdraw' });
  // Whoever names a source means that one.
  const payer = account === undefined && !fields.sourceProxyAddress ? payerOn(fields.platform) : account;
  if (payer) openMoveToNuvra(payer, { label: t('withdraw.entry.title', 'Send or cash out'), open: withdraw });
  else withdraw();
}
