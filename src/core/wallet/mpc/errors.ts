/** What can go wrong in the client of the wallet service. No imports here: everybody may tell these apart. */
export class MPCClientError extends Error {
  override name = 'MPCClientError';
  readonly code: string;
  readonly details: Record<string, unknown> | undefined;
  constructor(message: string, code: string, details?: Record<string, unknown>) {
    super(message);
    this.code = code;
    this.details = details;
  }
}

/** The service could not be reached, or answered with a failure. */
export class NetworkError extends MPCClientError {
  override name = 'NetworkError';
  constructor(message: string, details?: Record<string, unknown>) {
    super(message, 'NETWORK_ERROR', details);
  }
}

/** The service has not answered in its time. */
export const isWalletSilent = (error: unknown): boolean =>
  error instanceof NetworkError && error.details?.timeout !== undefined;

/** The service refused to sign, or did not finish in time. */
export class SigningError extends MPCClientError {
  override name = 'SigningError';
  constructor(message: string, details?: Record<string, unknown>) {
    super(message, 'SIGNING_ERROR', details);
  }
}

/** An approval key that cannot be used: unknown curve, wrong length. */
export class ApprovalError extends MPCClientError {
  override name = 'ApprovalError';
  constructor(message: string, details?: Record<string, unknown>) {
    super(message, 'APPROVAL_ERROR', details);
  }
}

/** A record on this device that is missing, damaged, or closed to this PIN. */
export class StorageError extends MPCClientError {
  override name = 'StorageError';
  constructor(message: string, details?: Record<string, unknown>) {
    super(message, 'STORAGE_ERROR', details);
  }
}
