import * as v from 'valibot';
import { isRecord } from '@/core/records';
import { PredictionsApiError } from '../transport/errors';
import {
  type CashOutAuthorization,
  CashOutAuthorizationSchema,
  type CashOutEnvelope,
  type CashOutStatus,
  CashOutStatusSchema,
} from './cashOutRecords';

/** Strict readers: a record that passes is handed on as received, anything else is refused whole. */

function invalidCashOut(): PredictionsApiError {
  return new PredictionsApiError({
    message: 'Invalid cash-out response',
    status: 502,
    statusText: 'Invalid Response',
    code: 'INVALID_RESPONSE',
    responseObserved: true,
  });
}

export function parseCashOutStatus(value: unknown): CashOutStatus {
  if (!v.is(CashOutStatusSchema, value)) throw invalidCashOut();
  return value;
}

export function parseCashOutAuthorization(value: unknown): CashOutAuthorization | undefined {
  if (value === undefined || value === null) return undefined;
  if (!v.is(CashOutAuthorizationSchema, value)) throw invalidCashOut();
  return value;
}

export function parseCashOutEnvelope(value: unknown): CashOutEnvelope {
  if (!isRecord(value)) throw invalidCashOut();
  return {
    cashOut: parseCashOutStatus(value.cashOut),
    authorization: parseCashOutAuthorization(value.authorization),
  };
}
