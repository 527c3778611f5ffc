/*
 * Sends the calls of the predictions client and gives their failures a form that callers can act
 * on. Each call first settles who is asking, then starts its time limit, and then goes out through
 * `sendToBackend`; the limit is released however the call ends. A small state object notes on the
 * way whether an answer arrived, and the failure functions at the end read it to tell a request
 * that may have taken effect from one that got no answer. Version 1 can renew a refused token and
 * repeat the request, which version 2 and downloads do not.
 */
import { isRecord } from '@/core/records';
import { type BackendRequest, noteSender, type Sender, sendToBackend } from '@/core/sdk/sendToBackend';
import { OwnerChangedError } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { startTimeLimit, type TimeLimit } from '@/platform/timeLimit';
import { buildAddress, type Query } from './address';
import { IDENTITY_ACCOUNTS_V2_CONTRACT_VERSION } from './contractVersions';
import {
  type ApiErrorPayload,
  isAbort,
  PredictionsApiError,
  parseError,
  parsePredictionsApiError,
  withHttpFacts,
} from './errors';

export type HttpMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export interface PredictionsClientOptions {
  baseUrl: string;
  /** Time limit of each request in milliseconds; 0 or less means none. */
  timeout: number;
  /**
   * When it is missing or gives nothing, version 1 falls back on cookies, while version 2 refuses
   * the call.
   */
  getAccessToken?: () => Promise<string | null | undefined>;
  /** Renews the token that a request was refused with. */
  onTokenRefresh?: (refusedToken?: string) => Promise<string>;
}

export interface RequestOptions {
  query?: Query;
  headers?: Record<string, string>;
  body?: unknown;
  /**
   * Sent as `X-Idempotency-Key` in version 1; version 2 names the header `Idempotency-Key`.
   */
  idempotencyKey?: string;
  /** Replaces the client's time limit for this call. */
  timeoutMs?: number;
  signal?: AbortSignal;
  /** Failures become `PredictionsApiError` instead of the plain `ApiErrorPayload`. */
  structuredErrors?: boolean;
  /** An answer without content says that there is nothing, and is undefined. Else it is a damaged one. */
  mayBeNone?: boolean;
  /** False: a refused token fails the call. Set for every write that must never be sent twice. */
  refreshOnUnauthorized?: boolean;
}

interface RequestV2Options {
  query?: Query;
  body?: unknown;
  idempotencyKey?: string;
  signal?: AbortSignal;
  contractVersion?: string;
  /** The one success status the call accepts. */
  expectedStatus?: number;
}

interface BinaryAnswer {
  data: ArrayBuffer;
  contentType: string | null;
  /**
   * Absent, and not undefined, when the answer names no file.
   */
  filename?: string;
}

/**
 * Made anew for each call, filled in while it runs, and read once it has failed. The thrown value
 * alone does not tell whether the server had answered by then.
 */
interface CallState {
  responseObserved: boolean;
  /** The token was refused, and could not be renewed. */
  refused?: boolean;
}

/**
 * Status 502 is set here and did not come from the server: an answer arrived, but it cannot be
 * used. Since `responseObserved` is true, the request may well have taken effect.
 */
function invalidV2Response(message = 'The V2 prediction response is invalid.'): PredictionsApiError {
  return new PredictionsApiError({
    message,
    status: 502,
    statusText: 'Bad Gateway',
    code: 'INVALID_RESPONSE',
    responseObserved: true,
  });
}

/** How every call of the predictions client travels: version 1, version 2 and downloads. */
export class PredictionsTransport {
  readonly #options: PredictionsClientOptions;

  constructor(options: PredictionsClientOptions) {
    this.#options = options;
  }

