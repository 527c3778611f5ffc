import { encodeTransfer } from '@/core/chains/evm/abi';
import type {
  CashOutAuthorization,
  CashOutEnvelope,
  CashOutStatus,
  CreateCashOutRequest,
} from '@/core/predictions/cashOuts/cashOutRecords';
import type { NuvraPredictionsClient } from '@/core/predictions/NuvraPredictionsClient';
import type { TypedDataRecord } from '@/core/predictions/purchases/purchaseRecords';
import { isRecord, readText } from '@/core/records';
import { t } from '@/ui/language';

/** A signature goes to the backend in whatever form it comes. */
type Signer = (typedData: TypedDataRecord, expectedSigner: string) => Promise<unknown>;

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

/** More signatures than this no cash-out needs; the backend keeps what is unfinished. */
const MOST_SIGNATURES = 4;

const runs = new Map<string, Promise<CashOutStatus>>();

export const isCashOutRunning = (account: string): boolean => runs.has(account);

/** Creates a cash-out and signs what the backend asks for, until it asks for nothing more. Gives the last record. */
export const executeCashOut = (run: CashOutRun & { request: CreateCashOutRequest }): Promise<CashOutStatus> =>
  shareRun(run.account, async () => {
    const envelope = await create(run);
    run.observe(envelope.cashOut);
    return signAll(run, envelope, run.request.amount);
  });

/** Goes on with a cash-out that asks for a signature. `record` is the one that the person has seen. */
export const resumeCashOut = (run: CashOutRun & { record: CashOutStatus }): Promise<CashOutStatus> =>
  shareRun(run.account, async () => {
    const envelope = await run.client.getCashOutAuthorization(run.record.cashOutId);
    run.observe(envelope.cashOut);
    return signAll(run, envelope, run.record.request.amount);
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
  { cashOut, authorization }: CashOutEnvelope,
  confirmedAmount: string,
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
    signed.add(authorizationId);
    const signature = await sign(run, asked, confirmedAmount);
    const { cashOutId } = record;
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

async function sign(
  { signers, ownerAddress }: CashOutRun,
  authorization: CashOutAuthorization,
  confirmedAmount: string,
): Promise<unknown> {
  if (authorization.kind === 'hip4_send_asset') {
    return signers.signConsolidation(hyperliquidUsdSendTypedData(authorization), ownerAddress);
  }
  if (!(await isConfirmedTransfer(authorization, confirmedAmount))) {
    throw new Error(
      t('cashOut.error.otherAmount', 'This is not the amount that you confirmed. Nothing was signed.'),
    );
  }
  return signers.signTransfer(authorization.typedData, authorization.ownerAddress);
}

type OfKind<Kind> = Extract<CashOutAuthorization, { kind: Kind }>;

/** The selector of the call by which an owner sends tokens. */
const TRANSFER = '0xa9059cbb';

/** Whether the signature would send no more than was confirmed, and just what the authorization says it does. */
async function isConfirmedTransfer(
  { typedData, exactTransfer: { amount, toAddress } }: OfKind<'polymarket_source_transfer'>,
  confirmedAmount: string,
): Promise<boolean> {
  if (BigInt(amount) > BigInt(confirmedAmount)) return false;
  const calls = typedData.message?.calls;
  const sent = (Array.isArray(calls) ? calls : [])
    .map((call: unknown) => (isRecord(call) ? readText(call.data)?.toLowerCase() : undefined))
    .filter((data) => data?.startsWith(TRANSFER));
  return sent.length === 1 && sent[0] === (await encodeTransfer(toAddress, BigInt(amount)));
}

/** What a wallet signs to send dollars on Hyperliquid. */
export function hyperliquidUsdSendTypedData({
  action,
  eip712PrimaryType,
  eip712Types,
}: OfKind<'hip4_send_asset'>): TypedDataRecord {
  const { type: _type, ...message } = action;
  return {
    domain: {
      name: 'HyperliquidSignTransaction',
      version: '1',
      chainId: 421614,
      verifyingContract: '0x0000000000000000000000000000000000000000',
    },
    types: eip712Types,
    primaryType: eip712PrimaryType,
    message,
  };
}
