import type { UnknownRecord } from '@/core/records';
import { noteSender, type Sender, sendToBackend } from '@/core/sdk/sendToBackend';
import { OwnerChangedError } from '@/core/session/owner';
import { buildAddress, type Query } from '../transport/address';
import { asLostRead, readJson, readThrownBody, withHttpFacts } from '../transport/errors';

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
  sender: Sender;
  credentials?: 'include';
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

  /** Who is asking. `onUnauthorized` renews a token that was refused. */
  protected async resolveSender(onUnauthorized?: Sender['renew']): Promise<Sender> {
    try {
      return await noteSender({ getAccessToken: () => this.resolveToken(), onUnauthorized });
    } catch (failure) {
      const code = failure instanceof OwnerChangedError ? 'REQUEST_ABORTED' : 'NETWORK_UNAVAILABLE';
      throw withHttpFacts(failure, { status: 0, code, responseObserved: false });
    }
  }

  /** The body of a good answer. A refusal is thrown as the body that the server sent. */
  protected async send(
    prefix: string,
    { path, query, body, ...request }: InsightsRequest,
    getFallback: (statusText: string) => UnknownRecord,
  ): Promise<unknown> {
    const init = {
      ...request,
      headers: { 'Content-Type': 'application/json' },
      ...(body && { body: JSON.stringify(body) }),
    };
    try {
      return await sendToBackend(
        buildAddress(`${this.baseUrl}${prefix}${path}`, query),
        init,
        async (response) => {
          if (response.ok) return readJson(response);
          throw await readThrownBody(response, getFallback(response.statusText));
        },
      );
    } catch (failure) {
      throw asLostRead(failure);
    }
  }
}
