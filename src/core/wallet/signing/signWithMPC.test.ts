/*
 * Checks that a signature asked for under one sign-in is refused once somebody else has signed in.
 * Ada asks for two while the hashing library is held back, then leaves; Ben comes in with his own
 * wallets, and only then does the library arrive.
 */
import { anything } from '@test/anything';
import { signOut } from '@/core/session';
import { OwnerChangedError } from '@/core/session/owner';
import { connectSandbox } from '../../../../jest/sandbox';
import { signInAs } from '../signedIn.fixture';
import { syncManagedWallets } from '../syncManagedWallets';
import { signSafeTxHashWithMPC, signTypedDataWithMPC } from './signWithMPC';

// A part of the app that is still on its way when it is needed, as over a slow network.
jest.mock('viem/utils', () => {
  // The mocked module is itself a promise, so an import() of it waits until arrive is called.
  const { promise, resolve } = Promise.withResolvers<void>();
  const library = promise.then(() => jest.requireActual('viem/utils'));
  return Object.assign(library, { __esModule: true, arrive: resolve });
});

test('nobody signs what the person before them has asked for', async () => {
  const sandbox = connectSandbox();
  const comeIn = async (email: string) => {
    await signInAs(sandbox, email);
    await syncManagedWallets(email);
  };
  await comeIn('ada@example.com');
  const types = { Order: [{ name: 'amount', type: 'uint256' }] };
  // The expectations are attached at once, so that no rejection is without a handler when it
  // comes.
  const asked = [
    signTypedDataWithMPC({ domain: {}, types, message: { amount: 1n } }, anything),
    signSafeTxHashWithMPC(`0x${'11'.repeat(32)}`, anything),
  ].map((signing) => expect(signing).rejects.toBeInstanceOf(OwnerChangedError));
  await signOut();
  await comeIn('ben@example.com');
  jest.requireMock<{ arrive(): void }>('viem/utils').arrive();
  await Promise.all(asked);
  await signOut();
  sandbox.disconnect();
});
