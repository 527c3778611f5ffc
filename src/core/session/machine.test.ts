import {
  advanceClock,
  app,
  asked,
  codeFor,
  isOpen,
  keychain,
  MINUTE,
  now,
  PENDING,
  RECORD,
  renewals,
  restart,
  sandbox,
  signIn,
  stored,
} from './sessionDevice.fixture';
import { createGate, settle, startApp } from './startedApp.fixture';

describe('signing in and staying signed in', () => {
  test('a person stays signed in over restarts and renewals, whatever time has passed', async () => {
    await app.restore();
    expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'no_session' });
    const result = await signIn();
    expect(result).toMatchObject({ email: 'ada@example.com', isNewUser: true });
    expect(app.events).toEqual([
      {
        name: 'auth_login_completed',
        properties: { auth_method: 'email_otp', wallet_type: 'mpc', account_state: 'new' },
      },
    ]);

    for (let day = 0; day < 3; day += 1) {
      advanceClock(24 * 60 * MINUTE);
      restart();
      const tokens = await Promise.all(Array.from({ length: 10 }, () => app.getAccessToken()));
      expect(app.getSessionState()).toMatchObject({ status: 'signed_in', subject: result.subject });
      expect(new Set(tokens).size).toBe(1);
      expect(renewals()).toHaveLength(day + 1);
    }
    // Once for each start, before each renewal and after it.
    expect(keychain.calls.filter((call) => call === `get ${RECORD}`)).toHaveLength(4 + 3 + 3);
  });

  test('a token is renewed from one minute before its end', async () => {
    await signIn();
    advanceClock(stored().expiresAt - MINUTE - 1 - now);
    await app.getAccessToken();
    expect(renewals()).toHaveLength(0);
    advanceClock(1);
    await app.getAccessToken();
    expect(renewals()).toHaveLength(1);
  });

  test('a wrong code, and an answer without a renewable session, sign nobody in', async () => {
    await app.restore();
    await codeFor('ada@example.com');
    await expect(app.signInWithOtp('ada@example.com', 'wrong!')).rejects.toThrow(
      'That code is wrong or has expired',
    );
    sandbox.faults.add({
      kind: 'error',
      path: '/api/v1/auth/otp/verify',
      status: 400,
      body: { success: false },
    });
    await expect(app.signInWithOtp('ada@example.com', '000000')).rejects.toThrow('Invalid verification code');
    const data = { accessToken: 'two.parts', refreshToken: 'r', user: { id: 'ada' } };
    sandbox.faults.add({
      kind: 'error',
      path: '/api/v1/auth/otp/verify',
      status: 200,
      body: { success: true, data },
    });
    await expect(app.signInWithOtp('ada@example.com', '000000')).rejects.toThrow('not a renewable session');
    expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'no_session' });
  });

  test('a refused token is renewed once, for its own session only', async () => {
    await signIn();
    const adas = (await app.getAccessToken()) ?? '';
    const [first, second] = await Promise.all([app.onUnauthorized(adas), app.onUnauthorized(adas)]);
    expect(first).toBe(second);
    expect(first).toBe(stored().access);
    expect(renewals()).toHaveLength(1);
    await expect(app.onUnauthorized(adas)).resolves.toBe(first);
    await app.signOut();
    await signIn('ben@example.com');
    await expect(app.onUnauthorized(adas)).resolves.toBeNull();
    await signIn();
    await expect(app.onUnauthorized(adas)).resolves.toBeNull();
    expect(renewals()).toHaveLength(1);
  });
});

describe('an outage of the identity service', () => {
  test.each([
    ['answers with an error', { kind: 'error', status: 500 }],
    ['loses its answers', { kind: 'lose-answer' }],
  ] as const)('a person stays signed in while it %s', async (_, fault) => {
    await signIn();
    const old = await app.getAccessToken();
    advanceClock(10 * MINUTE);
    sandbox.faults.add({ ...fault, path: '/api/v1/auth/refresh', times: 2 });
    await expect(app.getAccessToken()).resolves.toBe(old);
    restart();
    await expect(app.getAccessToken()).resolves.toBe(old);

    const renewed = await app.getAccessToken();
    expect(renewed).not.toBe(old);
    expect(new Set(renewals().map(({ body }) => body.requestId)).size).toBe(1);
    expect(stored()).toMatchObject({ access: renewed, refreshRequestId: null });
  });

  test('a refusal ends the session, with all that belongs to it', async () => {
    await signIn();
    const { refresh } = stored();
    const owner = app.noteOwner();
    const clear = jest.fn();
    app.onSignedOut('portfolio', clear);
    advanceClock(10 * MINUTE);
    sandbox.faults.add({ kind: 'refuse-token', path: '/api/v1/auth/refresh' });
    await expect(app.getAccessToken()).resolves.toBeNull();
    expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'session_revoked' });
    expect(clear).toHaveBeenCalledTimes(1);
    expect(stored()).toBeNull();
    await signIn();
    expect(owner.isCurrent()).toBe(false);
    expect(refresh).not.toBe(stored().refresh);
  });
});

