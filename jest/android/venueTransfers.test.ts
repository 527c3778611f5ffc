import { router } from 'expo-router';
import { launch, press, settle, shown, signIn } from './phone';

test('every step of a deposit to a venue, and of a withdrawal, is drawn', async () => {
  await signIn();
  await launch();
  router.push('/transfer-action?flow=prediction-withdraw');
  await shown('withdraw.entry.screen');
  router.replace('/transfer-action?flow=prediction-withdraw&destinationChainId=56');
  await shown('withdraw.form');
  await settle();
  for (const key of '25') await press(`number-keyboard.${key}`);
  await press('withdraw.review');
  await shown('withdraw.confirm');
  router.replace('/transfer-action?flow=prediction-deposit&platform=hyperliquid');
  await shown('venueDeposit.form');
  await settle();
  for (const key of '25') await press(`number-keyboard.${key}`);
  await press('venueDeposit.review');
  await shown('venueDeposit.confirm');
  router.replace('/transfer-action?flow=prediction-withdraw&mode=moveToDeposit');
  await shown('moveToDeposit');
  await settle();
});
