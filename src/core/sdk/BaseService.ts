import { isRecord, readText, type UnknownRecord } from '@/core/records';
import { OwnerChangedError } from '@/core/session/owner';
import { startTimeLimit } from '@/platform/timeLimit';
import { NuvraError } from './NuvraError';
import { noteSender, sendToBackend } from './sendToBackend';

const DEFAULT_TIMEOUT = 30000;

export interface NuvraSDKConfig {
  /** REST base of every service, without a slash at its end. */
  baseUrl: string;
  /** Milliseconds that each attempt has for its whole answer. */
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
  /** Hands back the HTTP response itself, unread, whatever its status. What is left of the time is for reading it. */
  rawResponse?: boolean;
}

export type ConditionalAnswer =
  { status: 'unchanged'; etag: string | null } | { status: 'fresh'; body: unknown; etag: string | null };

/**
 * What the SDK's services have in common: how they build addresses, and one error type.
 * An answer is unknown until somebody has read it, see `readAnswer`.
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
  handleRequest(path: string, options?: RequestOptions): Promise<unknown>;
  async handleRequest(path: string, options: RequestOptions = {}): Promise<unknown> {
    const { params, rawResponse, ...request } = options;
    const url = this.buildUrl(path, params);
    const sender = await noteSender({
      getAccessToken: () => this.sdk.getAccessToken(),
      onUnauthorized: (refused) => (refused ? this.sdk.refreshAccessToken?.(refused) : null),
    });
    const headers = new Headers(request.headers);
    headers.set('Content-Type', 'application/json');
    // Whoever takes the response itself still has to read it in time.
    const time = rawResponse
      ? { signal: startTimeLimit(this.timeout, undefined).signal }
      : { timeoutMs: this.timeout };
    try {
      return await sendToBackend(url, { ...request, ...time, headers, sender }, (response) =>
        rawResponse ? response : this.handleResponse(path, response),
      );
    } catch (error) {
      if (error instanceof OwnerChangedError) throw error;
      throw asNuvraError(error);
    }
  }

  /** The body of a success, whatever its shape; `NuvraError` for everything else. */
  async handleResponse(path: string, response: Response): Promise<unknown> {
    const body: unknown = await response.json().catch((error: unknown) => {
      // What is no JSON counts as empty. Of a success that broke off on its way, nothing is known.
      if (response.ok && !(isRecord(error) && error.name === 'SyntaxError')) throw asNuvraError(error);
      return {};
    });
    if (response.ok) return body;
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

  get(path: string, options: RequestOptions = {}): Promise<unknown> {
    return this.handleRequest(path, { ...options, method: 'GET', body: undefined });
  }

  /** Asks only for what has changed since the answer that carried `etag`. */
  async getConditional(
    path: string,
    etag?: string | null,
    options: RequestOptions = {},
  ): Promise<ConditionalAnswer> {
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
    return { status: 'fresh', body: await this.handleResponse(path, response), etag: newEtag };
  }

  post(path: string, body?: unknown, options: RequestOptions = {}): Promise<unknown> {
    return this.send('POST', path, body, options);
  }

  put(path: string, body?: unknown, options: RequestOptions = {}): Promise<unknown> {
    return this.send('PUT', path, body, options);
  }

  patch(path: string, body?: unknown, options: RequestOptions = {}): Promise<unknown> {
    return this.send('PATCH', path, body, options);
  }

  delete(path: string, body?: unknown, options: RequestOptions = {}): Promise<unknown> {
    return this.send('DELETE', path, body, options);
  }

  // Asynchronous, so that a body without a JSON text fails like every other request.
  private async send(method: string, path: string, body: unknown, options: RequestOptions): Promise<unknown> {
    return await this.handleRequest(path, {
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
