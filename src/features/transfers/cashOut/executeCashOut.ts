import type {
  CashOutAuthorization,
  CashOutEnvelope,
  CashOutStatus,
  CreateCashOutRequest,
} from '@/core/predictions/cashOuts/cashOutRecords';
import type { NuvraPredictionsClient } from '@/core/predictions/NuvraPredictionsClient';
import type { TypedDataRecord } from '@/core/predictions/purchases/purchaseRecords';
import { isRecord } from '@/core/records';
import { compareWithBudget, type Draw, drawOnBudget, openBudget } from '@/core/wallet/signing/budget';
import type { Review } from '@/core/wallet/signing/review';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { t } from '@/ui/language';
import { confirmOnScreen, drawFromExchange, drawFromVenue } from './cashOutBudget';
import { HYPERLIQUID_DOMAIN, reviewCashOutTransfer, reviewConsolidation } from './cashOutReviews';

/** A signature goes to the backend in whatever form it comes. */
type Signer = (
  typedData: TypedDataRecord,
  expectedSigner: string,
  review: Review<TypedDataToSign>,
) => Promise<unknown>;

interface CashOutSigners {
  /** For the person's wallet on the prediction venue. */
  signTransfer: Signer;
  /** For Hyperliquid. */
  signConsolidation: Signer;
}

export interface CashOutRun {
  /** Runs are one at a time for each: a second call gets the result of the first. */
  account: string;
  client: Pick<
    NuvraPredictionsClient,
    'createCashOut' | 'getActiveCashOut' | 'submitCashOutAuthorization' | 'getCashOutAuthorization'
  >;
  /** The person's EVM address. */
  ownerAddress: string;
  signers: CashOutSigners;
  /** Gets every record, in the order in which they come. */
  observe(record: CashOutStatus): void;
  /** Asked before every signature. */
  isActive(): boolean;
}

/** A signature costs more than there is room for, or another one for the same money could still be used. */
export class ConfirmAgainError extends Error {
  override name = 'ConfirmAgainError';

  /** What it costs, in base units. */
  constructor(readonly amount: bigint) {
    super(`${amount} have to be confirmed`);
  }
}

/** More signatures than this no cash-out needs; the backend keeps what is unfinished. */
const MOST_SIGNATURES = 4;

const runs = new Map<string, Promise<CashOutStatus>>();

export const isCashOutRunning = (account: string): boolean => runs.has(account);

/** Creates a cash-out and signs what the backend asks for, until it asks for nothing more. Gives the last record. */
export const executeCashOut = (run: CashOutRun & { request: CreateCashOutRequest }): Promise<CashOutStatus> =>
  shareRun(run.account, async () => {
    const { cashOutId, amount } = run.request;
    openBudget(cashOutId, BigInt(amount));
    const envelope = await create(run);
    run.observe(envelope.cashOut);
    return signAll(run, cashOutId, envelope);
  });

/** What somebody has seen who presses to go on. That confirms it anew. */
export interface SeenCashOut {
  record: CashOutStatus;
  /** What a signature has asked for meanwhile, as `ConfirmAgainError` tells. */
  asked?: bigint | undefined;
}

/** Goes on with a cash-out that asks for a signature. Without `seen` it goes on by itself, with what was confirmed before. */
export const resumeCashOut = (
  run: CashOutRun & { cashOutId: string; seen?: SeenCashOut | undefined },
): Promise<CashOutStatus> =>
  shareRun(run.account, async () => {
    const { cashOutId, seen } = run;
    if (seen) confirmOnScreen(seen.record, seen.asked);
    const envelope = await run.client.getCashOutAuthorization(cashOutId);
    run.observe(envelope.cashOut);
    return signAll(run, cashOutId, envelope);
  });

function shareRun(account: string, work: () => Promise<CashOutStatus>): Promise<CashOutStatus> {
  const running = runs.get(account);
  if (running) return running;
  const result = work().finally(() => runs.delete(account));
  runs.set(account, result);
  return result;
}

async function create(run: CashOutRun & { request: CreateCashOutRequest }): Promise<CashOutEnvelope> {
  try {
    return await run.client.createCashOut(run.request);
  } catch (error) {
    if (isRecord(error) && error.code === 'CASH_OUT_ACTIVE') {
      const active = await run.client.getActiveCashOut().catch(() => undefined);
      if (active) run.observe(active);
    }
    throw error;
  }
}

async function signAll(
  run: CashOutRun,
  cashOutId: string,
  { cashOut, authorization }: CashOutEnvelope,
): Promise<CashOutStatus> {
  let record = cashOut;
  let asked = authorization;
  const signed = new Set<string>();
  while (asked && record.active && signed.size < MOST_SIGNATURES) {
    if (!run.isActive()) {
      throw new Error(t('cashOut.error.inactive', 'Account changed or wallet locked. Reopen Cash out.'));
    }
    const { kind, authorizationId } = asked;
    if (signed.has(authorizationId)) break;
    const signature = await sign(run, cashOutId, asked);
    signed.add(authorizationId);
    record = await run.client.submitCashOutAuthorization(cashOutId, { kind, authorizationId, signature });
    run.observe(record);
    if (!record.active || record.stage === 'choose_payout') break;
    const next = await run.client.getCashOutAuthorization(cashOutId);
    record = next.cashOut;
    asked = next.authorization;
    run.observe(record);
  }
  return record;
}

/** Signs what the budget of the cash-out still covers, and draws on it. Throws a `ConfirmAgainError` for more. */
async function sign(
  { signers, ownerAddress }: CashOutRun,
  cashOutId: string,
  asked: CashOutAuthorization,
): Promise<unknown> {
  let draw: Draw | undefined;
  let excess: string | undefined;
  const compareCost = async () => {
    draw =
      asked.kind === 'hip4_send_asset'
        ? await drawFromExchange(asked)
        : await drawFromVenue(cashOutId, asked, ownerAddress);
    excess = compareWithBudget(cashOutId, draw);
    return excess;
  };
  const signing =
    asked.kind === 'hip4_send_asset'
      ? signers.signConsolidation(
          hyperliquidUsdSendTypedData(asked),
          ownerAddress,
          reviewConsolidation(asked, ownerAddress, compareCost),
        )
      : signers.signTransfer(asked.typedData, asked.ownerAddress, reviewCashOutTransfer(asked, compareCost));
  const signature = await signing.catch((error) => {
    throw excess && draw ? new ConfirmAgainError(draw.amount) : error;
  });
  if (draw) drawOnBudget(cashOutId, draw);
  return signature;
}

/** What a wallet signs to send dollars on Hyperliquid, in either way. */
export function hyperliquidUsdSendTypedData({
  action,
  eip712PrimaryType,
  eip712Types,
}: Extract<CashOutAuthorization, { kind: 'hip4_send_asset' }>): TypedDataRecord {
  const { type: _type, ...message } = action;
  return {
    domain: HYPERLIQUID_DOMAIN,
    types: eip712Types,
    primaryType: eip712PrimaryType,
    message,
  };
}
