import { analyticsErrorCategory, track } from '@/core/analytics';
import type { CashOutStatus, CreateCashOutRequest } from '@/core/predictions/cashOuts/cashOutRecords';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { isRecord } from '@/core/records';
import { provesNothingMoved } from '@/core/refusals';
import { serverNow } from '@/core/serverClock';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { signExchangeAction, signVenueTransfer } from '@/core/trading/purchases/purchaseSigners';
import { expireMPCSession } from '@/core/wallet/expireMPCSession';
import { isMPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { getAppState } from '@/platform/appState';
import { t } from '@/ui/language';
import { useCashOutAttemptStore } from './attemptStore';
import {
  type CashOutRun,
  ConfirmAgainError,
  executeCashOut,
  resumeCashOut,
  type SeenCashOut,
} from './executeCashOut';
import { reasonOf } from './failures';

export interface CashOutPayer {
  /** The user's id. */
  account: string;
  /** The person's EVM address. */
  ownerAddress: string;
}

export interface CashOutResult {
  /** The last that the backend said, when the run came to its end. */
  record?: CashOutStatus;
  /** What the person has to confirm before it goes on, in base units. */
  asked?: bigint;
  error?: string;
}

/** Remembers a cash-out, has the backend create it, and signs for it. */
export function startCashOut(payer: CashOutPayer, request: CreateCashOutRequest): Promise<CashOutResult> {
  const { account } = payer;
  const { cashOutId } = request;
  useCashOutAttemptStore
    .getState()
    .start(account, { cashOutId, ownerAccount: account, createdAt: serverNow() });
  return follow(payer, cashOutId, (run) => executeCashOut({ ...run, request }));
}

/** Signs for a cash-out that asks for it later: by itself, or for somebody who has just pressed. */
export const continueCashOut = (
  payer: CashOutPayer,
  cashOutId: string,
  seen?: SeenCashOut,
): Promise<CashOutResult> => follow(payer, cashOutId, (run) => resumeCashOut({ ...run, cashOutId, seen }));

async function follow(
  { account, ownerAddress }: CashOutPayer,
  cashOutId: string,
  work: (run: CashOutRun) => Promise<CashOutStatus>,
): Promise<CashOutResult> {
  const owner = noteOwner();
  try {
    const record = await work({
      account,
      ownerAddress,
      client: getPredictionsClient(),
      // What one person has signed is not handed in as another.
      signers: {
        signTransfer: (...asked) => owner.settle(signVenueTransfer(...asked)),
        signConsolidation: (...asked) => owner.settle(signExchangeAction(...asked)),
      },
      observe: (latest) => useCashOutAttemptStore.getState().observe(account, latest),
      isActive: () =>
        owner.isCurrent() && getAppState() !== 'background' && attemptOf(account)?.cashOutId === cashOutId,
    });
    return { record };
  } catch (error) {
    if (error instanceof ConfirmAgainError) return { asked: error.amount };
    if (owner.isCurrent() && isMPCAuthExpiredError(error)) expireMPCSession();
    const isUnknown = !(await wasRefused(account, cashOutId, error, owner).catch(() => false));
    void track(isUnknown ? 'flow_pending' : 'flow_failed', {
      flow: 'cashout',
      attempt_id: cashOutId,
      step: 'execution',
      error_category: analyticsErrorCategory(error),
      outcome: isUnknown ? 'unknown' : 'not_accepted',
    });
    const reason = reasonOf(error);
    // Nobody knows yet whether anything is wrong.
    if (isUnknown && !reason) return {};
    return { error: reason ?? t('cashOut.error.notStarted', 'Cash out could not be started.') };
  }
}

const attemptOf = (account: string) => useCashOutAttemptStore.getState().attempts[account];

/**
 * Whether the backend has never accepted the cash-out. A lost answer does not say so: the backend is asked. What it has
 * refused is forgotten, and the one that it runs in its place, if any, is shown.
 */
async function wasRefused(
  account: string,
  cashOutId: string,
  error: unknown,
  owner: WorkOwner,
): Promise<boolean> {
  const isUnseen = () => attemptOf(account)?.cashOutId === cashOutId && !attemptOf(account)?.record;
  if (!isUnseen()) return false;
  const client = getPredictionsClient();
  const { observe, clear } = useCashOutAttemptStore.getState();
  try {
    observe(account, await owner.settle(client.getCashOut(cashOutId)));
    return false;
  } catch (failure) {
    owner.assertCurrent();
    const isUnknownThere = isRecord(failure) && failure.status === 404;
    if (!isUnseen() || (!isUnknownThere && !isRefusal(error))) return false;
  }
  clear(account, cashOutId);
  const active = await owner.settle(client.getActiveCashOut()).catch(() => undefined);
  if (active) observe(account, active);
  return true;
}

const isRefusal = (error: unknown): boolean =>
  isRecord(error) && error.responseObserved === true && provesNothingMoved(error);
