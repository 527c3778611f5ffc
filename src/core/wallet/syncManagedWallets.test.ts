/*
 * Runs the wallet sync against the sandbox and compares what the app then holds, in the wallet
 * store, the profile and the stored ids, with what the sandbox has for that person. The tests
 * start the sync by hand after the sign-in, which lets them place a fault, a sign-out or a profile
 * before it, during it or after it. Stores and secrets outlive a single test, so each one ends
 * with a sign-out and begins with a new sandbox.
 */
import { addressesOf, walletsOf } from '@sandbox/world/people/wallets.ts';
import { alterAnswers } from '@test/alterAnswers';
import { useAuthStore } from '@/core/auth/authStore';
import { loadProfile } from '@/core/auth/profile';
import { getSessionState, signOut } from '@/core/session';
import { secrets } from '@/platform/secrets';
import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox';
import { MPCWalletConnector } from './MPCWalletConnector';
import { useMPCStore } from './mpcStore';
import { signInAs } from './signedIn.fixture';
import { syncManagedWallets } from './syncManagedWallets';

let sandbox: ConnectedSandbox;
beforeEach(() => {
  sandbox = connectSandbox();
});
afterEach(async () => {
  await signOut();
  sandbox.disconnect();
});

/**
 * Without a wallet, evm and solana are undefined, which toEqual treats like absent keys. An
 * expected object that leaves them out therefore still demands that there are none.
 */
const shown = () => {
  const { wallets, session, ui } = useMPCStore.getState();
  return { evm: wallets.evm?.address, solana: wallets.solana?.address, status: session.status, ...ui };
};
/**
 * Names no wallets, so an address that turns up in it later was put there by the app.
 */
const profileOf = (id: string) => ({ id, userName: id, bnbWallet: null, solWallet: null });
/**
 * The fallback is the text null, so that JSON.parse gives null and doesn't fail when nothing is
 * stored.
 */
const storedIds = async () => JSON.parse((await secrets.get('nuvra_mpc_wallet_ids')) ?? 'null');

test('the first sign-in makes the wallets; the next one finds the same', async () => {
  const ada = await signInAs(sandbox, 'ada@example.com');
  useAuthStore.getState().setProfile(profileOf(ada.subject), ada.subject);
  const progress: unknown[] = [];
  // The progress text is null again once the sync is done, so it has to be collected on the way.
  const stop = useMPCStore.subscribe(({ ui }) => progress.push(ui.progress));
  await syncManagedWallets(ada.email);
  stop();
  const { evm, solana } = addressesOf(sandbox, ada.subject) ?? {};
  expect(evm).toMatch(/^0x[\dA-Fa-f]{40}$/);
  expect(shown()).toEqual({ evm, solana, status: 'connected', error: null, progress: null });
  expect(progress).toContain('Setting up your wallet');
  // Making wallets also asks for one refresh of the profile. When they are merely found, as at the
  // second sign-in below, the count stays at 0.
  expect(useAuthStore.getState()).toMatchObject({
    user: { bnbWallet: evm, solWallet: solana },
    profileRefreshRequests: 1,
  });

  // Addresses and ids must be gone after this, or the second sync would prove nothing: they could
  // simply have been kept.
  await signOut();
  expect(shown()).toMatchObject({ evm: undefined, solana: undefined, status: 'disconnected' });
  expect(await storedIds()).toBeNull();

  await signInAs(sandbox, ada.email);
  await syncManagedWallets(ada.email);
  expect(shown()).toMatchObject({ evm, solana, status: 'connected' });
  expect(useAuthStore.getState().profileRefreshRequests).toBe(0);
});