  /**
   * Version 1: JSON in, JSON out. Whoever asks reads the answer, with `readAnswer`.
   */
  async request(method: HttpMethod, path: string, options: RequestOptions = {}): Promise<unknown> {
    // `??` lets a `timeoutMs` of 0 through, so a single call can switch the client's limit off.
    const limitMs = options.timeoutMs ?? this.#options.timeout;
    const state: CallState = { responseObserved: false };
    let limit: TimeLimit | undefined;
    try {
      // Awaited before the limit starts, so that a slow token takes nothing from the time for the
      // answer. It stands inside the `try` so that its failure also takes the form the caller
      // chose.
      const sender = await this.#resolveSender();
      // Without a time limit the caller's own signal goes to `fetch`; a controller would add nothing.
      if (limitMs > 0) limit = startTimeLimit(limitMs, options.signal);
      return await this.#sendV1(method, path, options, sender, limit?.signal ?? options.signal, state);
    } catch (failure) {
      // An abort shows up as an abort error, or as the caller's own value after `abort(reason)`.
      // That value is compared by identity, so a different failure that happens to follow the
      // cancelling keeps its own meaning.
      const cancelled =
        isAbort(failure) || (options.signal?.aborted === true && failure === options.signal.reason);
      throw options.structuredErrors
        ? structuredFailure(failure, cancelled, state)
        : plainFailure(failure, cancelled, limitMs, state);
    } finally {
      // Still undefined when the call has no limit or when the sender could not be settled.
      limit?.release();
    }
  }

