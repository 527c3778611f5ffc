import { isRecord, parseJson, readText } from '@/core/records';
import { isRefusalStatus } from '@/core/sdk/NuvraError';
import { noteSender, sendToBackend, sessionTokens } from '@/core/sdk/sendToBackend';
import { isOutOfTime } from '@/platform/timeLimit';
import { CHAT_BASE_URL, noteChatSession, requestChatToken } from './chatSession';

export const CHAT_REQUEST_TIMEOUT_MS = 15_000;
export const CHAT_UPLOAD_TIMEOUT_MS = 45_000;

/** A failure that the chat server has answered with. */
export class ChatApiError extends Error {
  override name = 'ChatApiError';

  constructor(
    message: string,
    readonly status: number,
    /** The server's word for it, such as "idempotency_conflict". */
    readonly code?: string,
    /** A success that says otherwise. */
    private readonly isUnsuccessful = false,
  ) {
    super(message);
  }

  /** The server has understood the request and won't do it. After any other failure it may be done all the same. */
  get isRefusal(): boolean {
    return (isRefusalStatus(this.status) || this.isUnsuccessful) && this.code !== 'idempotency_conflict';
  }
}

interface ChatRequest {
  method?: string;
  body?: string;
  headers?: Record<string, string>;
}

/** One call of the chat server. Its answer is refused when somebody else is chatting by then. */
export async function requestChat(
  path: string,
  { method, body, headers }: ChatRequest = {},
  timeoutMs = CHAT_REQUEST_TIMEOUT_MS,
): Promise<unknown> {
  const session = noteChatSession();
  const sender = await noteSender({ ...sessionTokens, getAccessToken: requestChatToken });
  const request = {
    method,
    body,
    headers: { 'Content-Type': 'application/json', ...headers },
    timeoutMs,
    sender,
  };
  try {
    return await sendToBackend(CHAT_BASE_URL + path, request, async (response) => {
      session.assertCurrent();
      const text = await response.text();
      session.assertCurrent();
      return readAnswer(response, text);
    });
  } catch (error) {
    throw isOutOfTime(error) ? new Error('chat request timed out') : error;
  }
}

function readAnswer({ ok, status }: Response, text: string): unknown {
  const parsed = parseJson(text);
  const answer = isRecord(parsed) ? parsed : {};
  // The login page of a public network is a success too, but says nothing of what was asked.
  const isForeign = text.trim() !== '' && parsed === undefined;
  if (ok && !isForeign && answer.success !== false) return answer.data ?? parsed ?? {};
  throw new ChatApiError(
    readText(answer.error) ?? `chat request failed: ${status}`,
    status,
    readText(answer.code),
    ok && answer.success === false,
  );
}
