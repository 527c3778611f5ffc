import { router } from 'expo-router';
import { useCashOutAttemptStore } from '@/features/transfers/cashOut/attemptStore';
import { launch, press, settle, shown, signIn } from './phone';

test('every step of a cash-out is drawn', async () => {
  const person = await signIn();
  await launch();
  router.push('/transfer-action?flow=cash-out');
  await shown('cashout.amount');
  await settle();
  for (const key of '50') await press(`number-keyboard.${key}`);
  await press('cashout.review');
  await shown('cashout.confirmation');
  await settle();
  const account = String(person.id);
  useCashOutAttemptStore
    .getState()
    .start(account, { cashOutId: 'from-before', ownerAccount: account, createdAt: Date.now() });
  await shown('cashout.status');
  await press('cashout.start-over');
  await shown('cashout.amount');
});
