import { EVM_NATIVE_TOKEN_ADDRESS } from '@/core/chains/nativeTokens';
import { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { secureStorage } from '@/core/sdk/secureStorage';
import { getAccessToken, onUnauthorized, signOut } from '@/core/session';
import { type ConnectedSandbox, connectSandbox } from '../../../../jest/sandbox';
import { PinLockedError, PinRequiredError, PinValidationError } from '../credentials/credentialErrors';
import { isMPCAuthExpiredError } from '../mpcErrors';
import { useMPCStore } from '../mpcStore';
import { signInAs } from '../signedIn.fixture';
import { syncManagedWallets } from '../syncManagedWallets';
import { secureCoreService } from './secureCoreService';
import { MPCPinRequiredError } from './securityErrors';

const CONTEXT = { reason: 'transaction' } as const;

let sandbox: ConnectedSandbox;
beforeEach(() => {
  sandbox = connectSandbox();
});
afterEach(async () => {
  await signOut();
  sandbox.disconnect();
});

test('the wallet signs once there is a wallet, an SDK and a living session', async () => {
  const account = () => secureCoreService.getEvmAccountForSigning(CONTEXT);
  await expect(account()).rejects.toThrow('No wallet available');
  await signInAs(sandbox, 'ada@example.com');
  await syncManagedWallets('ada@example.com');
  await expect(account()).rejects.toThrow('SDK not initialized');
  expect(await secureCoreService.isWalletAccessible()).toBe(false);

  const auth = { getAccessToken, onUnauthorized };
  const sdk = new NuvraSDK({ baseUrl: 'http://localhost:8787/api', auth }, secureStorage);
  secureCoreService.initialize(sdk);
  expect(secureCoreService.getSDK()).toBe(sdk);
  const { wallets } = useMPCStore.getState();
  expect((await account()).address).toBe(wallets.evm?.address);
  expect(await secureCoreService.isWalletAccessible()).toBe(true);

  await signOut();
  useMPCStore.getState().actions.setWallets(wallets);
  expect([await secureCoreService.isWalletAccessible(), secureCoreService.isMPCWalletUnlocked()]).toEqual([
    false,
    false,
  ]);
  expect(isMPCAuthExpiredError(await account().catch((error) => error))).toBe(true);
});

test('failures are put into words for the person', () => {
  jest.spyOn(Date, 'now').mockReturnValue(1_000_000);
  const said = [
    new MPCPinRequiredError(),
    new PinRequiredError(),
    new PinValidationError(0),
    new PinLockedError(1_001_500),
    new PinLockedError(999_000),
    new Error('As it is'),
    new Error(''),
    'a text',
  ].map(secureCoreService.resolveSecurityError);
  expect(said).toEqual([
    'Please unlock your wallet first',
    'PIN authentication required',
    'Invalid PIN. 0 attempts remaining.',
    'PIN entry locked. Try again in 2 seconds.',
    'PIN entry temporarily locked.',
    'As it is',
    'Secure operation failed',
    'Secure operation failed',
  ]);
  jest.restoreAllMocks();
});

test('a token is a coin only when its record does not say otherwise', () => {
  const coin = { chainID: 'bsc', address: EVM_NATIVE_TOKEN_ADDRESS };
  expect(secureCoreService.isNativeEvmToken(coin)).toBe(true);
  expect(secureCoreService.isNativeEvmToken({ ...coin, is_native: false })).toBe(false);
  expect(() => secureCoreService.getEvmService('arbitrum')).toThrow('Unsupported EVM chain: arbitrum');
});
