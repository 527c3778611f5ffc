import type { Sandbox } from '@sandbox/sandbox.ts';
import { linkTestAccounts } from '@sandbox/testing/linkTestAccounts.ts';
import { TEST_KEY } from '@sandbox/world/venue/linkedAccounts.ts';
import { useAuthStore } from '@/core/auth/authStore';
import { noteLinkedAccounts } from '@/core/trading/linked/knownAccounts';
import { loadLinkedAccounts } from '@/core/trading/linked/loadLinkedAccounts';
import { linkedPredictionAccountSigner } from '@/core/trading/linked/signer/linkedPredictionAccountSigner';

const imported: { userId: string; signerAddress: string }[] = [];

/**
 * Gives the signed-in person two linked accounts, with $120 and $45: ready to trade, their key on the device, and in
 * the store. The managed account stays the trading account.
 */
export async function linkAccounts(
  { sandbox, person }: { sandbox: Sandbox; person: { id: string } },
  { ready = true, withKey = true } = {},
) {
  const accounts = linkTestAccounts(sandbox, person.id, { ready });
  const signer = {
    userId: String(useAuthStore.getState().user?.id),
    signerAddress: accounts[0].signerAddress,
  };
  imported.push(signer);
  if (withKey) {
    await linkedPredictionAccountSigner.import({
      ...signer,
      material: { kind: 'private_key', value: TEST_KEY },
    });
  }
  await noteLinkedAccounts(signer.userId, await loadLinkedAccounts(signer.userId));
  return accounts;
}

// Keys outlive a sign-out, and would be there for the next test.
afterEach(async () => {
  for (const { userId, signerAddress } of imported.splice(0)) {
    await linkedPredictionAccountSigner.remove(userId, signerAddress);
  }
});
