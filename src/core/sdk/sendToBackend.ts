import { getAccessToken, onUnauthorized } from '@/core/session';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { startTimeLimit } from '@/platform/timeLimit';

type Token = string | null | undefined;

export interface TokenSource {
  getAccessToken: () => Promise<Token> | Token;
  /** Given the refused token, or "" where none went along, gives another one of the same person, or nothing. */
  onUnauthorized?: (refusedToken: string) => Promise<Token> | Token;
}

/** Who asks, and the token that says so. */
export interface Sender {
  readonly token: string | null;
  readonly owner: WorkOwner;
  readonly renew: TokenSource['onUnauthorized'];
}

export const sessionTokens: TokenSource = { getAccessToken, onUnauthorized };

/** Notes who is asking. Renewing the session may take long: what one person started never leaves as the next one. */
export async function noteSender(tokens = sessionTokens): Promise<Sender> {
  const owner = noteOwner();
  const token = await owner.settle(Promise.resolve(tokens.getAccessToken()));
  return { token: token || null, owner, renew: tokens.onUnauthorized };
}

export interface BackendRequest extends Omit<RequestInit, 'signal'> {
  /** Without one, the request is anybody's. */
  sender?: Sender;
  signal?: AbortSignal;
  /** How long each attempt may take with its whole answer, before it fails with an `AbortError`. Else 30 s. */
  timeoutMs?: number;
  /** In place of the platform's `fetch`. */
  send?: typeof fetch;
}

type Read<Answer> = (response: Response) => Answer | Promise<Answer>;

/**
 * The road of every request to the backend. A refused token is renewed once, and the request repeated with the new one.
 * Nothing else is sent twice. An answer for somebody who has left meanwhile reaches nobody.
 *
 * `askBackend` is the short way. This one is for clients with errors of their own: `read` gets every answer, refusals too.
 */
export async function sendToBackend<Answer>(
  address: string,
  { sender, ...request }: BackendRequest,
  read: Read<Answer>,
): Promise<Answer> {
  if (!sender) return await attempt(address, request, null, read);
  const { token, owner } = sender;
  if (token) owner.assertCurrent();
  const answer = await attempt(address, request, token, async (response) => {
    if (response.status !== 401 || !owner.isCurrent()) return await read(response);
    const renewed = await sender.renew?.(token ?? '');
    // Nothing may wait between this check and the repetition.
    if (!renewed || renewed === token || !owner.isCurrent()) return await read(response);
    return await attempt(address, request, renewed, read);
  });
  if (token) owner.assertCurrent();
  return answer;
}

async function attempt<Answer>(
  address: string,
  { timeoutMs = 0, signal, send = fetch, ...request }: Omit<BackendRequest, 'sender'>,
  token: string | null,
  read: Read<Answer>,
): Promise<Answer> {
  const headers = new Headers(request.headers);
  if (token) headers.set('Authorization', `Bearer ${token}`);
  // Cookies are for those who have no token.
  const credentials = token ? undefined : request.credentials;
  // A request without a limit of its own has the platform's.
  const limit = timeoutMs > 0 ? startTimeLimit(timeoutMs, signal) : undefined;
  try {
    const init = { ...request, headers, credentials, signal: limit?.signal ?? signal };
    return await read(await send(address, init));
  } finally {
    limit?.release();
  }
}
