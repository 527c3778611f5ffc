import * as v from 'valibot';
import { isRecord } from '@/core/records';
import { getResponseErrorCode, getResponseErrorMessage } from './BaseService';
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

/** The answer of a read, or nothing: with 404 some services say that there is none yet. */
export const orNoneYet = (answer: Promise<unknown>): Promise<unknown> =>
  answer.catch((failure: unknown) => {
    if (isRecord(failure) && failure.status === 404) return undefined;
    throw failure;
  });

/** The answer to a change. Some refusals come as a success that says otherwise; they fail like any other. */
export function readAccepted(body: unknown): unknown {
  if (!isRecord(body) || body.success !== false) return body;
  const message = getResponseErrorMessage(body) ?? 'Request was unsuccessful';
  throw new NuvraError(message, getResponseErrorCode(body) ?? 'REFUSED', 400, undefined, body);
}
