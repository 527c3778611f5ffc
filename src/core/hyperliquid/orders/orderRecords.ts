/** Reads orders and fills, whose fields are spelt differently in answers, pushes and actions. */
import { isRecord, parseNumeric, type UnknownRecord } from '@/core/records';
import {
  decodeHip4Encoding,
  HIP4_OUTCOME_ASSET_ID_OFFSET,
  type Hip4OutcomeIdentity,
  type Hip4Side,
  parseHip4Identifier,
} from '../outcomes/codec';

/** Of each value's spellings, the first that is present counts. */
const SPELLINGS = {
  asset: ['asset', 'a', 'coin', 'name', 'token', 'symbol'],
  orderId: ['oid', 'o', 'orderId', 'id'],
  clientOrderId: ['cloid', 'clientOrderId', 'c'],
  timestamp: ['timestamp', 'time', 'statusTimestamp', 'createdAt'],
  price: ['limitPx', 'px', 'price', 'p'],
  originalSize: ['origSz', 'originalSize', 'origSize', 'sz', 's'],
  remainingSize: ['remainingSize', 'remainingSz', 'sz', 's'],
  executedSize: ['executedSize', 'executedSz', 'filledSz', 'filledSize'],
  status: ['status'],
  tradeId: ['tid'],
  hash: ['hash', 'tid', 'txHash'],
  fee: ['fee'],
  feeToken: ['feeToken'],
  isBuy: ['isBuy', 'b'],
  side: ['side', 'orderSide', 'dir'],
};

type Field = keyof typeof SPELLINGS;

export type OrderSide = 'buy' | 'sell';

/** The record, then the order inside it: historical orders carry theirs there. */
export function withNestedOrder(record: UnknownRecord): UnknownRecord[] {
  const nested = [record.order, record.orderInfo].find(isRecord);
  return nested ? [record, nested] : [record];
}

/** Takes each value from the first of the records in which it can be read. */
export function fieldsOf(records: readonly UnknownRecord[]) {
  function read<Value>(field: Field, convert: (value: unknown) => Value | null): Value | null {
    for (const record of records) {
      const value = convert(SPELLINGS[field].map((name) => record[name]).find(isPresent));
      if (value !== null) return value;
    }
    return null;
  }
  return {
    number: (field: Field) => read(field, asNumber),
    text: (field: Field) => read(field, asText),
    identity: () => read('asset', asIdentity),
    orderSide(): OrderSide {
      const isBuy = read('isBuy', asFlag) ?? isBuyText(read('side', asText) ?? '');
      return isBuy ? 'buy' : 'sell';
    },
  };
}

export const getHip4AssetIdentityFromOrder = (order: unknown): Hip4OutcomeIdentity | null =>
  isRecord(order) ? fieldsOf(withNestedOrder(order)).identity() : null;

/** Whether an asset id, a coin, a token name or a portfolio address names this outcome, or this side of it. */
export function isHip4AssetForOutcome(asset: unknown, outcomeId: number, side?: Hip4Side): boolean {
  const identity = asIdentity(asset);
  return identity?.outcomeId === outcomeId && (!side || identity.side === side);
}

const isPresent = (value: unknown) => value !== undefined && value !== null && value !== '';

const asFlag = (value: unknown) => (typeof value === 'boolean' ? value : null);

const asNumber = (value: unknown): number | null =>
  parseNumeric(typeof value === 'bigint' ? Number(value) : value) ?? null;

const asText = (value: unknown): string | null =>
  typeof value === 'string' ? value : (parseNumeric(value)?.toString() ?? null);

function asIdentity(value: unknown): Hip4OutcomeIdentity | null {
  const text = asText(value) ?? '';
  return parseHip4Identifier(text) ?? decodeHip4Encoding(Number(text) - HIP4_OUTCOME_ASSET_ID_OFFSET);
}

/** Closing a long position sells, and closing a short one buys. */
function isBuyText(side: string): boolean {
  const text = side.toLowerCase();
  if (text.includes('close')) return text.includes('short');
  return text === 'b' || text === 'buy' || text.includes('long');
}
