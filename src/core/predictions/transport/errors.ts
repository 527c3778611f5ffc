import { isRecord, readText, type UnknownRecord } from '@/core/records';

interface PredictionsApiErrorInput {
  message: string;
  status: number;
  statusText: string;
  code: string;
  responseObserved: boolean;
  retryable?: boolean;
  details?: unknown;
  cause?: unknown;
}

/** A failed call to the predictions backend, with everything needed to decide what happens next. */
export class PredictionsApiError extends Error {
  override name = 'PredictionsApiError';
  /** The HTTP status; 0 without a response, 408 for a timeout, 502 for an unusable response. */
  readonly status: number;
  readonly statusText: string;
  readonly code: string;
  /** Whether a response was received before the failure. */
  readonly responseObserved: boolean;
  readonly retryable: boolean;
  readonly details?: unknown;
  /** The same shape as the inner record of `ApiErrorPayload`, so that one reader serves both. */
  readonly error: ApiErrorPayload['error'];

  constructor(input: PredictionsApiErrorInput) {
    super(input.message, input.cause === undefined ? undefined : { cause: input.cause });
    this.status = input.status;
    this.statusText = input.statusText;
    this.code = input.code;
    this.responseObserved = input.responseObserved;
    this.retryable = input.retryable ?? false;
    this.error = { code: input.code, message: input.message };
    if (input.details !== undefined) {
      this.details = input.details;
      this.error.details = input.details;
    }
  }
}

/** The plain error record of version-1 calls. Not an error instance; `withHttpFacts` adds what HTTP knew. */
export interface ApiErrorPayload {
  error: { code: string; message: string; details?: unknown };
}

interface HttpFacts {
  status: number;
  code: string;
  responseObserved: boolean;
}

/**
 * Lets a thrown value carry `status`, `code` and `responseObserved` while its own fields stay exactly as
 * they were sent: the additions are not enumerable, and a code of its own is kept.
 */
export function withHttpFacts<Thrown>(thrown: Thrown, { status, code, responseObserved }: HttpFacts): Thrown {
  if (typeof thrown !== 'object' || thrown === null || !Object.isExtensible(thrown)) return thrown;
  const add = (name: keyof HttpFacts, value: unknown) =>
    Object.defineProperty(thrown, name, { value, enumerable: false, configurable: true, writable: true });
  add('status', status);
  add('responseObserved', responseObserved);
  if (!('code' in thrown) || typeof thrown.code !== 'string') add('code', code);
  return thrown;
}

/** The JSON body of a response, or undefined when it has none that can be read. */
async function readBody(response: Response): Promise<unknown> {
  try {
    return await response.json();
  } catch {
    return undefined;
  }
}

const asText = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined);

function payloadOf(body: unknown, statusText: string): ApiErrorPayload {
  if (!isRecord(body)) return { error: { code: 'UNKNOWN', message: statusText } };
  const inner = isRecord(body.error) ? body.error : undefined;
  const source = inner ?? body;
  const message = asText(source.message) ?? (inner ? undefined : asText(body.error)) ?? statusText;
  const error: ApiErrorPayload['error'] = { code: asText(source.code) ?? 'UNKNOWN', message };
  if ('details' in source) error.details = source.details;
  return { error };
}

/** The plain error record of a failed response. */
export async function parseError(response: Response): Promise<ApiErrorPayload> {
  const payload = payloadOf(await readBody(response), response.statusText);
  return withHttpFacts(payload, {
    status: response.status,
    code: payload.error.code,
    responseObserved: true,
  });
}

/** The structured error of a failed response. */
export async function parsePredictionsApiError(response: Response): Promise<PredictionsApiError> {
  const body = await readBody(response);
  const payload: UnknownRecord = isRecord(body) ? body : {};
  const inner: UnknownRecord = isRecord(payload.error) ? payload.error : {};
  const retryable = [inner.retryable, payload.retryable].find((flag) => typeof flag === 'boolean');
  return new PredictionsApiError({
    code: readText(inner.code) ?? readText(payload.code) ?? 'UNKNOWN',
    message:
      readText(inner.message) ??
      readText(payload.message) ??
      readText(payload.error) ??
      readText(response.statusText) ??
      `Request failed with status ${response.status}`,
    details: 'details' in inner ? inner.details : payload.details,
    retryable: typeof retryable === 'boolean' ? retryable : response.status === 503,
    status: response.status,
    statusText: response.statusText,
    responseObserved: true,
  });
}

/**
 * What read-only clients throw for a failed response: the server's JSON body as it came, or
 * `fallback` when the body is not a JSON record.
 */
export async function readThrownBody(response: Response, fallback: UnknownRecord): Promise<UnknownRecord> {
  const body = await readBody(response);
  const thrown = isRecord(body) ? body : fallback;
  const inner = isRecord(thrown.error) ? thrown.error : thrown;
  return withHttpFacts(thrown, {
    status: response.status,
    code: readText(inner.code) ?? 'UNKNOWN',
    responseObserved: true,
  });
}

/**
 * A read that got no answer: what the platform threw, with what HTTP knew. Cancellations stay as they are, and so does
 * what tells already whether an answer came.
 */
export function asLostRead(failure: unknown, signal?: AbortSignal): unknown {
  if (signal?.aborted || isAbort(failure)) return failure;
  if (isRecord(failure) && 'responseObserved' in failure) return failure;
  return withHttpFacts(failure, { status: 0, code: 'NETWORK_ERROR', responseObserved: false });
}

/** The JSON body of a good answer. The platform's failure on one that can't be read says what HTTP knew, too. */
export async function readJson(response: Response): Promise<unknown> {
  try {
    return await response.json();
  } catch (failure) {
    if (isAbort(failure)) throw failure;
    throw withHttpFacts(failure, { status: 502, code: 'INVALID_RESPONSE', responseObserved: true });
  }
}

/** A transport failure of a read, told apart from a cancellation, which passes through unchanged. */
export function networkError(message: string, cause?: unknown): PredictionsApiError {
  return new PredictionsApiError({
    message,
    cause,
    status: 0,
    statusText: '',
    code: 'NETWORK_ERROR',
    responseObserved: false,
    retryable: true,
  });
}

/** The answer arrived but does not say what was asked for. */
export function invalidExecutionError(): PredictionsApiError {
  return new PredictionsApiError({
    message: 'Nuvra returned an invalid prediction execution response.',
    status: 502,
    statusText: 'Bad Gateway',
    code: 'INVALID_RESPONSE',
    responseObserved: true,
  });
}

export function isAbort(failure: unknown): boolean {
  return (
    typeof failure === 'object' && failure !== null && 'name' in failure && failure.name === 'AbortError'
  );
}