// The answer on the way when Ada leaves: of the list, of the creation, of both.
test.each(['GET', 'POST'])(
  "a late answer to %s never gives one person another one's address",
  async (method) => {
    const ada = await signInAs(sandbox, 'ada@example.com');
    const late = { kind: 'late', path: '/api/v1/wallets', delayMs: 100 } as const;
    sandbox.faults.add({ ...late, method });
    const sync = syncManagedWallets(ada.email);
    // The answer takes 100 ms and Ada leaves after 50, so the sync is caught in the middle of its
    // request.
    await new Promise((resolve) => setTimeout(resolve, 50));
    await signOut();
    const ben = await signInAs(sandbox, 'ben@example.com');
    useAuthStore.getState().setProfile(profileOf(ben.subject), ben.subject);
    // The sync for Ada ends without an error, but has to leave no trace in Ben's profile, in the
    // store or among the stored ids.
    await sync;
    expect(useAuthStore.getState().user).toEqual(profileOf(ben.subject));
    expect(shown()).toEqual({ status: 'disconnected', error: null, progress: null });
    expect(await storedIds()).toBeNull();

    await syncManagedWallets(ben.email);
    const { evm, solana } = addressesOf(sandbox, ben.subject) ?? {};
    expect(useAuthStore.getState().user).toMatchObject({ bnbWallet: evm, solWallet: solana });
    // The gap in the pattern passes over the sandbox's second wallet: only the ids of the first
    // and the third are stored.
    const [evmId, , solanaId] = walletsOf(sandbox, ben.subject).map(({ id }) => id);
    expect(await storedIds()).toEqual({ evm: evmId, solana: solanaId });
  },
);

test('a profile that was asked for before there were wallets has their addresses all the same', async () => {
  const ada = await signInAs(sandbox, 'ada@example.com');
  // With 200 ms for the profile, the sync is done first and finds no user yet to give the
  // addresses to.
  sandbox.faults.add({ kind: 'late', path: '/api/auth/me', delayMs: 200 });
  const loading = loadProfile(ada.subject);
  await syncManagedWallets(ada.email);
  expect(useAuthStore.getState().user).toBeNull();
  // They must have been kept until now and be added as the profile comes in.
  await loading;
  const { evm, solana } = addressesOf(sandbox, ada.subject) ?? {};
  expect(useAuthStore.getState().user).toMatchObject({ bnbWallet: evm, solWallet: solana });

  // The next person's profile is not touched by what was found for the one before.
  await signOut();
  const ben = await signInAs(sandbox, 'ben@example.com');
  useAuthStore.getState().setProfile(profileOf(ben.subject), ben.subject);
  expect(useAuthStore.getState().user).toEqual(profileOf(ben.subject));
});

test('a profile that names a stranger’s wallet, before or after, changes nothing', async () => {
  const ada = await signInAs(sandbox, 'ada@example.com');
  // Neither address belongs to a wallet that the service lists for Ada. The profile is set once
  // before the sync and once after it, and the listed addresses win both times.
  const stranger = { id: 'ada', bnbWallet: `0x${'3'.repeat(40)}`, solWallet: '3'.repeat(44) };
  useAuthStore.getState().setProfile(stranger, ada.subject);
  await syncManagedWallets(ada.email);
  const { evm, solana } = addressesOf(sandbox, ada.subject) ?? {};
  expect(useAuthStore.getState().user).toMatchObject({ bnbWallet: evm, solWallet: solana });
  useAuthStore.getState().setProfile(stranger, ada.subject);
  expect(useAuthStore.getState().user).toMatchObject({ bnbWallet: evm, solWallet: solana });
});

test('of several wallets of a person, the one that their profile names is the app’s', async () => {
  const ada = await signInAs(sandbox, 'ada@example.com');
  await syncManagedWallets(ada.email);
  const { evm, solana } = addressesOf(sandbox, ada.subject) ?? {};
  const other = { id: 'other-evm', chain: 'ethereum', address: `0x${'7'.repeat(40)}`, publicKey: '02' };
  // Adds a second EVM wallet to the list, a copy of the first entry with its own id, address and
  // key. An answer whose data is no list, such as that to a creation, stays as it is.
  alterAnswers(/v1\/wallets$/, ({ data, ...answer }) => ({
    ...answer,
    data: Array.isArray(data) ? [...data, { ...data[0], ...other }] : data,
  }));
  const profile = { id: 'ada', bnbWallet: other.address, solWallet: solana };
  const address = () => useAuthStore.getState().user?.bnbWallet;
  // Until they are listed, the app only knows the first one.
  useAuthStore.getState().setProfile(profile, ada.subject);
  expect(address()).toBe(evm);
  await syncManagedWallets(ada.email);
  // Now that the list holds the address from the profile, it replaces the first wallet in the
  // profile and the store alike.
  expect([address(), shown().evm]).toEqual([other.address, other.address]);
  // Setting the profile once more must not bring the first wallet back.
  useAuthStore.getState().setProfile(profile, ada.subject);
  expect([address(), shown().evm]).toEqual([other.address, other.address]);
});

