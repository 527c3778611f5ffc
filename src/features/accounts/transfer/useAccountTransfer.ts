import { useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { useAuthStore } from '@/core/auth/authStore';
import { holdFailure } from '@/core/query/readState';
import { noteOwner } from '@/core/session/owner';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { getLinkedAccountStatus } from '@/core/trading/linked/linkedAccountStatus';
import { MANAGED_ACCOUNT_ID, useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { nameMove } from '@/core/trading/linked/transfers/tellOfMove';
import { createTransferFlow, type TransferState } from '@/core/trading/linked/transfers/transferFlow';
import {
  getPredictionTransferResultPresentation,
  type TransferEndpoint,
} from '@/core/trading/linked/transfers/transferRules';
import { useBalanceOfLinkedAccount } from '@/core/trading/linked/useLinkedPredictionAccountBalance';
import { useUnifiedTradingSetup } from '@/core/trading/setup/useUnifiedTradingSetup';
import { showErrorToast, showInfoToast } from '@/ui/feedback/showToast';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import type { AccountTransferPayload } from '../accountSheets';
import { accountDetail, accountLabel } from '../accountTexts';

export interface TransferAccount extends TransferEndpoint {
  label: string;
  detail: string;
}

/** All that the transfer sheet shows and does. */
export function useAccountTransfer({
  source: sourceAccount,
  balance: givenBalance,
  destinationId,
  moveKey,
  next,
}: AccountTransferPayload) {
  const { t } = useTranslation();
  const userId = useAuthStore(({ user }) => String(user?.id ?? ''));
  const { accounts, signerAvailability } = useLinkedAccounts();
  const linked = useBalanceOfLinkedAccount(sourceAccount);
  const managed = useUnifiedTradingSetup('polymarket', { enabled: !sourceAccount });
  const balance = (sourceAccount ? linked : managed).balance ?? givenBalance ?? null;
  const read = { data: linked.balance, isError: linked.error !== null, isFetched: linked.isFetched };
  const hasBalanceFailed = sourceAccount ? holdFailure(read).isError : managed.isBalanceError;
  const readBalance = () => void (sourceAccount ? linked.refetch() : managed.refetchBalance());
  const [flow] = useState(() => createTransferFlow(userId, sourceAccount, t));
  const state = useStore(flow.store);
  const [amount, setAmount] = useState('');
  const [chosenId, chooseDestination] = useState(destinationId);

  const describe = (account: LinkedPredictionAccount | null): TransferAccount => {
    // While nobody has looked for the key, signing finds out.
    const status =
      account && getLinkedAccountStatus(account, signerAvailability[account.accountId] !== false);
    return {
      kind: account ? 'linked' : 'nuvra',
      id: account?.accountId ?? MANAGED_ACCOUNT_ID,
      canSend: status?.canSend ?? true,
      canReceive: status?.canReceive ?? true,
      label: accountLabel(account, accounts, t),
      detail: accountDetail(account, t),
    };
  };
  const source = describe(sourceAccount);
  // What comes next is done from one account only.
  const destinations = [null, ...accounts]
    .map(describe)
    .filter(({ id }) => id !== source.id && (!next || id === destinationId));
  // What was reviewed stays, whatever becomes of the list.
  const [reviewed, setReviewed] = useState<TransferAccount>();
  const chosen = destinations.find(({ id }) => id === chosenId) ?? destinations[0];
  const destination = state.review ? reviewed : chosen;

  const present = ({ review, transfer }: TransferState) =>
    review && transfer && destination
      ? getPredictionTransferResultPresentation(
          {
            status: transfer.status,
            amountRaw: review.amountRaw,
            sourceLabel: source.label,
            destinationLabel: destination.label,
          },
          t,
        )
      : null;

  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
      flow.leave();
    };
  }, [flow]);

  function prepare(amountRaw: string) {
    if (!chosen) return;
    setReviewed(chosen);
    void flow.prepare({ destinationAccountId: chosen.id, amountRaw });
  }

  async function submit() {
    const owner = noteOwner();
    const { review } = flow.store.getState();
    await flow.submit();
    if (!owner.isCurrent()) return;
    const outcome = flow.store.getState();
    const result = present(outcome);
    if (result?.tone === 'success') haptics.success();
    if (isOpen.current || !review || !outcome.error) return;
    // The sheet was closed before the answer came. Of what has arrived, somebody else tells.
    const { destinationAccountId: destinationId, amountRaw } = review;
    const description = nameMove({ sourceId: source.id, destinationId, amountRaw });
    if (!outcome.doubt) return showErrorToast(outcome.error, { description });
    const unconfirmed = t(
      'accountTransfer.unconfirmed.toast',
      'Transfer not confirmed yet. Check both balances.',
    );
    showInfoToast(unconfirmed, { description });
  }

  const result = present(state);
  const form = {
    source,
    destinations,
    destination,
    chooseDestination,
    balance,
    /** Decimal text: what else lies there, and can't be moved from here. */
    olderDollars: sourceAccount ? linked.legacyBalance : undefined,
    onRetryBalance: balance === null && hasBalanceFailed ? readBalance : undefined,
    amount,
    setAmount,
    moveKey,
    next,
  };
  return { ...state, ...form, result, prepare, edit: flow.edit, submit };
}

export type AccountTransfer = ReturnType<typeof useAccountTransfer>;
