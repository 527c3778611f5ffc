import { noteOwner, OwnerChangedError, type WorkOwner } from '@/core/session/owner';
import { buildAddress, type Query } from '../transport/address';
import { asLostRead, withHttpFacts } from '../transport/errors';

/** What both analytics clients are made from. */
export interface InsightsOptions {
  baseUrl: string;
  /** A fixed token, for callers without a session. */
  token?: string | null;
  getAccessToken?: () => Promise<string | null | undefined>;
}

export interface InsightsRequest {
  method: 'GET' | 'POST';
  path: string;
  query?: Query;
  body?: object;
}

/** The address and the token of an analytics client, and how it sends. */
export class InsightsConnection {
  readonly baseUrl: string;
  protected token: string | null;
  protected readonly getAccessToken: InsightsOptions['getAccessToken'];

  constructor({ baseUrl, token, getAccessToken }: InsightsOptions) {
    this.baseUrl = baseUrl.replace(/\/$/, '');
    this.token = token ?? null;
    this.getAccessToken = getAccessToken;
  }

  /** Only matters where no session gives the token. */
  setToken(token: string | null): void {
    this.token = token;
  }

  protected async resolveToken(): Promise<string | null> {
    return this.getAccessToken ? ((await this.getAccessToken()) ?? null) : this.token;
  }

  /** The token to send with, and whose it is. What one person asked never leaves with another one's token. */
  protected async resolveSender(): Promise<{ token: string | null; owner: WorkOwner }> {
    const before = noteOwner();
    try {
      const token = await this.resolveToken();
      // Nobody may become somebody while the stored session is restored; that is no change of person.
      if (before.subject !== null) before.assertCurrent();
      return { token, owner: noteOwner() };
    } catch (failure) {
      const code = failure instanceof OwnerChangedError ? 'REQUEST_ABORTED' : 'NETWORK_UNAVAILABLE';
      throw withHttpFacts(failure, { status: 0, code, responseObserved: false });
    }
  }

  protected send(
    prefix: string,
    { method, path, query, body }: InsightsRequest,
    token: string | null,
    init: RequestInit = {},
  ): Promise<Response> {
    const headers: Record<string, string> = { 'Content-Type': 'application/json' };
    if (token) headers.Authorization = `Bearer ${token}`;
    return fetch(buildAddress(`${this.baseUrl}${prefix}${path}`, query), {
      ...init,
      method,
      headers,
      ...(body && { body: JSON.stringify(body) }),
    }).catch((failure: unknown) => {
      throw asLostRead(failure);
    });
  }
}
