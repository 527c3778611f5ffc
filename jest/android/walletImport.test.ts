import { linkedAccountsOf, TEST_PHRASE } from '@sandbox/world/venue/linkedAccounts.ts';
import { userEvent } from '@testing-library/react-native';
import { type Href, router } from 'expo-router';
import { linkedPredictionAccountSigner } from '@/core/trading/linked/signer/linkedPredictionAccountSigner';
import { sandbox } from './outside';
import { launch, press, settle, shown, signIn } from './phone';

test('a recovery phrase brings its accounts to the phone, with their key', async () => {
  const ada = await signIn();
  await launch();
  router.push('/connected-accounts?add=1' as Href);
  await press('connectedAccounts.add.crypto');
  await userEvent.paste(await shown('connectedAccounts.import.field'), TEST_PHRASE);
  await press('connectedAccounts.import.submit');
  await shown('connectedAccounts.success');
  await settle();
  const [account] = linkedAccountsOf(sandbox, ada.id);
  expect(await linkedPredictionAccountSigner.isAvailable(ada.id, account?.signer ?? '')).toBe(true);
});
