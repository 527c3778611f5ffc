import { randomUUID } from '@/platform/crypto';

const LONGEST_PREFIX = 40;

export const isValidIdempotencyKey = (key: string): boolean => /^[A-Za-z0-9._:-]{8,128}$/.test(key);

/** A fresh key by which the backend knows a repeated write as the same one. */
export function createIdempotencyKey(prefix: string): string {
  const key = `${prefix.replace(/[^A-Za-z0-9._:-]/gu, '-').slice(0, LONGEST_PREFIX)}:${randomUUID()}`;
  if (!isValidIdempotencyKey(key)) throw new Error('Could not create a valid idempotency key.');
  return key;
}
