import type { Context } from 'hono';
import { Refusal } from '../api.ts';

/** The key under which a repeated write is recognised. */
export function needKey(c: Context): string {
  const key = c.req.header('idempotency-key');
  if (key && /^[A-Za-z0-9._:-]{1,128}$/.test(key)) return key;
  throw new Refusal(400, 'INVALID_REQUEST', 'A valid Idempotency-Key header is required.');
}