describe('signing out', () => {
  test('everything is cleared once it is published, the session is ended last', async () => {
    await signIn();
    const { refresh } = stored();
    const order: string[] = [];
    app.subscribe((state) => order.push(state.status));
    app.onSignedOut('profile', () => void order.push('cleared'));
    app.onSignedOut('keys', () => settle().then(() => order.push('keys removed')));
    await app.signOut();
    order.push(...asked.slice(-1).map(({ path }) => path));
    expect(order).toEqual(['signed_out', 'cleared', 'keys removed', 'logout']);
    expect(keychain.items.size).toBe(0);
    await expect(isOpen(refresh)).resolves.toBe(false);
    expect(app.events.at(-1)).toEqual({ name: 'auth_signed_out', properties: { reason: 'user_logout' } });

    order.length = 0;
    await Promise.all([app.signOut(), app.signOut('session_revoked')]);
    expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'session_revoked' });
    expect(order.filter((step) => step === 'signed_out')).toHaveLength(1);
    expect(app.events).toHaveLength(2);
  });

  test('the next person comes in only when the first has been cleared away', async () => {
    await signIn();
    const clearing = createGate();
    app.onSignedOut('cache', () => clearing.opened);
    const leaving = app.signOut();
    const coming = signIn('ben@example.com');
    await settle();
    expect(app.getSessionState().status).toBe('signed_out');
    clearing.open();
    await coming;
    await leaving;
    expect(app.getSessionState()).toMatchObject({ email: 'ben@example.com' });
    expect(stored().email).toBe('ben@example.com');
  });

  test('whoever signs in over somebody else signs them out first', async () => {
    await signIn();
    const { refresh } = stored();
    const seen: string[] = [];
    app.onSignedOut('portfolio', () => void seen.push('cleared'));
    app.subscribe((state) => seen.push(state.status));
    await signIn('ben@example.com');
    expect(seen).toEqual(['signed_out', 'cleared', 'signed_in']);
    await settle();
    await expect(isOpen(refresh)).resolves.toBe(false);
  });

  test('sessions that could not be ended are ended at the next start, all of them', async () => {
    const left: string[] = [];
    for (const email of ['ada@example.com', 'ben@example.com']) {
      await signIn(email);
      left.push(stored().refresh);
      sandbox.faults.add({ kind: 'error', path: '/api/v1/auth/logout', status: 503 });
      // Impatient people press twice.
      await Promise.all([app.signOut(), app.signOut()]);
    }
    expect(keychain.items.get(PENDING)).toBe(left.join('\n'));
    restart();
    await app.restore();
    await settle();
    expect(keychain.items.has(PENDING)).toBe(false);
    for (const token of left) await expect(isOpen(token)).resolves.toBe(false);
  });

  test('a record that cannot be deleted signs nobody in again', async () => {
    await signIn();
    const { refresh } = stored();
    keychain.broken = (operation) => operation === 'remove';
    await app.signOut();
    expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'user_logout' });
    await expect(isOpen(refresh)).resolves.toBe(false);
    expect(stored()).not.toBeNull();

    keychain.broken = () => false;
    restart();
    await app.restore();
    expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'no_session' });
    expect(stored()).toBeNull();
    await signIn();
    restart();
    await app.restore();
    expect(app.getSessionState().status).toBe('signed_in');
  });
});

describe('a sign-out that is disturbed', () => {
  test.each([
    ['before the record was deleted', 'record'],
    ['while the caches were being cleared', 'caches'],
  ])('the next start finishes what the app was stopped in: %s', async (_, where) => {
    await signIn();
    const { refresh } = stored();
    const never = createGate();
    if (where === 'record')
      keychain.delay = (operation) => (operation === 'remove' ? never.opened : undefined);
    app.onSignedOut('portfolio', () => never.opened);
    void app.signOut();
    await settle();

    keychain.delay = () => undefined;
    const clear = jest.fn();
    for (const times of [1, 1]) {
      restart();
      app.onSignedOut('portfolio', clear);
      await app.restore();
      expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'no_session' });
      expect(clear).toHaveBeenCalledTimes(times);
    }
    await settle();
    await expect(isOpen(refresh)).resolves.toBe(false);
  });

  test('somebody whom the start could not read leaves nothing to whoever signs in', async () => {
    await signIn();
    const { refresh } = stored();
    keychain.broken = (operation) => operation === 'get';
    restart();
    const seen: string[] = [];
    app.onSignedOut('portfolio', () => void seen.push('cleared'));
    await app.restore();
    expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'storage_unavailable' });
    expect(stored()).not.toBeNull();

    keychain.broken = () => false;
    app.subscribe((state) => seen.push(state.status));
    await signIn('ben@example.com');
    expect(seen).toEqual(['cleared', 'signed_in']);
    expect(stored()).toMatchObject({ email: 'ben@example.com' });
    await startApp(keychain).restore();
    await settle();
    await expect(isOpen(refresh)).resolves.toBe(false);
  });

  test('a full store on the device keeps nobody signed in, and nobody out', async () => {
    await signIn();
    jest.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('Full', 'QuotaExceededError');
    });
    const clear = jest.fn();
    app.onSignedOut('portfolio', clear);
    await app.signOut();
    expect(app.getSessionState().status).toBe('signed_out');
    expect(clear).toHaveBeenCalledTimes(1);
    expect(stored()).toBeNull();
    await signIn();
    expect(app.getSessionState().status).toBe('signed_in');
  });
});
