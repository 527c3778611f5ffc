import { addressesOf } from '@sandbox/world/people/wallets.ts';
import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { useMPCWallet } from './MPCWalletProvider';
import { signInAs } from './signedIn.fixture';

test("the screens see the wallets of whoever is signed in, and nobody else's", async () => {
  const { result, sandbox, signOut } = await renderAppHook(useMPCWallet, { user: 'signed-out' });
  const shown = () => {
    const { isConnected, addresses } = result.current;
    return isConnected ? `${addresses.evm} ${addresses.solana}` : 'no wallet';
  };
  expect(shown()).toBe('no wallet');
  for (const email of ['ada@example.com', 'ben@example.com', 'ada@example.com']) {
    const { subject } = await act(() => signInAs(sandbox, email));
    await waitFor(() => expect(addressesOf(sandbox, subject)).toBeDefined());
    const { evm, solana } = addressesOf(sandbox, subject) ?? {};
    await waitFor(() => expect(shown()).toBe(`${evm} ${solana}`));
    expect(await act(() => result.current.signHash('evm', btoa('x'.repeat(32))))).toHaveLength(88);
    await signOut();
    expect(shown()).toBe('no wallet');
    await expect(result.current.signHash('evm', '')).rejects.toThrow('MPC evm wallet is not available');
  }
});
