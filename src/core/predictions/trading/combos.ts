import { predictionsPaths } from '@/core/backendPaths';
import type { PredictionsTransport } from '../transport/PredictionsTransport';

export interface ComboRfqRequest {
  idempotencyKey: string;
  /** The combo position ids of the picks. */
  legPositionIds: string[];
  direction: 'BUY' | 'SELL';
  side: 'YES' | 'NO';
  /** What is paid in dollars ("notional") or sold in shares. `valueE6`: in millionths, as text. */
  requestedSize: { unit: 'notional' | 'shares'; valueE6: string };
  signerAddress: string;
  makerAddress: string;
  signatureType: number | string;
}

/** One problem of a combo, or of the picks that it names. */
export interface ComboValidationIssue {
  code: string;
  /** Empty when the issue concerns the whole combo. */
  conditionIds: string[];
  /** Written for people. */
  message: string;
  resolution?: 'remove' | 'replace';
}

/** Combos: several predictions in one, priced on request. Their answers are read by whoever asks. */
export const comboOperations = (api: PredictionsTransport) => ({
  createComboRfq(request: ComboRfqRequest, idempotencyKey?: string): Promise<unknown> {
    return api.request('POST', predictionsPaths.comboExecutions, { body: request, idempotencyKey });
  },

  submitComboSignature(
    executionId: string,
    record: { signature: string },
    idempotencyKey?: string,
  ): Promise<unknown> {
    const path = `${predictionsPaths.comboExecution(executionId)}/signature`;
    return api.request('POST', path, { body: record, idempotencyKey });
  },

  getComboExecution(executionId: string): Promise<unknown> {
    return api.request('GET', predictionsPaths.comboExecution(executionId));
  },

  cancelComboExecution(executionId: string, idempotencyKey?: string): Promise<unknown> {
    const path = `${predictionsPaths.comboExecution(executionId)}/cancel`;
    return api.request('POST', path, { body: {}, idempotencyKey });
  },

  validateComboLegs(record: { legs: { conditionId: string; positionId: string }[] }): Promise<unknown> {
    return api.request('POST', predictionsPaths.comboLegs, { body: record });
  },

  getComboActivity(record: {
    address: string;
    marketIds?: readonly string[];
    limit?: number;
    cursor?: string;
    offset?: number;
  }): Promise<unknown> {
    const { address, marketIds, limit, cursor, offset } = record;
    const query = { address, marketIds: marketIds?.join(','), limit, cursor, offset };
    return api.request('GET', predictionsPaths.comboActivity, { query });
  },
});
