import { anything } from '@test/anything';
import { signOut } from '@/core/session';
import { secrets } from '@/platform/secrets';
import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox';
import { MPCWalletConnector } from './MPCWalletConnector';
import type { MPCServerWallet } from './mpc/HTTPClient';
import { isMPCAuthExpiredError, isMPCUnauthorizedError, MPCAuthExpiredError } from './mpcErrors';
import { getExtendedMobileStorageAdapter } from './secureStoreAdapter';
import { signInAs } from './signedIn.fixture';

const wallet = (id: string, chain: string, curve?: string): MPCServerWallet => ({
  id,
  chain,
  curve,
  address: `0xAB${id}`,
  publicKey: '',
});

describe('which of the listed wallets the app uses', () => {
  let sandbox: ConnectedSandbox;
  let listed: MPCServerWallet[];
  beforeEach(async () => {
    sandbox = connectSandbox();
    const realFetch = globalThis.fetch;
    globalThis.fetch = async (input, init) => {
      const path = /\/api\/v1\/wallets(\/.*)?$/.exec(String(input));
      if (!path) return realFetch(input, init);
      const data = path[1] ? listed.find(({ id }) => path[1] === `/${id}`) : listed;
      return Response.json({ success: Boolean(data), data });
    };
    await signInAs(sandbox, 'ada@example.com');
    await MPCWalletConnector.getInstance().init(async () => 'token');
  });
  afterEach(async () => {
    await signOut();
    sandbox.disconnect();
  });

  test.each<[string, MPCServerWallet[], string | undefined, string | undefined]>([
    [
      'the one named Solana before any other ed25519 wallet',
      [wallet('a', 'ethereum'), wallet('b-sui', 'sui', 'ed25519'), wallet('c', 'solana')],
      'a',
      'c',
    ],
    ['any ed25519 wallet when none is named Solana', [wallet('b-sui', 'sui', 'ed25519')], undefined, 'b-sui'],
    ['by curve, whatever the chain is called', [wallet('a', 'solana', 'secp256k1')], 'a', undefined],
    ['on other EVM chains, too', [wallet('a', 'sui'), wallet('b', 'bsc')], 'b', 'a'],
    ['none of an empty list', [], undefined, undefined],
  ])('%s', async (_, wallets, evm, solana) => {
    listed = wallets;
    const picked = await MPCWalletConnector.getInstance().syncWallets();
    expect([picked.evm?.walletId, picked.solana?.walletId]).toEqual([evm, solana]);
  });

  test('a wallet is found by its address in any letter case, and remembered', async () => {
    const connector = MPCWalletConnector.getInstance();
    listed = [wallet('a', 'ethereum'), wallet('b', 'polygon')];
    await connector.syncWallets();
    expect((await connector.selectWalletForAddress('evm', '0xabA'))?.walletId).toBe('a');
    expect((await connector.selectWalletForAddress('evm', '0xabB'))?.walletId).toBe('b');
    expect(await connector.selectWalletForAddress('solana', '0xabB')).toBeNull();
    expect(connector.getWalletIds()).toEqual({ evm: 'b', solana: null });
    connector.resetSession();
    await connector.init(async () => 'token');
    expect(connector.getWalletIds()).toEqual({ evm: 'b', solana: null });
    await expect(connector.signHash('solana', await anything.pass(''))).rejects.toThrow(
      'No solana wallet found',
    );
  });

  test('without a token nothing is sent', async () => {
    const connector = MPCWalletConnector.getInstance();
    await connector.init(async () => null);
    await expect(connector.syncWallets()).rejects.toThrow(MPCAuthExpiredError);
    connector.resetSession();
    await expect(connector.syncWallets()).rejects.toThrow('MPC client not initialized');
  });
});

test('everything the wallet keeps is found again, however it was written, and goes with a logout', async () => {
  const storage = getExtendedMobileStorageAdapter();
  await Promise.all(['a', 'b', 'a', 'c'].map((key) => storage.set(key, key)));
  await storage.delete('c');
  expect(await storage.keys()).toEqual(['a', 'b']);
  await MPCWalletConnector.getInstance().logout();
  expect(
    await Promise.all(['nuvra_mpc_a', 'nuvra_mpc_keys_registry'].map((key) => secrets.get(key))),
  ).toEqual([null, null]);
});

test.each<[unknown, boolean]>([
  [{ status: 401 }, true],
  [{ statusCode: 401 }, true],
  [{ response: { status: 401 } }, true],
  [new Error('HTTP 401: Unauthorised'), true],
  [new Error('Request unauthorized'), true],
  [new Error('JWT expired'), true],
  [new Error('Wallet curve unknown: 7a401c'), false],
  [new Error('HTTP 4010'), false],
  [new Error('HTTP 500: '), false],
  ['401', false],
  [null, false],
])('a refused session is told from other failures: %p', (failure, isRefused) => {
  expect(isMPCUnauthorizedError(failure)).toBe(isRefused);
});

test('an expired session is known by its name and by its words', () => {
  expect(isMPCAuthExpiredError({ name: 'MPCAuthExpiredError' })).toBe(true);
  expect(isMPCAuthExpiredError(new Error('Oops: MPC session expired. Please sign in again.'))).toBe(true);
  expect(isMPCAuthExpiredError(new Error('mpc session expired'))).toBe(false);
});
