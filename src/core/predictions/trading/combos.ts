import { predictionsPaths } from '@/core/backendPaths';
import type { PredictionsTransport } from '../transport/PredictionsTransport';

export interface ComboRfqRequest {
  idempotencyKey: string;
  legPositionIds: string[];
  direction: 'BUY';
  side: 'YES';
  /** `valueE6`: millionths of a dollar, as text. */
  requestedSize: { unit: 'notional'; valueE6: string };
  signerAddress: string;
  makerAddress: string;
  signatureType: number;
}

export interface ComboExecutionRecord {
  executionId: string;
  status: string;
  error?: { code?: string; message?: string } | null;
  [member: string]: unknown;
}

export interface ComboLegsValidation {
  legs: { conditionId: string; positionId: string; state: string }[];
  issues: { conditionIds: string[]; message: string }[];
  revision: string;
  catalogStatus: string;
  status: string;
  maxLegCount: number;
}

export interface ComboActivityPage<Item = unknown> {
  activity: Item[];
  pagination: { hasMore: boolean; nextCursor?: string | null; offset?: number; limit: number };
}

/** Combos: several predictions in one, priced on request. `Execution` is the record its caller reads. */
export const comboOperations = (api: PredictionsTransport) => ({
  createComboRfq<Execution = ComboExecutionRecord>(
    request: ComboRfqRequest,
    idempotencyKey: string,
  ): Promise<Execution> {
    return api.request('POST', predictionsPaths.comboExecutions, { body: request, idempotencyKey });
  },

  submitComboSignature<Execution = ComboExecutionRecord>(
    executionId: string,
    record: { signature: string },
    idempotencyKey: string,
  ): Promise<Execution> {
    const path = `${predictionsPaths.comboExecution(executionId)}/signature`;
    return api.request('POST', path, { body: record, idempotencyKey });
  },

  getComboExecution<Execution = ComboExecutionRecord>(executionId: string): Promise<Execution> {
    return api.request('GET', predictionsPaths.comboExecution(executionId));
  },

  cancelComboExecution(executionId: string, idempotencyKey: string): Promise<{ success: boolean }> {
    const path = `${predictionsPaths.comboExecution(executionId)}/cancel`;
    return api.request('POST', path, { body: {}, idempotencyKey });
  },

  validateComboLegs(record: {
    legs: { conditionId: string; positionId: string }[];
  }): Promise<ComboLegsValidation> {
    return api.request('POST', predictionsPaths.comboLegs, { body: record });
  },

  getComboActivity<Item = unknown>(record: {
    address: string;
    marketIds?: readonly string[];
    limit?: number;
    cursor?: string;
    offset?: number;
  }): Promise<ComboActivityPage<Item>> {
    const { address, marketIds, limit, cursor, offset } = record;
    const query = { address, marketIds: marketIds?.join(','), limit, cursor, offset };
    return api.request('GET', predictionsPaths.comboActivity, { query });
  },
});
