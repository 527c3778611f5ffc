import { isRecord, readText, type UnknownRecord } from '@/core/records';
import { noteOwner, OwnerChangedError } from '@/core/session/owner';
import { NuvraError } from './NuvraError';

const DEFAULT_TIMEOUT = 30000;

export interface NuvraSDKConfig {
  /** REST base of every service, without a slash at its end. */
  baseUrl: string;
  /** Milliseconds that each attempt has until the answer begins. */
  timeout?: number;
  auth?: {
    getAccessToken: () => Promise<string | null> | string | null;
    /** Given the refused token, gives a renewed one of the same person, or null. */
    onUnauthorized?: (refusedToken: string) => Promise<string | null> | string | null;
  };
}

/** What a service needs of the SDK that owns it. */
export interface SdkConnection {
  getConfig(): NuvraSDKConfig;
  getAccessToken(): Promise<string | null>;
  refreshAccessToken?(refusedToken: string): Promise<string | null>;
}

type QueryValue = string | number | boolean | null | undefined;

export interface RequestOptions extends Omit<RequestInit, 'signal'> {
  /** Query parameters. Absent values are left out; a list gives one pair for each element. */
  params?: Record<string, QueryValue | readonly QueryValue[]>;
  /** Hands back the HTTP response itself, unread, whatever its status. */
  rawResponse?: boolean;
  /** Set on the one repeat after a renewed token; callers never set it. */
  authRetry?: boolean;
}

export type ConditionalAnswer<Body> =
  { status: 'unchanged'; etag: string | null } | { status: 'fresh'; body: Body; etag: string | null };

/**
 * The road of every REST call: address, token, time limit, one renewal of a refused token, one error type.
 * The answer's type is what the caller expects; whoever acts on money terms reads the answer field by field.
 */
export class BaseService {
  protected readonly sdk: SdkConnection;
  protected readonly baseUrl: string;
  protected readonly timeout: number;

  constructor(sdk: SdkConnection) {
    const config = sdk.getConfig();
    this.sdk = sdk;
    this.baseUrl = config.baseUrl;
    this.timeout = config.timeout || DEFAULT_TIMEOUT;
  }

  /** The address of a path that begins with "/"; a query already written into the path stays first. */
  buildUrl(path: string, params: RequestOptions['params'] = {}): string {
    const url = new URL(this.baseUrl + path);
    for (const [name, value] of Object.entries(params)) {
      for (const single of Array.isArray(value) ? value : [value]) {
        if (single !== undefined && single !== null) url.searchParams.append(name, String(single));
      }
    }
    return url.toString();
  }

  handleRequest(path: string, options: RequestOptions & { rawResponse: true }): Promise<Response>;
  handleRequest<Answer = unknown>(path: string, options?: RequestOptions): Promise<Answer>;
  async handleRequest(path: string, options: RequestOptions = {}): Promise<unknown> {
    const { params, authRetry, rawResponse, ...request } = options;
    const url = this.buildUrl(path, params);
    // Restoring or renewing the session may take long. What one person started never leaves with the next one's token.
    const sender = noteOwner();
    const token = await sender.settle(this.sdk.getAccessToken());

    const headers = new Headers(request.headers);
    if (token) headers.set('Authorization', `Bearer ${token}`);
    headers.set('Content-Type', 'application/json');

    const timer = new AbortController();
    const timeout = setTimeout(() => timer.abort(), this.timeout);
    try {
      // The limit covers the wait for the answer's head only, never the reading of its body.
      const response = await fetch(url, { ...request, headers, signal: timer.signal }).finally(() =>
        clearTimeout(timeout),
      );
      if (response.status === 401 && token && !authRetry && sender.isCurrent()) {
        const renewed = await this.sdk.refreshAccessToken?.(token);
        // Nothing may wait between this check and the repeat, which asks anew who is signed in.
        if (renewed && renewed !== token && sender.isCurrent()) {
          return await this.handleRequest(path, { ...options, authRetry: true });
        }
      }
      return rawResponse ? response : await this.handleResponse(path, response);
    } catch (error) {
      if (error instanceof OwnerChangedError) throw error;
      throw timer.signal.aborted ? requestTimeout() : asNuvraError(error);
    }
  }

