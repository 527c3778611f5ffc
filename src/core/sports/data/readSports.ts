import * as v from 'valibot';
import { NuvraError } from '@/core/sdk/NuvraError';

/** An answer that can't be read has nothing to show, and must not replace one that has. */
export function readSports<Answer>(schema: v.GenericSchema<unknown, Answer>, answer: unknown): Answer {
  const read = v.safeParse(schema, answer);
  if (read.success) return read.output;
  throw new NuvraError('The sports answer cannot be read', 'INVALID_RESPONSE', 502);
}
