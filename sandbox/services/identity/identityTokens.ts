import { createHmac, randomUUID, timingSafeEqual } from 'node:crypto';
import { isRecord, parseJson } from '../../../src/core/records.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';

/** Google and Apple, as far as a sign-in needs them: they vouch for an e-mail address with a signed token. */
const ISSUERS: Record<string, string> = {
  google: 'https://accounts.google.com',
  apple: 'https://appleid.apple.com',
};
const LIFETIME_SECONDS = 300;

const signingKeys = defineState(() => randomUUID());

const sign = (sandbox: Sandbox, text: string) =>
  createHmac('sha256', signingKeys(sandbox)).update(text).digest('base64url');
const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');

export const isProvider = (value: unknown): value is string =>
  typeof value === 'string' && Object.hasOwn(ISSUERS, value);

export function issueIdentityToken(sandbox: Sandbox, provider: string, email: string): string {
  const exp = Math.floor(sandbox.now() / 1000) + LIFETIME_SECONDS;
  const text = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode({ iss: ISSUERS[provider], email, exp })}`;
  return `${text}.${sign(sandbox, text)}`;
}

/** The address that this provider vouches for, or nothing for a token that is forged, too old or another's. */
export function readIdentityToken(sandbox: Sandbox, provider: string, token: string): string | undefined {
  const [header, payload, signature] = token.split('.');
  if (!header || !payload || !signature) return undefined;
  const expected = Buffer.from(sign(sandbox, `${header}.${payload}`));
  const given = Buffer.from(signature);
  if (expected.length !== given.length || !timingSafeEqual(expected, given)) return undefined;
  const claims = parseJson(Buffer.from(payload, 'base64url').toString());
  if (!isRecord(claims) || claims.iss !== ISSUERS[provider]) return undefined;
  if (typeof claims.exp !== 'number' || claims.exp * 1000 <= sandbox.now()) return undefined;
  return typeof claims.email === 'string' ? claims.email : undefined;
}
