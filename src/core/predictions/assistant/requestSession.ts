import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { startTimeLimit } from '@/platform/timeLimit';
import { parsePredictionsApiError } from '../transport/errors';
import {
  type AssistantSession,
  AssistantSessionSchema,
  PREDICTION_ASSISTANT_PROTOCOL_VERSION,
} from './assistantProtocol';

const TIME_LIMIT_MS = 10_000;

interface SessionRequest {
  baseUrl: string;
  token: string;
  conversationId: string;
  fetch: typeof fetch;
  /** Whether a refused token is worth telling apart, because there may be a newer one. */
  canRenewToken: boolean;
}

/** Asks for the address of a conversation's socket, and for the ticket that opens it. */
export async function requestSession(request: SessionRequest): Promise<AssistantSession | 'token refused'> {
  const limit = startTimeLimit(TIME_LIMIT_MS, undefined);
  try {
    const response = await request.fetch(`${request.baseUrl}/api/v1/predictions/assistant/session`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${request.token}`, 'Content-Type': 'application/json' },
      body: JSON.stringify({
        protocolVersion: PREDICTION_ASSISTANT_PROTOCOL_VERSION,
        conversationId: request.conversationId,
      }),
      signal: limit.signal,
    });
    if (response.status === 401 && request.canRenewToken) return 'token refused';
    if (!response.ok) throw await parsePredictionsApiError(response);
    const session = v.safeParse(AssistantSessionSchema, parseJson(await response.text()));
    if (session.success) return session.output;
    // The platform's and the reader's own errors would repeat the answer, and with it the ticket.
    throw new Error('Assistant session returned an unsupported protocol');
  } catch (failure) {
    throw limit.cause() === 'timeout' ? new Error('Assistant session request timed out') : failure;
  } finally {
    limit.release();
  }
}
