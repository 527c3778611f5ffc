import { oldSafePerson } from '@sandbox/testing/readyPerson.ts';
import { profileOf } from '@sandbox/world/people/profiles.ts';
import { venueAccountOf } from '@sandbox/world/venue/venueAccount.ts';
import { delayApprovals } from '@sandbox/world/venue/venueSetup.ts';
import { linkAccounts } from '@test/linkedAccounts';
import { renderAppHook } from '@test/renderAppHook';
import type { TestAppOptions } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { captureHandledError } from '@/core/analytics';
import { useAuthStore } from '@/core/auth/authStore';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { useLinkedPredictionAccountStore } from '../linked/linkedAccountStore';
import {
  ensureManagedPredictionAccountReady,
  ensurePolymarketDepositWallet,
  managedSetupOf,
} from './managedSetup';
import { runReadinessPass } from './readinessPass';
import { watchRequests } from './requests.fixture';
import { deployDepositWallet, runPlatformAuth, sendDepositApprovals } from './setupSteps';

jest.mock('@/core/analytics/errors/handledErrors');
beforeEach(() => jest.mocked(captureHandledError).mockClear());

const READY = { isDeployed: true, isAuthorized: true, isApproved: true };
const WRITES = ['/setup/execute', 'POST /api/user', '/auth/verify', '/approvals/execute'];
const profile = () => useAuthStore.getState().user;

async function start(options: TestAppOptions = { ready: false }) {
  const app = await renderAppHook(() => useNuvraSDK().sdk, options);
  const sdk = app.result.current;
  if (!sdk) throw new Error('No SDK');
  const requests = watchRequests();
  return {
    app,
    requests,
    setup: () => managedSetupOf(sdk, app.person.evm),
    account: () => venueAccountOf(app.sandbox, app.person.id),
    writes: () => WRITES.map(requests.count),
    pass: (sessionId = 'one') =>
      runReadinessPass({ sdk, userId: app.person.id, sessionId, ownerAddress: app.person.evm }),
  };
}

test('callers that ask at once share one run, and a ready account is only looked at', async () => {
  const { app, setup, account, writes } = await start();
  const signer = await setup().getAccount();
  const { venue } = app.person;
  expect(
    await Promise.all([ensureManagedPredictionAccountReady(setup()), ensurePolymarketDepositWallet(signer)]),
  ).toEqual([{ ready: true, proxyAddress: venue }, venue]);
  expect(account()).toMatchObject(READY);
  expect(profile()).toMatchObject({ polymarketProxyAddress: venue, polymarketWalletType: 'deposit' });

  const getAccount = jest.fn();
  await ensureManagedPredictionAccountReady({ ...setup(), getAccount });
  expect(getAccount).not.toHaveBeenCalled();
  expect(writes()).toEqual([1, 1, 1, 1]);
});

test.each([
  ['the login', { isAuthorized: false }, [0, 1, 1, 0]],
  ['the approvals', { isApproved: false }, [0, 1, 0, 1]],
  ['the wallet, which makes the old login worthless', { isDeployed: false }, [1, 1, 1, 0]],
])('only what is missing is done: %s', async (_name, missing, expected) => {
  const { setup, account, writes } = await start({});
  Object.assign(account(), missing);
  await ensureManagedPredictionAccountReady(setup());
  expect(account()).toMatchObject(READY);
  expect(writes()).toEqual(expected);
});

test('a wallet that the profile lacks is written even for a ready account, and not being able to is a failure', async () => {
  const { app, setup, account } = await start();
  Object.assign(account(), READY);
  const refusing = { ...setup(), updateUser: async () => false };
  await expect(ensureManagedPredictionAccountReady(refusing)).rejects.toThrow('could not be saved');
  await ensureManagedPredictionAccountReady(setup());
  expect(profile()).toMatchObject({
    polymarketProxyAddress: app.person.venue,
    polymarketWalletType: 'deposit',
  });
});

test('an old Safe is replaced, even when the status speaks of it, and stays known', async () => {
  const { app, setup } = await start({ user: 'signed-out', ready: false });
  const { safe, venue } = oldSafePerson(app.sandbox, 'ada@example.com');
  await app.signIn();
  const ofSafe = { proxyAddress: safe, proxyDeployed: true, credentialsStored: true };
  const service = { ...setup().service, getSetupStatus: async () => ofSafe };
  expect(await ensureManagedPredictionAccountReady({ ...setup(), service })).toMatchObject({
    proxyAddress: venue,
  });
  await waitFor(() =>
    expect(profile()).toMatchObject({ polymarketProxyAddress: venue, polymarketLegacySafeAddress: safe }),
  );
});

