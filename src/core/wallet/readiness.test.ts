import { startTestApp } from '@test/testApp';
import { signOut } from '@/core/session';
import { OwnerChangedError } from '@/core/session/owner';
import { MPCAuthExpiredError } from './mpcErrors';
import { ensureMPCReadyForAction, withMPCAuthRetry } from './readiness';
import { signInAs } from './signedIn.fixture';

test('a refusal that comes after somebody else has signed in says nothing of their session', async () => {
  const { sandbox } = await startTestApp();
  await ensureMPCReadyForAction({ chain: 'evm' });
  let tries = 0;
  const signature = withMPCAuthRetry(async () => {
    tries += 1;
    if (tries === 2) {
      await signOut();
      await signInAs(sandbox, 'ben@example.com');
    }
    throw new MPCAuthExpiredError();
  });
  await expect(signature).rejects.toBeInstanceOf(OwnerChangedError);
  expect(tries).toBe(2);
});
