import { createHmac, randomUUID, timingSafeEqual } from 'node:crypto';
import type { Context } from 'hono';
import { HTTPException } from 'hono/http-exception';
import { defineState, type Sandbox } from '../../sandbox.ts';

/** Somebody with an account. Services keep what else they know of a person in their own state, by `id`. */
export interface Person {
  id: string;
  email: string;
  createdAt: number;
}

interface TokenClaims {
  sub: string;
  sid: string;
  email: string;
  /** Makes every token a new one, also within the same second. */
  jti: string;
  iat: number;
  exp: number;
}

/** Access tokens live this long, so that every longer session really renews them. */
export const ACCESS_TOKEN_SECONDS = 120;

const population = defineState(() => ({
  people: new Map<string, Person>(),
  endedSessions: new Set<string>(),
  signingKey: randomUUID(),
}));

let newId: () => string = randomUUID;

/** Names newcomers in another way. */
export function setPersonIds(next: () => string): void {
  newId = next;
}

/** The person with this e-mail address, new if nobody has it yet. */
export function personByEmail(sandbox: Sandbox, email: string): { person: Person; isNew: boolean } {
  const { people } = population(sandbox);
  const address = email.trim().toLowerCase();
  for (const person of people.values()) if (person.email === address) return { person, isNew: false };
  // As whoever vouches for them names them: nothing that a path or a file could take as it is.
  const person = { id: `auth|${newId()}`, email: address, createdAt: sandbox.now() };
  people.set(person.id, person);
  return { person, isNew: true };
}

export const allPeople = (sandbox: Sandbox): Person[] => [...population(sandbox).people.values()];

export function personById(sandbox: Sandbox, id: string): Person | undefined {
  return population(sandbox).people.get(id);
}

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');
const sign = (sandbox: Sandbox, text: string) =>
  createHmac('sha256', population(sandbox).signingKey).update(text).digest('base64url');

/** A real signed JWT with `sub`, `sid`, `email` and `exp`. */
export function issueAccessToken(
  sandbox: Sandbox,
  person: Person,
  {
    sid = randomUUID(),
    lifetimeSeconds = ACCESS_TOKEN_SECONDS,
  }: { sid?: string; lifetimeSeconds?: number } = {},
): string {
  const iat = Math.floor(sandbox.now() / 1000);
  const claims: TokenClaims = {
    sub: person.id,
    sid,
    email: person.email,
    jti: randomUUID(),
    iat,
    exp: iat + lifetimeSeconds,
  };
  const text = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`;
  return `${text}.${sign(sandbox, text)}`;
}

/** Ends a session: all its access tokens are refused from now on. */
export function endSession(sandbox: Sandbox, sid: string): void {
  population(sandbox).endedSessions.add(sid);
}

/** The person and session behind an access token, or nothing for one that is forged, expired or ended. */
export function readAccessToken(
  sandbox: Sandbox,
  token: string,
): { person: Person; sid: string } | undefined {
  const [header, payload, signature] = token.split('.');
  if (!header || !payload || !signature) return undefined;
  const expected = Buffer.from(sign(sandbox, `${header}.${payload}`));
  const given = Buffer.from(signature);
  if (expected.length !== given.length || !timingSafeEqual(expected, given)) return undefined;
  const claims = JSON.parse(Buffer.from(payload, 'base64url').toString()) as TokenClaims;
  const person = personById(sandbox, claims.sub);
  if (!person || claims.exp * 1000 <= sandbox.now()) return undefined;
  if (population(sandbox).endedSessions.has(claims.sid)) return undefined;
  return { person, sid: claims.sid };
}

/** Who asks, by the bearer token; nobody when there is none or it is no longer good. */
export function callerOf(sandbox: Sandbox, c: Context): Person | undefined {
  const token = /^Bearer (.+)$/i.exec(c.req.header('authorization') ?? '')?.[1];
  return token ? readAccessToken(sandbox, token)?.person : undefined;
}

/** Who asks; anybody without a good token gets 401. */
export function requireCaller(sandbox: Sandbox, c: Context): Person {
  const person = callerOf(sandbox, c);
  if (person) return person;
  const body = JSON.stringify({ success: false, error: 'Unauthorized' });
  throw new HTTPException(401, {
    res: new Response(body, { status: 401, headers: { 'content-type': 'application/json' } }),
  });
}
