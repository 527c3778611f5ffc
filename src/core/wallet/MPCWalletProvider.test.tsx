import { addressesOf } from '@sandbox/wallets/wallets.ts';
import { act, render, screen, waitFor } from '@testing-library/react';
import { signOut } from '@/core/session';
import { connectSandbox } from '../../../jest/sandbox';
import { MPCWalletProvider, useMPCWallet } from './MPCWalletProvider';
import { signInAs } from './signedIn.fixture';

let sign: ReturnType<typeof useMPCWallet>['signHash'];

function Account() {
  const { isConnected, addresses, signHash } = useMPCWallet();
  sign = signHash;
  return <output>{isConnected ? `${addresses.evm} ${addresses.solana}` : 'no wallet'}</output>;
}

test("the screens see the wallets of whoever is signed in, and nobody else's", async () => {
  const sandbox = connectSandbox();
  render(
    <MPCWalletProvider>
      <Account />
    </MPCWalletProvider>,
  );
  const account = screen.getByRole('status');
  expect(account).toHaveTextContent('no wallet');
  for (const email of ['ada@example.com', 'ben@example.com', 'ada@example.com']) {
    const { subject } = await act(() => signInAs(sandbox, email));
    await waitFor(() => expect(addressesOf(sandbox, subject)).toBeDefined());
    const { evm, solana } = addressesOf(sandbox, subject) ?? {};
    await waitFor(() => expect(account).toHaveTextContent(`${evm} ${solana}`));
    expect(await act(() => sign('evm', btoa('x'.repeat(32))))).toHaveLength(88);
    await act(() => signOut());
    expect(account).toHaveTextContent('no wallet');
    await expect(sign('evm', '')).rejects.toThrow('MPC evm wallet is not available');
  }
  sandbox.disconnect();
});