  async #sendV1(
    method: HttpMethod,
    path: string,
    options: RequestOptions,
    sender: Sender,
    signal: AbortSignal | undefined,
    state: CallState,
  ): Promise<unknown> {
    const { query, body, idempotencyKey, refreshOnUnauthorized, structuredErrors } = options;
    const address = buildAddress(`${this.#options.baseUrl}/api/v1${path}`, query);
    // The later spread wins: `options.headers` may replace the content type, and an
    // `idempotencyKey` replaces a header of the same name. A falsy body, such as null or 0, is not
    // sent at all.
    const request: BackendRequest = {
      method,
      headers: {
        'Content-Type': 'application/json',
        ...options.headers,
        ...(idempotencyKey && { 'X-Idempotency-Key': idempotencyKey }),
      },
      ...(body ? { body: JSON.stringify(body) } : {}),
      credentials: 'include',
      signal,
      sender: refreshOnUnauthorized === false ? sender : { ...sender, renew: this.#renewal(state) },
    };
    // Only such a write may be answered with nothing. A read or a structured call, such as a
    // purchase, needs JSON, and an empty body fails it.
    const isPlainWrite = method !== 'GET' && !structuredErrors;
    return await sendToBackend(address, request, async (response) => {
      // Set before the body is read, so that a body that breaks off or is not JSON counts as a
      // damaged answer and not as a lost connection.
      state.responseObserved = true;
      // This has to come before the check of `ok`: 204 is a success too, and `json()` would fail
      // on its missing content.
      if (response.status === 204 && options.mayBeNone) return undefined;
      if (response.ok) return isPlainWrite ? readWritten(response) : response.json();
      throw structuredErrors ? await parsePredictionsApiError(response) : await parseError(response);
    });
  }

  /**
   * Gives the function that fetches a new token, or undefined when the client has no way to renew
   * one. It is bound to the state of one call, so that a failed renewal can be told from other
   * failures.
   */
  #renewal(state: CallState): Sender['renew'] {
    const { onTokenRefresh } = this.#options;
    if (!onTokenRefresh) return undefined;
    return async (refusedToken) => {
      state.responseObserved = true;
      // Set before the wait and cleared only after success. If `onTokenRefresh` throws, it stays
      // true, and `plainFacts` reports 401 instead of 502.
      state.refused = true;
      const renewed = await onTokenRefresh(refusedToken);
      state.refused = false;
      return renewed;
    };
  }

  /** Version 2: JSON inside a `{data}` envelope, under a contract version. Never sent twice. */
  async requestV2(method: HttpMethod, path: string, options: RequestV2Options = {}): Promise<unknown> {
    // Outside the `try` below, because a failure here already carries its facts and needs no
    // translation by `v2Failure`.
    const sender = await this.#resolveSender();
    if (!sender.token) {
      throw new PredictionsApiError({
        message: 'A V2 bearer token is required.',
        status: 401,
        statusText: 'Unauthorized',
        code: 'INVALID_ACCESS_TOKEN',
        responseObserved: false,
      });
    }
    const address = buildAddress(`${this.#options.baseUrl}/api/v2${path}`, options.query);
    const headers: Record<string, string> = {
      'Content-Type': 'application/json',
      'X-Nuvra-Contract-Version': options.contractVersion ?? IDENTITY_ACCOUNTS_V2_CONTRACT_VERSION,
    };
    if (options.idempotencyKey) headers['Idempotency-Key'] = options.idempotencyKey;
    const state: CallState = { responseObserved: false };
    // Started for every call, whatever the timeout, because `limit.cause()` is what later tells
    // the time limit from a caller who gave up.
    const limit = startTimeLimit(this.#options.timeout, options.signal);
    // The sender has no `renew` here, so a refused token ends the call.
    const request: BackendRequest = { method, headers, signal: limit.signal, sender };
    // Only undefined means no body. Null is sent as the JSON text `null`, unlike in version 1.
    if (options.body !== undefined) request.body = JSON.stringify(options.body);
    try {
      return await sendToBackend(address, request, (response) => {
        state.responseObserved = true;
        return readV2(response, options.expectedStatus, limit);
      });
    } catch (failure) {
      throw v2Failure(failure, limit, this.#options.timeout, state);
    } finally {
      limit.release();
    }
  }

  /** Downloads a file over version 1. */
  async requestBinary(
    method: HttpMethod,
    path: string,
    options: Pick<RequestOptions, 'query' | 'body'> = {},
  ): Promise<BinaryAnswer> {
    const address = buildAddress(`${this.#options.baseUrl}/api/v1${path}`, options.query);
    const sender = await this.#resolveSender();
    const state: CallState = { responseObserved: false };
    const limit = startTimeLimit(this.#options.timeout, undefined);
    const request: BackendRequest = {
      method,
      ...(options.body !== undefined && { headers: { 'Content-Type': 'application/json' } }),
      ...(options.body ? { body: JSON.stringify(options.body) } : {}),
      credentials: 'include',
      signal: limit.signal,
      sender,
    };
    try {
      return await sendToBackend(address, request, (response) => {
        state.responseObserved = true;
        return readFile(response);
      });
    } catch (failure) {
      // No signal is taken from the caller here, so an abort is read as the time limit.
      throw plainFailure(failure, isAbort(failure), this.#options.timeout, state);
    } finally {
      limit.release();
    }
  }

  /** Who is asking. Only version 1 renews a refused token, see `#renewal`. */
  async #resolveSender(): Promise<Sender> {
    try {
      return await noteSender({ getAccessToken: () => this.#options.getAccessToken?.() });
    } catch (failure) {
      // When somebody else has signed in meanwhile, the call counts as aborted and not as a
      // network fault. Nothing has been sent in either case, hence status 0 and no answer
      // observed.
      const code = failure instanceof OwnerChangedError ? 'REQUEST_ABORTED' : 'NETWORK_UNAVAILABLE';
      throw withHttpFacts(failure, { status: 0, code, responseObserved: false });
    }
  }
}

/** A change can be accepted without a word. Whoever needs more than that fails on what is undefined. */
async function readWritten(response: Response): Promise<unknown> {
  // Read as text first, because `json()` would throw on an empty body. A body of nothing but white
  // space counts as empty too.
  const text = await response.text();
  return text.trim() === '' ? undefined : JSON.parse(text);
}

async function readFile(response: Response): Promise<BinaryAnswer> {
  if (!response.ok) throw await parseError(response);
  const disposition = response.headers.get('Content-Disposition') ?? '';
  // The name ends at a quote or a semicolon: `attachment; filename="trades.csv"` gives
  // `trades.csv`. Without a match the result is undefined.
  const filename = /filename="?([^";]+)"?/i.exec(disposition)?.[1];
  const answer = {
    data: await response.arrayBuffer(),
    contentType: response.headers.get('Content-Type'),
  };
  return filename === undefined ? answer : { ...answer, filename };
}

async function readV2(
  response: Response,
  expectedStatus: number | undefined,
  limit: TimeLimit,
): Promise<unknown> {
  if (!response.ok) throw await parsePredictionsApiError(response);
  if (expectedStatus !== undefined && response.status !== expectedStatus) {
    throw invalidV2Response('The V2 prediction response status is invalid.');
  }
  let body: unknown;
  try {
    body = await response.json();
  } catch (failure) {
    // If the limit or the caller stopped the reading, the failure goes on as it is, so that
    // `v2Failure` can name that cause. Otherwise the body was not JSON.
    throw limit.cause() ? failure : invalidV2Response();
  }
  // The key itself is asked for and not its value: `{data: null}` is a valid answer that gives
  // null, while `{}` is refused.
  if (!isRecord(body) || !Object.hasOwn(body, 'data')) throw invalidV2Response();
  return body.data;
}

function structuredFailure(failure: unknown, cancelled: boolean, state: CallState): PredictionsApiError {
  // Such an error already holds what the server said, or its own reason, and wrapping it would
  // hide that.
  if (failure instanceof PredictionsApiError) return failure;
  // Once an answer was seen, the server was reached and only its words are unusable. Before that,
  // it is unknown whether the request arrived.
  const lost = state.responseObserved ? 'INVALID_RESPONSE' : 'NETWORK_UNAVAILABLE';
  return new PredictionsApiError({
    message: translate(
      'purchase.answerUnavailable',
      'Purchase response unavailable. Check the saved purchase status.',
    ),
    status: state.responseObserved ? 502 : 0,
    statusText: 'Purchase request unavailable',
    code: cancelled || failure instanceof OwnerChangedError ? 'REQUEST_ABORTED' : lost,
    responseObserved: state.responseObserved,
  });
}

function plainFailure(failure: unknown, cancelled: boolean, limitMs: number, state: CallState): unknown {
  const { responseObserved } = state;
  if (cancelled) {
    const payload: ApiErrorPayload = {
      error: { code: 'TIMEOUT', message: `Request timeout after ${limitMs}ms` },
    };
    return withHttpFacts(payload, { status: 408, code: 'TIMEOUT', responseObserved });
  }
  // A numeric status means that the facts are already there, from a parsed error answer or from
  // `#resolveSender`. A 422 of the server thus stays 422.
  if (isRecord(failure) && typeof failure.status === 'number') return failure;
  return withHttpFacts(failure, { ...plainFacts(state), responseObserved });
}

function plainFacts(state: CallState): { status: number; code: string } {
  // Has to be asked first: `#renewal` sets `responseObserved` together with `refused`, so in the
  // other order a failed renewal would come out as 502.
  if (state.refused) return { status: 401, code: 'INVALID_ACCESS_TOKEN' };
  if (state.responseObserved) return { status: 502, code: 'INVALID_RESPONSE' };
  return { status: 0, code: 'NETWORK_UNAVAILABLE' };
}

/**
 * Turns what a version 2 call threw into the error its caller sees. The cause is asked of the
 * limit, since the thrown value may look the same for a timeout and for a caller's abort.
 */
function v2Failure(failure: unknown, limit: TimeLimit, timeoutMs: number, state: CallState): unknown {
  if (failure instanceof PredictionsApiError) return failure;
  const { responseObserved } = state;
  // Marked as retryable only while no answer had begun. After that the server has dealt with the
  // request, and a repeat could do the work twice.
  if (limit.cause() === 'timeout') {
    return new PredictionsApiError({
      message: `Request timeout after ${timeoutMs}ms`,
      status: 408,
      statusText: 'Request Timeout',
      code: 'TIMEOUT',
      responseObserved,
      retryable: !responseObserved,
    });
  }
  if (limit.cause() === 'caller') {
    return new PredictionsApiError({
      message: 'The V2 prediction request was aborted.',
      status: 0,
      statusText: 'Request Aborted',
      code: 'REQUEST_ABORTED',
      responseObserved,
    });
  }
  // `fetch` rejects with a `TypeError` when it gets no connection. After an answer the same type
  // has some other origin, so it is passed on unchanged.
  if (failure instanceof TypeError && !responseObserved) {
    return new PredictionsApiError({
      message: 'The V2 prediction service could not be reached.',
      status: 0,
      statusText: 'Network Unavailable',
      code: 'NETWORK_UNAVAILABLE',
      responseObserved: false,
      retryable: true,
    });
  }
  return failure;
}
