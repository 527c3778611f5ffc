import { connectSandbox } from '../../../jest/sandbox';
import { useMPCStore } from './mpcStore';
import { signInAs } from './signedIn.fixture';
import { syncManagedWallets } from './syncManagedWallets';

test('x', async () => {
  const sandbox = connectSandbox();
  console.warn(await signInAs(sandbox, 'ada@example.com'));
  await syncManagedWallets('ada@example.com');
  console.warn(JSON.stringify(useMPCStore.getState()), sandbox.told);
});