test('a profile that was loaded for somebody else gets no address', async () => {
  const ada = await signInAs(sandbox, 'ada@example.com');
  // The second argument says for whom the profile was loaded. It isn't the subject signed in, so
  // the sync may not write to this profile.
  useAuthStore.getState().setProfile(profileOf('ben'), 'ben');
  await syncManagedWallets(ada.email);
  expect(useAuthStore.getState().user).toEqual(profileOf('ben'));
});

test('a refused token is renewed once; a session refused for good ends', async () => {
  const ada = await signInAs(sandbox, 'ada@example.com');
  // Without times, the token is refused once, and the sync goes on with a renewed one. With two
  // refusals, further down, the renewed token is turned down as well, and that ends the session.
  sandbox.faults.add({ kind: 'refuse-token', path: '/api/v1/wallets' });
  await syncManagedWallets(ada.email);
  expect(shown()).toMatchObject({ status: 'connected', error: null });

  sandbox.faults.add({ kind: 'refuse-token', path: '/api/v1/wallets', times: 2 });
  await syncManagedWallets(ada.email);
  // The connector is one shared instance, so it has to be reset along with the store.
  expect(MPCWalletConnector.getInstance().isInitialized()).toBe(false);
  expect(shown()).toMatchObject({ evm: undefined, status: 'disconnected' });
});

test('a service that cannot be reached leaves the person signed in, with the reason', async () => {
  const ada = await signInAs(sandbox, 'ada@example.com');
  // Only the creation is hit: the list that is asked for before it still gets through.
  sandbox.faults.add({ kind: 'lose-answer', method: 'POST', path: '/api/v1/wallets' });
  await syncManagedWallets(ada.email);
  expect(shown()).toMatchObject({ status: 'error', error: 'Network request failed', progress: null });
  // The wallets were made all the same; the next try finds them and makes no others.
  await syncManagedWallets(ada.email);
  expect(shown()).toMatchObject({ status: 'connected', error: null, ...addressesOf(sandbox, ada.subject) });
});

// The first two rows have no usable data and end in an error. The third is a list, but of an empty
// entry and a wallet without an address; both are passed over and the sync still ends connected.
test.each([
  ['POST', {}, { status: 'error', error: 'Failed to create wallets' }],
  ['GET', {}, { status: 'error', error: 'Failed to list wallets' }],
  ['GET', [null, { id: 'half-evm', chain: 'ethereum' }], { status: 'connected', error: null }],
])('half an answer to %s never passes for wallets: %j', async (method, data, outcome) => {
  const ada = await signInAs(sandbox, 'ada@example.com');
  // With status 200 and success set, only the data itself can show that the answer is of no use.
  const body = { success: true, data };
  sandbox.faults.add({ kind: 'error', status: 200, method, path: '/api/v1/wallets', body });
  await syncManagedWallets(ada.email);
  expect(shown()).toMatchObject(outcome);
  // The fault is used up by now, so this sync gets a proper answer and must recover by itself.
  await syncManagedWallets(ada.email);
  expect(shown()).toMatchObject({ status: 'connected', ...addressesOf(sandbox, ada.subject) });
});

test('a token that has run out while nobody can renew it ends no session', async () => {
  const ada = await signInAs(sandbox, 'ada@example.com');
  // Worked out before the spy is set: a call to Date.now inside the mock would call the mock
  // again, without end.
  const later = Date.now() + 10 * 60_000;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => later);
  // Both the renewal and the wallet requests fail for the whole test. A renewal that fails with an
  // error doesn't say that the session is over, so the person stays signed in and the store holds
  // a reason to try again.
  const always = { times: Number.POSITIVE_INFINITY };
  sandbox.faults.add({ kind: 'error', path: '/api/v1/auth/refresh', ...always });
  sandbox.faults.add({ kind: 'refuse-token', path: '/api/v1/wallets', ...always });
  await syncManagedWallets(ada.email);
  expect(shown()).toMatchObject({
    status: 'error',
    error: 'Unable to reconnect your secure wallet. Please try again.',
  });
  expect(getSessionState().status).toBe('signed_in');
  // The mocked clock stands still at one moment, so it is put back before the sign-out that
  // follows.
  clock.mockRestore();
});
