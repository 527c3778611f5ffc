import type { TypedDataDomain } from 'viem';
import { isRecord, type UnknownRecord } from '@/core/records';
import type { TypedDataTypes } from '@/core/wallet/signing/signWithMPC';
import { POLYMARKET_CHAIN_ID } from './polymarket';

/** A batch of calls of the person's deposit wallet, as the backend prepares it for the owner's signature. */
export interface DepositWalletTypedData {
  domain: UnknownRecord;
  types: UnknownRecord;
  primaryType?: string;
  message: UnknownRecord;
}

interface SignableTypedData {
  domain: TypedDataDomain;
  types: TypedDataTypes;
  primaryType: string;
  message: Record<string, unknown>;
}

/** Whole numbers travel as text and are hashed as numbers; the rest stays as it came. */
export function normalizeDepositWalletTypedData(typedData: DepositWalletTypedData): SignableTypedData {
  const { domain, types, primaryType, message } = typedData;
  const calls = Array.isArray(message.calls) ? message.calls : [];
  return {
    domain: { ...domain, chainId: Number(domain.chainId ?? POLYMARKET_CHAIN_ID) },
    types: types as TypedDataTypes,
    primaryType: primaryType || 'Batch',
    message: {
      ...message,
      nonce: toWholeNumber(message.nonce),
      deadline: toWholeNumber(message.deadline),
      calls: calls.map((call: UnknownRecord) => ({ ...call, value: toWholeNumber(call.value) })),
    },
  };
}

const toWholeNumber = (value: unknown): bigint => BigInt(String(value ?? 0));

const BATCH_TYPES: Record<string, readonly string[]> = {
  Call: ['address target', 'uint256 value', 'bytes data'],
  Batch: ['address wallet', 'uint256 nonce', 'uint256 deadline', 'Call[] calls'],
};

/** Only these very types make sure that a signature means what was reviewed. */
export function hasExpectedDepositWalletBatchTypes(types: unknown): boolean {
  return (
    isRecord(types) &&
    hasExactKeys(types, Object.keys(BATCH_TYPES)) &&
    Object.entries(BATCH_TYPES).every(([name, fields]) => {
      const given = types[name];
      if (!Array.isArray(given) || given.length !== fields.length) return false;
      return given.every(
        (field, index) => isRecord(field) && `${field.type} ${field.name}` === fields[index],
      );
    })
  );
}

export const hasExactKeys = (record: UnknownRecord, keys: readonly string[]): boolean =>
  Object.keys(record).length === keys.length && keys.every((key) => Object.hasOwn(record, key));
