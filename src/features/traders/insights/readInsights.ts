import type { GenericSchema } from 'valibot';
import * as v from 'valibot';
import { readJson, withHttpFacts } from '@/core/predictions/transport/errors';
import { SERVER_URL } from '@/core/sdk/environment';
import { type BackendRequest, sendToBackend } from '@/core/sdk/sendToBackend';

/** Reads that everybody may make, without a token. `path` stands below the backend's address. */
export async function readInsights<Answer>(
  schema: GenericSchema<unknown, Answer>,
  path: string,
  failure: string,
  options: Omit<BackendRequest, 'sender'> = {},
): Promise<Answer> {
  return await sendToBackend(SERVER_URL + path, options, async (response) => {
    if (response.ok) return v.parse(schema, await readJson(response));
    // With the status the cache knows that an unknown wallet stays unknown, and does not ask again.
    const facts = { status: response.status, code: 'UNKNOWN', responseObserved: true };
    throw withHttpFacts(new Error(failure), facts);
  });
}
