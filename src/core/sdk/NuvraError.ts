/**
 * Every failure of a backend call. `status` is the HTTP status of the answer: 0 when none came, 408 when it
 * took too long, 400 also for arguments that were refused before anything was sent.
 */
export class NuvraError extends Error {
  override name = 'NuvraError';
  readonly code: string;
  readonly status: number;
  readonly details?: unknown;
  readonly responseBody?: unknown;

  constructor(message: string, code: string, status: number, details?: unknown, responseBody?: unknown) {
    super(message);
    this.code = code;
    this.status = status;
    this.details = details;
    this.responseBody = responseBody;
  }
}

/** Arguments that a service refuses before it sends anything. */
export function invalidParameter(message: string): NuvraError {
  return new NuvraError(message, 'INVALID_PARAMETER', 400);
}

/** Whether an answer says that nothing was done. Without one, or after a failure of the backend's own, nobody knows. */
export const isRefusalStatus = (status: unknown): boolean =>
  typeof status === 'number' && status >= 400 && status < 500 && status !== 408;

export const isRefusal = (error: unknown): boolean =>
  error instanceof NuvraError && isRefusalStatus(error.status);
