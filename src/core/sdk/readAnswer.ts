import * as v from 'valibot';
import { NuvraError } from './NuvraError';

/** An answer read by its schema. What cannot be read is unknown: it is no refusal, so it carries no status of one. */
export function readAnswer<Answer>(
  schema: v.GenericSchema<unknown, Answer>,
  body: unknown,
  message = 'The server’s answer could not be read',
): Answer {
  const read = v.safeParse(schema, body);
  if (read.success) return read.output;
  throw new NuvraError(message, 'INVALID_RESPONSE', 502);
}
