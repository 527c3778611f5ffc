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
  const record = withoutNulls(value);
  if (!v.is(CashOutStatusSchema, record)) throw invalidCashOut();
  return record;
}

/** What a record hasn't got yet may be missing or null. Hands on the same value where nothing in it is null. */
function withoutNulls(value: unknown): unknown {
  if (!isRecord(value)) return value;
  const filled = Object.entries(value).flatMap(([name, one]) =>
    one === null ? [] : [[name, withoutNulls(one)] as const],
  );
  const isSame =
    filled.length === Object.keys(value).length && filled.every(([name, one]) => one === value[name]);
  return isSame ? value : Object.fromEntries(filled);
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