test("another wallet than the account's sets nothing up", async () => {
  const { setup, writes } = await start();
  const other = { ...(await setup().getAccount()), address: `0x${'1'.repeat(40)}` as const };
  await expect(
    ensureManagedPredictionAccountReady({ ...setup(), getAccount: async () => other }),
  ).rejects.toThrow('Managed prediction signer does not match the Nuvra account.');
  expect(writes()).toEqual([0, 0, 0, 0]);
});

test.each(['/setup/status', '/setup/prepare', '/setup/execute', '/predictions/auth', '/approvals/prepare'])(
  'a sign-out while %s is answered writes nothing for the next person, whose own pass runs undisturbed',
  async (step) => {
    const { app, requests, account, writes, pass } = await start();
    const adasAnswer = requests.hold(step);
    const adasPass = pass();
    await adasAnswer.arrived;
    await app.signOut();
    const ben = await app.signIn('ben@example.com');
    const bensAnswer = requests.hold('/setup/status');
    const bensPass = pass();
    await bensAnswer.arrived;

    const before = writes();
    adasAnswer.release();
    await adasPass;
    // Ben's pass still counts as running.
    await pass();
    expect(writes()).toEqual(before);
    expect(profile()?.polymarketProxyAddress).toBeUndefined();
    expect(profileOf(app.sandbox, ben).polymarketProxyAddress).toBeUndefined();
    expect(requests.count('/setup/status')).toBe(2);

    bensAnswer.release();
    await bensPass;
    expect(account()).toMatchObject(READY);
    expect(profile()?.polymarketProxyAddress).toBe(ben.venue);
    expect(captureHandledError).not.toHaveBeenCalled();
  },
);

test('a pass readies linked accounts although the managed one fails, and is repeated only until it has succeeded', async () => {
  const { app, requests, pass } = await start();
  await linkAccounts(app, { ready: false });
  delayApprovals(app.sandbox, 600_000);
  await pass();
  expect(jest.mocked(captureHandledError).mock.calls).toEqual([
    [
      new Error('Polymarket account configuration is still confirming.'),
      expect.objectContaining({ tags: expect.objectContaining({ account_kind: 'managed' }) }),
    ],
  ]);
  const { accounts } = useLinkedPredictionAccountStore.getState();
  expect(accounts.map((linked) => linked.providerAuthentication)).toEqual(['ready', 'ready']);

  delayApprovals(app.sandbox, 0);
  await pass();
  await pass();
  expect(requests.count('/setup/status')).toBe(2);
  await pass('a fresh sign-in');
  expect(requests.count('/setup/status')).toBe(3);
});

describe('answers that the sandbox never gives', () => {
  const typedData = { domain: { chainId: '137' }, types: {}, primaryType: 'Batch', message: {} };
  const signer = {
    address: '0xa' as const,
    signTypedData: async () => '0xtyped' as const,
    signMessage: async () => '0xtext' as const,
  };
  const serviceWith = (operations: object) => operations as Parameters<typeof runPlatformAuth>[0];

  test('a deployment that wants a signature, and a login that is a plain text, are signed', async () => {
    const executeSetup = jest.fn(async () => ({}));
    const verifyAuth = jest.fn(async () => ({}));
    const service = serviceWith({
      prepareSetup: async () => ({ proxyAddress: '0xb', typedData }),
      getAuthMessage: async () => ({ message: 'Hello' }),
      executeSetup,
      verifyAuth,
    });
    expect(await deployDepositWallet(service, signer)).toEqual({ proxyAddress: '0xb', isNew: true });
    expect(executeSetup).toHaveBeenCalledWith({
      address: '0xa',
      signature: '0xtyped',
      walletType: 'deposit',
    });
    await runPlatformAuth(service, signer, 'polymarket');
    expect(verifyAuth).toHaveBeenCalledWith({ signature: '0xtext', message: 'Hello', signerAddress: '0xa' });
  });

  test.each([
    [{ walletType: 'safe', typedData }, 'Deposit wallet approval data was not returned.'],
    [{ typedData, nonce: 0 }, 'Deposit wallet approval data missing typedData or deadline'],
    [{ typedData, deadline: 9 }, 'Polymarket approval payload is unavailable.'],
  ])('approvals %j are not signed', async (prepared, message) => {
    const service = serviceWith({ prepareApprovals: async () => prepared });
    await expect(sendDepositApprovals(service, signer, '0xb')).rejects.toThrow(message);
  });
});
