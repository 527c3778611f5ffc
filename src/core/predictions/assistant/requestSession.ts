/*
 * Opens the way to a conversation's socket: one POST to the backend, whose answer is checked
 * against the session schema before anyone uses it. The caller supplies the sender and the send
 * function, which go on to the backend helper untouched. A refusal by the backend, a timeout and
 * an unreadable answer end in different errors.
 */
import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { type BackendRequest, type Sender, sendToBackend } from '@/core/sdk/sendToBackend';
import { isOutOfTime } from '@/platform/timeLimit';
import { parsePredictionsApiError } from '../transport/errors';
import {
  type AssistantSession,
  AssistantSessionSchema,
  PREDICTION_ASSISTANT_PROTOCOL_VERSION,
} from './assistantProtocol';

const TIME_LIMIT_MS = 10_000;

interface SessionRequest {
  baseUrl: string;
  sender: Sender;
  conversationId: string;
  send: BackendRequest['send'];
}

/** Asks for the address of a conversation's socket, and for the ticket that opens it. */
export async function requestSession({
  baseUrl,
  conversationId,
  ...request
}: SessionRequest): Promise<AssistantSession> {
  const address = `${baseUrl}/api/v1/predictions/assistant/session`;
  // The caller's fields are spread first, so the method, headers, body and time limit set here
  // win.
  const init = {
    ...request,
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ protocolVersion: PREDICTION_ASSISTANT_PROTOCOL_VERSION, conversationId }),
    timeoutMs: TIME_LIMIT_MS,
  };
  try {
    // The await keeps a rejection inside this try; without it the timeout would pass by the catch
    // unchanged.
    return await sendToBackend(address, init, readSession);
  } catch (failure) {
    throw isOutOfTime(failure) ? new Error('Assistant session request timed out') : failure;
  }
}

async function readSession(response: Response): Promise<AssistantSession> {
  // A failed response goes to the error parser before its body is read here, since a body can be
  // read only once.
  if (!response.ok) throw await parsePredictionsApiError(response);
  const session = v.safeParse(AssistantSessionSchema, parseJson(await response.text()));
  if (session.success) return session.output;
  // The platform's and the reader's own errors would repeat the answer, and with it the ticket.
  throw new Error('Assistant session returned an unsupported protocol');
}
