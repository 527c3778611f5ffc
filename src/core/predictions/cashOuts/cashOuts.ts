import { predictionsPaths } from '@/core/backendPaths';
import { isRecord, type UnknownRecord } from '@/core/records';
import { invalidExecutionError } from '../transport/errors';
import type { PredictionsTransport } from '../transport/PredictionsTransport';
import { parseCashOutEnvelope, parseCashOutStatus } from './cashOutReaders';
import type {
  CashOutAuthorizationRequest,
  CashOutEnvelope,
  CashOutStatus,
  CreateCashOutRequest,
} from './cashOutRecords';

interface CallOptions {
  signal?: AbortSignal;
}

const read = { structuredErrors: true } as const;

/** Cashing out to a bank account: create, sign what is asked, choose the payout, send the deposit. */
export const cashOutOperations = (api: PredictionsTransport) => {
  /** Writes are never sent twice; the record is read back instead. */
  const write = (path: string, body: object, signal: AbortSignal | undefined): Promise<unknown> =>
    api.request('POST', path, { structuredErrors: true, refreshOnUnauthorized: false, body, signal });

  /** A write about one cash-out, answered by a record that holds the same cash-out. */
  async function advance(
    cashOutId: string,
    step: string,
    body: object,
    signal: AbortSignal | undefined,
  ): Promise<{ cashOut: CashOutStatus; answer: UnknownRecord }> {
    const answer = await write(`${predictionsPaths.cashOut(cashOutId)}/${step}`, body, signal);
    if (!isRecord(answer)) throw invalidExecutionError();
    return { cashOut: ofCashOut(cashOutId, parseCashOutStatus(answer.cashOut)), answer };
  }

  return {
    async createCashOut(body: CreateCashOutRequest, { signal }: CallOptions = {}): Promise<CashOutEnvelope> {
      const envelope = parseCashOutEnvelope(await write('/funding/cash-outs', body, signal));
      // Compared as text: the same value written otherwise is not what was asked for.
      if (envelope.cashOut.request.amount !== body.amount) throw invalidExecutionError();
      ofCashOut(body.cashOutId, envelope.cashOut);
      return envelope;
    },

    async getActiveCashOut({ signal }: CallOptions = {}): Promise<CashOutStatus | undefined> {
      const answer = await api.request('GET', '/funding/cash-outs/active', { ...read, signal });
      if (!isRecord(answer) || !Object.hasOwn(answer, 'cashOut')) throw invalidExecutionError();
      return answer.cashOut === null ? undefined : parseCashOutStatus(answer.cashOut);
    },

    async submitCashOutAuthorization(
      cashOutId: string,
      body: CashOutAuthorizationRequest,
      { signal }: CallOptions = {},
    ): Promise<CashOutStatus> {
      return (await advance(cashOutId, 'authorizations', body, signal)).cashOut;
    },

    async reportCashOutPayout(cashOutId: string, { signal }: CallOptions = {}): Promise<CashOutStatus> {
      return (await advance(cashOutId, 'payout', {}, signal)).cashOut;
    },

    async reportCashOutDeposit(
      cashOutId: string,
      body: { txHash: string },
      { signal }: CallOptions = {},
    ): Promise<CashOutStatus> {
      return (await advance(cashOutId, 'deposit', body, signal)).cashOut;
    },

    async abandonCashOut(
      cashOutId: string,
      { signal }: CallOptions = {},
    ): Promise<{ cashOut: CashOutStatus; stillTracking: boolean }> {
      const { cashOut, answer } = await advance(cashOutId, 'abandon', {}, signal);
      return { cashOut, stillTracking: answer.stillTracking === true };
    },

    /** Fails with status 404 when there is no such cash-out. */
    async getCashOut(cashOutId: string, { signal }: CallOptions = {}): Promise<CashOutStatus> {
      const answer = await api.request('GET', predictionsPaths.cashOut(cashOutId), { ...read, signal });
      return ofCashOut(cashOutId, parseCashOutStatus(answer));
    },

    /** The record with the authorization to sign next. What it asks to sign must be about this cash-out. */
    async getCashOutAuthorization(cashOutId: string): Promise<CashOutEnvelope> {
      const path = predictionsPaths.cashOutAuthorization(cashOutId);
      const envelope = parseCashOutEnvelope(await api.request('GET', path, read));
      ofCashOut(cashOutId, envelope.cashOut);
      return envelope;
    },
  };
};

function ofCashOut(cashOutId: string, cashOut: CashOutStatus): CashOutStatus {
  if (cashOut.cashOutId !== cashOutId) throw invalidExecutionError();
  return cashOut;
}
