import { isRecord } from '@/core/records';

/** Whole calls, where `changeEach` sees their words. */
export function changeCalls(value: unknown, change: (call: string) => string): unknown {
  if (typeof value === 'string') return /^0x[0-9a-f]{8}([0-9a-f]{64})+$/i.test(value) ? change(value) : value;
  if (Array.isArray(value)) return value.map((one) => changeCalls(one, change));
  if (!isRecord(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, one]) => [name, changeCalls(one, change)]));
}

/** Every record and list, from the inside out. */
export function changeRecords(value: unknown, change: (value: unknown) => unknown): unknown {
  if (Array.isArray(value)) return change(value.map((one) => changeRecords(one, change)));
  if (!isRecord(value)) return value;
  return change(
    Object.fromEntries(Object.entries(value).map(([name, one]) => [name, changeRecords(one, change)])),
  );
}

/** A call that a wallet on the venue is to make. */
export const isCallOfWallet = (one: unknown): boolean => isRecord(one) && 'target' in one && 'data' in one;
