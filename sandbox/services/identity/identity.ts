/*
 * Signs people in and keeps them signed in, over HTTP. An e-mail code or a provider's token proves
 * an address, and both ways end in the same helper, which finds the person and starts a session.
 * Later calls renew or end that session by its refresh token, or read the caller from the request.
 * Codes, tokens and sessions are kept by the neighbouring modules; the handlers here check input
 * and choose the answer.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import type { Context } from 'hono';
import { isRecord, readText, type UnknownRecord } from '../../../src/core/records.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { callerOf, personByEmail, requireCaller } from '../../world/people/people.ts';
import { redeemCode, sendCode } from './codes.ts';
import { isProvider, issueIdentityToken, readIdentityToken } from './identityTokens.ts';
import { profileRead } from './profileRead.ts';
import { finishSession, renewSession, startSession } from './sessions.ts';

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

/**
 * Never throws on bad JSON: a missing or malformed body reads as an empty record, so handlers
 * answer with their own 400 or 401 rather than a server error.
 */
const readBody = async (c: Context): Promise<UnknownRecord> => {
  const body: unknown = await c.req.json().catch(() => undefined);
  return isRecord(body) ? body : {};
};
const refuse = (c: Context, status: 400 | 401, error: string) => c.json({ success: false, error }, status);
const isRenewable = (c: Context) => c.req.header('x-nuvra-session-protocol') === 'renewable';

/** Who people are: one-time codes, Google and Apple, and sessions that renew themselves. */
export function identity(sandbox: Sandbox): void {
  const { app } = sandbox;
  profileRead(sandbox);

  const openSession = (c: Context, email: string) => {
    // Checked before the person is looked up, so a client that can't renew sessions leaves no
    // session behind.
    if (!isRenewable(c)) return refuse(c, 400, 'Please update the app to sign in');
    const { person, isNew } = personByEmail(sandbox, email);
    const user = { id: person.id, email: person.email };
    return c.json({ success: true, data: { ...startSession(sandbox, person), user, isNewUser: isNew } });
  };

  app.post('/api/v1/auth/otp/request', async (c) => {
    const email = readText((await readBody(c)).email);
    if (!email || !EMAIL.test(email)) return refuse(c, 400, 'Please enter a valid e-mail address');
    sendCode(sandbox, email);
    return c.json({ success: true, data: { sent: true } });
  });

  app.post('/api/v1/auth/otp/verify', async (c) => {
    const { email, code } = await readBody(c);
    // The order matters: redeemCode uses up one of the few attempts, so it's reached only when
    // both values are strings. The answer is the same for a wrong, expired or unknown code.
    if (typeof email !== 'string' || typeof code !== 'string' || !redeemCode(sandbox, email, code)) {
      return refuse(c, 400, 'That code is wrong or has expired');
    }
    return openSession(c, email);
  });

  app.post('/api/v1/auth/social/verify', async (c) => {
    const { provider, idToken } = await readBody(c);
    // A missing token becomes the text "undefined", which lacks the three parts and is turned down
    // like any other bad one. An unknown provider gives false and ends in the same 401.
    const email = isProvider(provider) && readIdentityToken(sandbox, provider, String(idToken));
    return email ? openSession(c, email) : refuse(c, 401, 'This account could not be verified');
  });

  app.post('/api/v1/auth/refresh', async (c) => {
    const body = await readBody(c);
    const refreshToken = readText(body.refreshToken);
    // A refresh token decides alone: if it can't be renewed the answer is 401, even when the
    // request also carries a good access token.
    if (refreshToken) {
      const tokens = renewSession(sandbox, refreshToken, readText(body.requestId));
      return tokens ? c.json({ success: true, data: tokens }) : refuse(c, 401, 'Session expired');
    }
    // The sign-in of an earlier version of the app: a good access token opens a renewable session.
    const person = callerOf(sandbox, c);
    return person && isRenewable(c)
      ? c.json({ success: true, data: startSession(sandbox, person) })
      : refuse(c, 401, 'Session expired');
  });

  app.post('/api/v1/auth/logout', async (c) => {
    const refreshToken = readText((await readBody(c)).refreshToken);
    if (!refreshToken) return refuse(c, 400, 'No session given');
    finishSession(sandbox, refreshToken);
    return c.json({ success: true });
  });

  app.get('/api/v1/auth/me', (c) => {
    const person = callerOf(sandbox, c);
    return person
      ? c.json({ success: true, data: { id: person.id, email: person.email } })
      : refuse(c, 401, 'Unauthorized');
  });

  app.get('/api/v1/auth/backup-params', (c) => {
    // Unlike callerOf, whose empty result the handlers above check themselves, this result is used
    // directly as a person.
    const person = requireCaller(sandbox, c);
    const seed = sandbox.chance('backup secrets').next();
    // The person's id is part of the hashed text, so two people get different secrets from the
    // same seed. The 32-byte hash becomes 44 characters of base64.
    const backup_secret = base64.encode(sha256(utf8ToBytes(`${seed}/${person.id}`)));
    return c.json({ success: true, data: { backup_secret } });
  });

  addLever(sandbox, {
    path: '/identity-token',
    name: 'Issue a Google or Apple token',
    about: 'What the account picker of a phone would hand to the app; the browser asks for it here.',
    fields: { provider: field.oneOf('Provider', ['google', 'apple']), email: field.email('Person') },
    // The token fits the social sign-in above, if sent with the same provider before its 300
    // seconds are over.
    run({ provider, email }) {
      const idToken = issueIdentityToken(sandbox, provider, email);
      return { message: `A token for ${email} was issued.`, data: { idToken } };
    },
  });
}
