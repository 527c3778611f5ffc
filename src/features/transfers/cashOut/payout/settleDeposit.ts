import { captureHandledError } from '@/core/analytics';
import { baseChainService } from '@/core/chains/evm/BaseChainService';
import type { SendTrace } from '@/core/chains/sendTrace';
import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { expireMPCSession } from '@/core/wallet/expireMPCSession';
import { MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { secureTransferService } from '@/core/wallet/secure/secureTransferService';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { withCrossTabLock } from '@/platform/browserTabs';
import { SerialQueue } from '@/platform/SerialQueue';
import { t } from '@/ui/language';
import { useCashOutAttemptStore } from '../attemptStore';
import { isLostAnswer, untilAnswered } from '../failures';
import { clearDepositMark, readDepositMark, writeDepositMark } from './depositMark';
import { BASE_USDC, fromUsdcUnits, toUsdcUnits } from './usdc';

export interface Deposit {
  cashOutId: string;
  /** The user's id, under which the record is kept. */
  account: string;
  /** The person's EVM address. */
  sender: string;
  /** What MoonPay's page asks for. The backend must have heard the same from MoonPay. */
  expected?: { address: string; amount: string };
}

const settlements = new SerialQueue();
const alone = <Result>(cashOutId: string, work: () => Promise<Result>): Promise<Result> =>
  settlements.run(() => withCrossTabLock(`cash-out deposit ${cashOutId}`, work));

/**
 * Sends the USDC of a cash-out to MoonPay, once, and tells the backend. One settlement runs at a time: a second one
 * finds what the first has done.
 */
export const settleDeposit = (deposit: Deposit): Promise<CashOutStatus> =>
  alone(deposit.cashOutId, () => settle(deposit, noteOwner()));

/** Tells the backend once more of a deposit that was sent, if there is one. Never sends anything. */
export const reportSentDeposit = (account: string, cashOutId: string): Promise<void> =>
  alone(cashOutId, async () => {
    const owner = noteOwner();
    const txHash = await owner.settle(findSentDeposit(cashOutId));
    if (txHash) await report({ account, cashOutId }, txHash, owner);
  });

async function settle(deposit: Deposit, owner: WorkOwner): Promise<CashOutStatus> {
  const { cashOutId, account, expected } = deposit;
  const client = getPredictionsClient();
  const record = await owner.settle(untilAnswered(() => client.reportCashOutPayout(cashOutId)));
  useCashOutAttemptStore.getState().observe(account, record);
  const { depositTxHash, depositAddress, depositAmount } = record.legs.payout ?? {};
  // MoonPay may have told the backend of the deposit before this device did.
  if (depositTxHash || record.state === 'sent' || record.state === 'settled') return record;
  if (record.stage !== 'finish_sending' || !depositAddress || !depositAmount) {
    throw new Error(
      t(
        'cashOut.error.notConfirmed',
        'MoonPay has not confirmed this payout yet. Reopen Cash out to try again.',
      ),
    );
  }
  const units = toUsdcUnits(depositAmount);
  const isExpected =
    !expected || (sameEvmAddress(depositAddress, expected.address) && toUsdcUnits(expected.amount) === units);
  if (units === undefined || !isExpected) {
    captureHandledError(new Error('MoonPay sell verification failed: server instruction differs'), {
      location: 'funding.cashOut.moonpayDepositVerification',
      level: 'warning',
      tags: { feature: 'funding', flow: 'cash-out' },
      context: { cashOutId },
    });
    throw new Error(
      t('cashOut.error.unverified', 'MoonPay deposit details could not be verified. No USDC was sent.'),
    );
  }
  const txHash =
    (await owner.settle(findSentDeposit(cashOutId))) ?? (await send(deposit, depositAddress, units, owner));
  return report(deposit, txHash, owner).catch((error) => {
    // It has been sent. The recovery goes on telling the backend.
    if (isLostAnswer(error)) return record;
    throw error;
  });
}

/** The transaction of a deposit that was sent before. Throws when one may have been sent that nobody can find. */
async function findSentDeposit(cashOutId: string): Promise<string | undefined> {
  const mark = readDepositMark(cashOutId);
  if (!mark) return undefined;
  const txHash = mark.txHash ?? (mark.trace && (await follow(mark.trace).catch(() => undefined)));
  if (!txHash) throw unclearDeposit();
  if (txHash !== NEVER_SENT && !(await hasReverted(txHash))) {
    if (!mark.txHash) writeDepositMark(cashOutId, { txHash });
    return txHash;
  }
  clearDepositMark(cashOutId);
  return undefined;
}

const NEVER_SENT = 'never sent';

/** The transaction of a deposit whose answer was lost, once a block has it. */
async function follow(trace: SendTrace): Promise<string | undefined> {
  let txHash: string | undefined;
  if ('txHash' in trace) txHash = trace.txHash;
  else {
    const intent = await secureCoreService
      .needSDK()
      .gasless.getEvmSponsorshipIntent(trace.sponsorshipIntentId);
    txHash = intent.txHash;
    if (!txHash && (intent.status === 'FAILED' || intent.status === 'EXPIRED')) return NEVER_SENT;
  }
  const receipt = txHash && (await baseChainService.getProvider().getTransactionReceipt(txHash));
  return receipt ? txHash : undefined;
}

/** Whether the chain has run it without effect. While nobody can tell, it counts as sent. */
async function hasReverted(txHash: string): Promise<boolean> {
  const receipt = await baseChainService
    .getProvider()
    .getTransactionReceipt(txHash)
    .catch(() => null);
  return receipt?.status === 0;
}

async function send(
  { cashOutId, sender }: Deposit,
  recipientAddress: string,
  units: bigint,
  owner: WorkOwner,
): Promise<string> {
  owner.assertCurrent();
  writeDepositMark(cashOutId, {});
  const transfer = secureTransferService.executeSecureTransfer({
    token: BASE_USDC,
    amount: fromUsdcUnits(units),
    senderAddress: sender,
    recipientAddress,
    // MoonPay gets the whole amount, and the fee is paid beside it.
    gaslessFeeTreatment: 'add',
    noteTrace: async (trace) => writeDepositMark(cashOutId, { trace }),
  });
  const result = await transfer.catch((error) => {
    // The wallet's session had ended, so it signed nothing. After anything else the mark stays.
    if (error instanceof MPCAuthExpiredError) {
      clearDepositMark(cashOutId);
      if (owner.isCurrent()) expireMPCSession();
    }
    throw error;
  });
  // Also for somebody who has signed out meanwhile: they will want to find it.
  if (result.txHash) writeDepositMark(cashOutId, { txHash: result.txHash });
  else if (!result.success && result.broadcast === false) clearDepositMark(cashOutId);
  owner.assertCurrent();
  if (!result.txHash) throw result.broadcast === false ? new Error(result.error) : unclearDeposit();
  if (result.success || !(await hasReverted(result.txHash))) return result.txHash;
  clearDepositMark(cashOutId);
  throw new Error(result.error);
}

async function report(
  { account, cashOutId }: Pick<Deposit, 'account' | 'cashOutId'>,
  txHash: string,
  owner: WorkOwner,
): Promise<CashOutStatus> {
  owner.assertCurrent();
  const client = getPredictionsClient();
  const record = await owner.settle(untilAnswered(() => client.reportCashOutDeposit(cashOutId, { txHash })));
  useCashOutAttemptStore.getState().observe(account, record);
  if (record.legs.payout?.depositTxHash) clearDepositMark(cashOutId);
  return record;
}

const unclearDeposit = () =>
  new Error(t('cashOut.error.unclear', 'Deposit confirmation is unavailable. Do not resend.'));
