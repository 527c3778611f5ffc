import * as v from 'valibot';
import { isRecord, parseJson, readText } from '@/core/records';
import { API_TIMEOUT, RAMP_HOSTS } from '@/core/sdk/environment';
import type { MoonPaySession } from '@/core/sdk/funding/rampRecords';
import { isOnTrustedHost } from '@/core/sdk/trustedHosts';
import { withTimeLimit } from '@/platform/timeLimit';
import { t } from '@/ui/language';
import {
  ConnectionSchema,
  CredentialsSchema,
  type MoonPayConnection,
  type MoonPayPaymentMethods,
  type MoonPayQuote,
  type MoonPayQuoteRequest,
  PaymentMethodsSchema,
  QuoteSchema,
} from './kitRecords';

interface MoonPayError {
  /** "unauthorized", "forbidden", "bad_request", "unprocessable_entity" and others. */
  code: string;
  message?: string;
}

export type MoonPayAnswer<Data> = { ok: true; value: { data: Data } } | { ok: false; error: MoonPayError };

/** The provider's API for one checkout. A refusal is an answer; calls throw when none has come. */
export interface MoonPayClient {
  getConnection(): Promise<MoonPayAnswer<MoonPayConnection>>;
  getPaymentMethods(): Promise<MoonPayAnswer<MoonPayPaymentMethods>>;
  getQuote(request: MoonPayQuoteRequest): Promise<MoonPayAnswer<MoonPayQuote>>;
  /** Reads a connection, and keeps the credentials that came with it to itself. */
  takeConnection(record: unknown): MoonPayConnection | undefined;
  /** What a frame shows to prove whose checkout it belongs to. */
  currentToken(): string;
}

export function createMoonPayClient({
  sessionToken,
  apiBaseUrl,
}: Pick<MoonPaySession, 'sessionToken' | 'apiBaseUrl'>): MoonPayClient {
  let token = sessionToken;

  async function ask<Data>(
    schema: v.GenericSchema<unknown, Data>,
    path: string,
    request?: object,
  ): Promise<MoonPayAnswer<Data>> {
    if (!isOnTrustedHost(apiBaseUrl, RAMP_HOSTS.moonPayKit)) return unusable();
    const { status, ok, text } = await withTimeLimit(API_TIMEOUT, async (signal) => {
      const response = await fetch(`${apiBaseUrl}${path}`, {
        method: request ? 'POST' : 'GET',
        headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
        body: request && JSON.stringify(request),
        signal,
      });
      return { status: response.status, ok: response.ok, text: await response.text() };
    });
    const body = parseJson(text);
    if (!ok) return { ok: false, error: readError(body, status) };
    const read = v.safeParse(schema, body);
    return read.success ? { ok: true, value: { data: read.output } } : unusable();
  }

  const takeConnection = (record: unknown) => {
    const credentials = v.safeParse(CredentialsSchema, record);
    if (credentials.success) token = credentials.output.credentials.accessToken;
    const connection = v.safeParse(ConnectionSchema, record);
    return connection.success ? connection.output : undefined;
  };

  return {
    async getConnection() {
      const answer = await ask(v.unknown(), '/connection');
      if (!answer.ok) return answer;
      const connection = takeConnection(answer.value.data);
      return connection ? { ok: true, value: { data: connection } } : unusable();
    },
    getPaymentMethods: () => ask(PaymentMethodsSchema, '/payment-methods'),
    getQuote: (request) => ask(QuoteSchema, '/quotes', request),
    takeConnection,
    currentToken: () => token,
  };
}

/** For an answer that can't be read, and an address that must not be asked. */
const unusable = (): { ok: false; error: MoonPayError } => ({
  ok: false,
  error: {
    code: 'unusable_answer',
    message: t('ramp.moonpay.unusableAnswer', 'MoonPay is not available right now. Please try again.'),
  },
});

const CODE_OF_STATUS: Record<number, string> = {
  400: 'bad_request',
  401: 'unauthorized',
  403: 'forbidden',
  422: 'unprocessable_entity',
};

function readError(body: unknown, status: number): MoonPayError {
  const { code, message } = isRecord(body) ? body : {};
  return {
    code: readText(code) ?? CODE_OF_STATUS[status] ?? 'internal_error',
    message: readText(message),
  };
}
