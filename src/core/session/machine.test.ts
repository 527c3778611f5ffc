import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox';
import {
  createGate,
  createKeychain,
  type Keychain,
  type StartedApp,
  settle,
  startApp,
} from './startedApp.fixture';

const RECORD = 'nuvra_session_v1';
const PENDING = 'nuvra_session_pending_revoke';
const MINUTE = 60_000;

let now: number;
let sandbox: ConnectedSandbox;
let keychain: Keychain;
let app: StartedApp;
/** What was asked of the identity service: the path's last part and the body. */
let asked: { path: string; body: { refreshToken?: string; requestId?: string } }[];

beforeEach(() => {
  now = 1_800_000_000_000;
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  localStorage.clear();
  sandbox = connectSandbox({ now: () => now });
  const reach = globalThis.fetch;
  asked = [];
  globalThis.fetch = (input, init) => {
    const body: unknown = init?.body ? JSON.parse(String(init.body)) : {};
    asked.push({ path: String(input).replace(/^.*\/auth\//, ''), body: body as { refreshToken?: string } });
    return reach(input, init);
  };
  keychain = createKeychain();
  app = startApp(keychain);
});
afterEach(() => {
  sandbox.disconnect();
  jest.restoreAllMocks();
});

async function codeFor(email: string): Promise<string> {
  await app.requestOTP(email);
  return sandbox.told.at(-1)?.slice(-6) ?? '';
}
const signIn = async (email = 'ada@example.com') => app.signInWithOtp(email, await codeFor(email));
const stored = () => JSON.parse(keychain.items.get(RECORD) ?? 'null');
const renewals = () => asked.filter(({ path }) => path === 'refresh');
const isOpen = async (refreshToken: string) => {
  const answer = await sandbox.fetch('http://localhost:8787/api/v1/auth/refresh', {
    method: 'POST',
    body: JSON.stringify({ refreshToken, requestId: 'test' }),
  });
  return answer.ok;
};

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
      now += 24 * 60 * MINUTE;
      app = startApp(keychain);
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
    now = stored().expiresAt - MINUTE - 1;
    await app.getAccessToken();
    expect(renewals()).toHaveLength(0);
    now += 1;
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
    now += 10 * MINUTE;
    sandbox.faults.add({ ...fault, path: '/api/v1/auth/refresh', times: 2 });
    await expect(app.getAccessToken()).resolves.toBe(old);
    app = startApp(keychain);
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
    now += 10 * MINUTE;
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
    app = startApp(keychain);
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
    app = startApp(keychain);
    await app.restore();
    expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'no_session' });
    expect(stored()).toBeNull();
    await signIn();
    app = startApp(keychain);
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
      app = startApp(keychain);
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
    app = startApp(keychain);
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

describe('races', () => {
  test('of two people who sign in at once only the last is ever shown; the session of the other is ended', async () => {
    await app.restore();
    const codes = { ada: await codeFor('ada@example.com'), ben: await codeFor('ben@example.com') };
    const seen: unknown[] = [];
    app.subscribe((state) => seen.push(state.status === 'signed_in' ? state.email : state.status));
    const writing = createGate();
    keychain.delay = (operation, key) => (operation === 'set' && key === RECORD ? writing.opened : undefined);
    const first = expect(app.signInWithOtp('ada@example.com', codes.ada)).rejects.toBeInstanceOf(
      app.SessionSupersededError,
    );
    await settle();
    const last = app.signInWithOtp('ben@example.com', codes.ben);
    await settle();
    writing.open();
    await Promise.all([first, last]);
    await settle();
    expect(seen).toEqual(['ben@example.com']);
    expect(stored().email).toBe('ben@example.com');
    const ended = asked.filter(({ path }) => path === 'logout');
    expect(ended).toHaveLength(1);
    expect(ended[0]?.body.refreshToken).not.toBe(stored().refresh);
  });

  test('a sign-out wins over a sign-in whose code is being checked, and over one that is being stored', async () => {
    await app.restore();
    for (const where of ['checked', 'stored']) {
      const code = await codeFor('ada@example.com');
      const gate = createGate();
      const reach = globalThis.fetch;
      if (where === 'stored') keychain.delay = (operation) => (operation === 'set' ? gate.opened : undefined);
      else
        globalThis.fetch = async (...request) => {
          const answer = await reach(...request);
          await gate.opened;
          return answer;
        };
      const signingIn = app.signInWithOtp('ada@example.com', code);
      const failed = expect(signingIn).rejects.toBeInstanceOf(app.SessionSupersededError);
      await settle();
      const signingOut = app.signOut();
      gate.open();
      globalThis.fetch = reach;
      await failed;
      await signingOut;
      await settle();
      expect(app.getSessionState().status).toBe('signed_out');
      expect(keychain.items.size).toBe(0);
      const ended = asked.at(-1);
      expect(ended?.path).toBe('logout');
      await expect(isOpen(ended?.body.refreshToken ?? '')).resolves.toBe(false);
    }
  });

  test('a sign-out drops a renewal under way, and the newer token does not stay open', async () => {
    await signIn();
    now += 10 * MINUTE;
    sandbox.faults.add({ kind: 'late', path: '/api/v1/auth/refresh', delayMs: 60 });
    const asking = app.getAccessToken();
    await settle();
    await app.signOut();
    await expect(asking).resolves.toBeNull();
    await settle();
    expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'user_logout' });
    expect(keychain.items.size).toBe(0);
    expect(asked.filter(({ path }) => path === 'logout')).toHaveLength(2);
  });

  test.each([
    ['somebody else', 'ben@example.com'],
    ['the same person', 'ada@example.com'],
  ])('a renewal does not write over a sign-in of %s', async (_, email) => {
    await signIn();
    now += 10 * MINUTE;
    const code = await codeFor(email);
    sandbox.faults.add({ kind: 'late', path: '/api/v1/auth/refresh', delayMs: 40 });
    const asking = app.getAccessToken();
    await settle();
    const writing = createGate();
    keychain.delay = (operation, key) => (operation === 'set' && key === RECORD ? writing.opened : undefined);
    const coming = app.signInWithOtp(email, code);
    await settle();
    await settle();
    writing.open();
    await coming;
    await asking;
    await settle();
    // What the renewal brought is ended as well as what it replaced: nobody uses either.
    const ended = asked.filter(({ path }) => path === 'logout').map(({ body }) => body.refreshToken);
    expect(new Set(ended).size).toBe(2);
    // The last word has the sign-in: its session is stored, shown and open.
    expect(stored()).toMatchObject({ email, refreshRequestId: null });
    expect(app.getSessionState()).toMatchObject({ email, sid: stored().sid });
    now += 10 * MINUTE;
    const renewed = await app.getAccessToken();
    expect(renewed).toBe(stored().access);
    expect(stored().expiresAt).toBeGreaterThan(now);
  });

  test.each(['one after the other', 'at once'])(
    'two pages of one browser renew their session %s, and both stay signed in',
    async (when) => {
      let turn: Promise<unknown> = Promise.resolve();
      const request = (_name: string, work: () => Promise<unknown>) => {
        turn = turn.then(work, work);
        return turn;
      };
      Object.defineProperty(navigator, 'locks', { configurable: true, value: { request } });
      await signIn();
      const other = startApp(keychain);
      await other.restore();
      for (let renewal = 1; renewal <= 3; renewal += 1) {
        now += 10 * MINUTE;
        const first = app.getAccessToken();
        if (when === 'one after the other') await first;
        const tokens = await Promise.all([first, other.getAccessToken()]);
        expect(tokens).toEqual([stored().access, stored().access]);
        expect(renewals()).toHaveLength(renewal);
      }
      // Long after the last renewal of either, the other goes on from there.
      now += 10 * MINUTE;
      await app.getAccessToken();
      now += 10 * MINUTE;
      await expect(other.getAccessToken()).resolves.not.toBeNull();
      expect(stored().expiresAt).toBeGreaterThan(now);
      Reflect.deleteProperty(navigator, 'locks');
    },
  );

  describe('the person has left in another page of the browser', () => {
    let other: StartedApp;
    beforeEach(async () => {
      await signIn();
      other = startApp(keychain);
      await other.restore();
      other.page.hearNews();
      await settle();
      expect(other.page.startAnew).not.toHaveBeenCalled();
    });
    const expectWayGiven = (next: string | undefined) => {
      expect(other.page.startAnew).toHaveBeenCalledTimes(1);
      expect(other.getSessionState()).toEqual({ status: 'restoring' });
      expect(stored()?.email).toBe(next);
    };

    test('a page that hears of it gives way at once', async () => {
      await app.signOut();
      expect(app.page.tellOtherPages).toHaveBeenCalledTimes(2);
      await signIn('ben@example.com');
      expect(app.page.tellOtherPages).toHaveBeenCalledTimes(3);
      other.page.hearNews();
      await settle();
      expectWayGiven('ben@example.com');
    });

    test.each([['ben@example.com'], [undefined]])(
      'a page that doesn’t finds out before it renews its session; next came %s',
      async (next) => {
        // The session could not be ended: it would let itself be renewed.
        sandbox.faults.add({ kind: 'error', path: '/api/v1/auth/logout', status: 503 });
        await app.signOut();
        if (next) await signIn(next);
        now += 10 * MINUTE;
        await expect(other.getAccessToken()).resolves.toBeNull();
        expect(renewals()).toHaveLength(0);
        expectWayGiven(next);
      },
    );

    test('a page that was closed in the middle of it has ended the session in the others, too', async () => {
      const never = createGate();
      keychain.delay = (operation) => (operation === 'remove' ? never.opened : undefined);
      void app.signOut();
      await settle();
      keychain.delay = () => undefined;
      now += 10 * MINUTE;
      await expect(other.getAccessToken()).resolves.toBeNull();
      expectWayGiven('ada@example.com');
      app = startApp(keychain);
      await app.restore();
      expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'no_session' });
    });

    test.each([
      ['refused', 'ben@example.com'],
      ['refused', undefined],
      ['granted', 'ben@example.com'],
      ['granted', undefined],
    ])(
      'a renewal under way that is then %s changes nothing that is stored; next came %s',
      async (how, next) => {
        const code = next && (await codeFor(next));
        now += 5 * MINUTE;
        const left = createGate();
        const reach = globalThis.fetch;
        globalThis.fetch = async (input, init) => {
          const isRenewal = String(input).endsWith('/refresh');
          if (isRenewal && how === 'refused') await left.opened;
          const answer = await reach(input, init);
          if (isRenewal) await left.opened;
          return answer;
        };
        const asking = other.getAccessToken();
        await settle();
        await app.signOut();
        if (next && code) await app.signInWithOtp(next, code);
        left.open();
        await expect(asking).resolves.toBeNull();
        expect(renewals()).toHaveLength(1);
        expectWayGiven(next);
      },
    );
  });

  test('a refusal meant for an older session of the same person ends nothing', async () => {
    await signIn();
    now += 10 * MINUTE;
    const code = await codeFor('ada@example.com');
    const answering = createGate();
    const reach = globalThis.fetch;
    globalThis.fetch = async (input, init) => {
      if (String(input).endsWith('/refresh')) await answering.opened;
      return reach(input, init);
    };
    const asking = app.getAccessToken();
    await settle();
    await app.signInWithOtp('ada@example.com', code);
    await settle();
    answering.open();
    await asking;
    expect(renewals()).toHaveLength(1);
    expect(app.getSessionState()).toMatchObject({ status: 'signed_in', sid: stored().sid });
  });

  test('the next person’s renewal is their own, and one for all who ask', async () => {
    await signIn();
    now += 10 * MINUTE;
    const answers = [createGate(), createGate()];
    const reach = globalThis.fetch;
    let asks = 0;
    globalThis.fetch = async (input, init) => {
      if (String(input).endsWith('/refresh')) await answers[asks++]?.opened;
      return reach(input, init);
    };
    const adas = app.getAccessToken();
    await settle();
    await app.signOut();
    await signIn('ben@example.com');
    now += 10 * MINUTE;
    const first = app.getAccessToken();
    await settle();
    // The renewal of the person before ends now; the one under way goes on.
    answers[0]?.open();
    await expect(adas).resolves.toBeNull();
    const second = app.getAccessToken();
    answers[1]?.open();
    const tokens = await Promise.all([first, second]);
    expect(tokens).toEqual([stored().access, stored().access]);
    expect(stored().expiresAt).toBeGreaterThan(now);
    expect(asks).toBe(2);
  });

  test('a renewal that could not be stored is made up for by the next', async () => {
    await signIn();
    now += 10 * MINUTE;
    keychain.broken = (operation, key) => operation === 'set' && key === RECORD;
    await expect(app.getAccessToken()).rejects.toThrow('The keychain is locked');
    keychain.broken = () => false;
    const renewed = await app.getAccessToken();
    expect(renewed).toBe(stored().access);
    expect(stored().expiresAt).toBeGreaterThan(now);
  });

  test('what the app starts while the session is restored belongs to the restored person', async () => {
    await signIn();
    app = startApp(keychain);
    const owner = app.noteOwner();
    await app.restore();
    expect(owner.isCurrent()).toBe(true);
    expect(owner.subject).toBe(stored().subject);
    await app.signOut();
    expect(owner.isCurrent()).toBe(false);
  });
});
