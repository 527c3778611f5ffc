import { createHash } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { HTTPException } from 'hono/http-exception';
import type { Sandbox } from './sandbox.ts';

export type Json = Record<string, unknown>;

/** A request that the backend refuses, with a code for the app and a message for the person. */
export class Refusal extends Error {
  readonly status: number;
  readonly body: Json;

  constructor(status: number, code: string, message: string, details?: unknown) {
    super(message);
    this.status = status;
    this.body = { success: false, error: { code, message, ...(details !== undefined && { details }) } };
  }
}

/** Routes of the backend REST API, relative to its base. */
export function backend(sandbox: Sandbox, define: (routes: Hono) => void): void {
  const routes = new Hono();
  routes.onError((error) => {
    if (error instanceof HTTPException) return error.getResponse();
    if (!(error instanceof Refusal)) throw error;
    return Response.json(error.body, { status: error.status });
  });
  define(routes);
  sandbox.app.route('/api', routes);
}

/** The JSON record that was sent; an absent body counts as an empty one. */
export async function bodyOf(c: Context): Promise<Json> {
  const text = await c.req.text();
  if (text === '') return {};
  try {
    const body: unknown = JSON.parse(text);
    if (typeof body === 'object' && body !== null && !Array.isArray(body)) return body as Json;
  } catch {
    // Falls through: damaged JSON and other values are refused alike.
  }
  throw new Refusal(400, 'INVALID_REQUEST', 'The request body must be a JSON object.');
}

/** A text that the request must carry. */
export function needText(record: Json, name: string): string {
  const value = record[name];
  if (typeof value === 'string' && value.trim() !== '') return value;
  throw new Refusal(400, 'INVALID_REQUEST', `${name} is required.`);
}

export const isTexts = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((item) => typeof item === 'string');

/** The texts of a list; a wrong or missing list is an empty one. */
export const textsOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((item) => typeof item === 'string') : [];

/** A positive whole number in base units. */
export function needAmount(record: Json, name: string): bigint {
  const value = record[name];
  if (typeof value === 'string' && /^[1-9]\d*$/.test(value)) return BigInt(value);
  throw new Refusal(400, 'INVALID_REQUEST', `${name} must be a positive whole number of base units.`);
}

export function notFound(what: string): Refusal {
  return new Refusal(404, 'NOT_FOUND', `${what} was not found.`);
}

/** Hex digits that always follow from the same texts. */
export const digest = (...texts: unknown[]): string =>
  createHash('sha256').update(JSON.stringify(texts)).digest('hex');

/** An id that looks like a UUID and is the same in every run. */
export function stableId(...texts: unknown[]): string {
  const hex = digest(...texts);
  return [
    hex.slice(0, 8),
    hex.slice(8, 12),
    `4${hex.slice(13, 16)}`,
    `a${hex.slice(17, 20)}`,
    hex.slice(20, 32),
  ].join('-');
}

interface Repeats<Made> {
  /** What was made for this key before, or what `make` makes now. The same key with another request is refused. */
  once(
    owner: string,
    key: string | undefined,
    request: unknown,
    make: () => Made,
  ): { made: Made; isReplay: boolean };
}

/** Remembers writes by their idempotency key, for each person. */
export function createRepeats<Made>(): Repeats<Made> {
  const known = new Map<string, { request: string; made: Made }>();
  return {
    once(owner, key, request, make) {
      if (!key) return { made: make(), isReplay: false };
      const name = `${owner}/${key}`;
      const fingerprint = digest(request);
      const before = known.get(name);
      if (!before) {
        const made = make();
        known.set(name, { request: fingerprint, made });
        return { made, isReplay: false };
      }
      if (before.request !== fingerprint) {
        throw new Refusal(409, 'IDEMPOTENCY_CONFLICT', 'This key was used for another request.');
      }
      return { made: before.made, isReplay: true };
    },
  };
}

/** One page of a list, and whether more follows. */
export function pageOf<Item>(c: Context, items: readonly Item[], usualLimit = 20) {
  const limit = Math.min(Math.max(Number(c.req.query('limit') ?? usualLimit) || usualLimit, 1), 200);
  const page = Math.max(Number(c.req.query('page') ?? 1) || 1, 1);
  const offset = Number(c.req.query('offset') ?? (page - 1) * limit) || 0;
  const hasMore = offset + limit < items.length;
  return {
    items: items.slice(offset, offset + limit),
    pagination: { page, limit, total: items.length, hasMore },
  };
}

/** The key under which a repeated write is recognised. */
export function needKey(c: Context): string {
  const key = c.req.header('idempotency-key');
  if (key && /^[A-Za-z0-9._:-]{1,128}$/.test(key)) return key;
  throw new Refusal(400, 'INVALID_REQUEST', 'A valid Idempotency-Key header is required.');
}

/** The same for the routes of linked accounts, which have a header of their own. */
export function needLinkedKey(c: Context): string {
  const key = c.req.header('x-idempotency-key');
  if (key && /^[A-Za-z0-9._:-]{8,128}$/.test(key)) return key;
  throw new Refusal(400, 'INVALID_REQUEST', 'A valid X-Idempotency-Key header is required.');
}

/** The id that the path names. */
export const idOf = (c: Context): string => c.req.param('id') ?? '';

/** A whole number from the query, within bounds. */
export function numberOf(c: Context, name: string, usual: number, most = 200): number {
  const value = Number(c.req.query(name) ?? usual);
  return Number.isFinite(value) ? Math.min(Math.max(Math.floor(value), 0), most) : usual;
}