  /** The body of a success, whatever its shape; `NuvraError` for everything else. */
  async handleResponse<Answer = unknown>(path: string, response: Response): Promise<Answer> {
    const body: unknown = await response.json().catch((error: unknown) => {
      // What is no JSON counts as empty. Of a success that broke off on its way, nothing is known.
      if (response.ok && !(isRecord(error) && error.name === 'SyntaxError')) throw asNuvraError(error);
      return {};
    });
    if (response.ok) return body as Answer;
    const record = isRecord(body) ? body : {};
    const message = getResponseErrorMessage(record);
    const code = getResponseErrorCode(record);
    const details = getResponseErrorDetails(record);
    if (response.status === 401) {
      const text = `${message ?? 'Authentication failed'} (${path})`;
      throw new NuvraError(text, code ?? 'AUTH_FAILED', 401, details, body);
    }
    throw new NuvraError(
      message ?? response.statusText,
      code ?? 'UNKNOWN_ERROR',
      response.status,
      details,
      body,
    );
  }

  get<Answer = unknown>(path: string, options: RequestOptions = {}): Promise<Answer> {
    return this.handleRequest<Answer>(path, { ...options, method: 'GET', body: undefined });
  }

  /** Asks only for what has changed since the answer that carried `etag`. */
  async getConditional<Body = unknown>(
    path: string,
    etag?: string | null,
    options: RequestOptions = {},
  ): Promise<ConditionalAnswer<Body>> {
    const headers = new Headers(options.headers);
    if (etag) headers.set('If-None-Match', etag);
    const response = await this.handleRequest(path, {
      ...options,
      headers,
      method: 'GET',
      body: undefined,
      rawResponse: true,
    });
    const newEtag = response.headers.get('etag');
    if (response.status === 304) return { status: 'unchanged', etag: newEtag };
    return { status: 'fresh', body: await this.handleResponse<Body>(path, response), etag: newEtag };
  }

  post<Answer = unknown>(path: string, body?: unknown, options: RequestOptions = {}): Promise<Answer> {
    return this.send<Answer>('POST', path, body, options);
  }

  put<Answer = unknown>(path: string, body?: unknown, options: RequestOptions = {}): Promise<Answer> {
    return this.send<Answer>('PUT', path, body, options);
  }

  patch<Answer = unknown>(path: string, body?: unknown, options: RequestOptions = {}): Promise<Answer> {
    return this.send<Answer>('PATCH', path, body, options);
  }

  delete<Answer = unknown>(path: string, body?: unknown, options: RequestOptions = {}): Promise<Answer> {
    return this.send<Answer>('DELETE', path, body, options);
  }

  // Asynchronous, so that a body without a JSON text fails like every other request.
  private async send<Answer>(
    method: string,
    path: string,
    body: unknown,
    options: RequestOptions,
  ): Promise<Answer> {
    return await this.handleRequest<Answer>(path, {
      ...options,
      method,
      body: body ? JSON.stringify(body) : undefined,
    });
  }
}

const requestTimeout = () => new NuvraError('Request timeout', 'TIMEOUT', 408);
const networkError = (message: string) => new NuvraError(message, 'NETWORK_ERROR', 0);

function asNuvraError(error: unknown): NuvraError {
  if (isRecord(error) && error.name === 'AbortError') return requestTimeout();
  if (error instanceof NuvraError) return error;
  return networkError(
    error instanceof Error ? error.message || 'Network request failed' : 'Unknown network error',
  );
}

export function getResponseErrorMessage(body: UnknownRecord): string | undefined {
  const nested = isRecord(body.error) ? body.error.message : body.error;
  return readText(body.message) ?? readText(nested);
}

export function getResponseErrorCode(body: UnknownRecord): string | undefined {
  return readText(body.code) ?? (isRecord(body.error) ? readText(body.error.code) : undefined);
}

export function getResponseErrorDetails(body: UnknownRecord): unknown {
  const nested = isRecord(body.error) ? body.error.details : undefined;
  return nested ?? body.details;
}
