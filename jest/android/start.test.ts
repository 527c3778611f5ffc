import { personByEmail } from '@sandbox/world/people/people.ts';
import { profileOf } from '@sandbox/world/people/profiles.ts';
import { router } from 'expo-router';
import { useSettingUpStore } from '@/features/onboarding/settingUp';
import { sandbox } from './outside';
import { launch, settle, shown, signIn, until, visitedRoutes } from './phone';

test.each([
  ['you/surprise-bonus', '/you/surprise-bonus'],
  ['chat/[roomId]', '/chat/global'],
  ['ask/exact', '/ask/exact'],
] as const)('a visitor with a link to %s comes in by the front door', async (route, path) => {
  await launch();
  router.push(path);
  await until('the route is mounted', () => visitedRoutes.has(route));
  await settle();
  await shown('onboarding');
});

test('somebody whose profile doesn’t speak of the app’s wallets starts among the markets, and can’t go back', async () => {
  const { email } = await signIn();
  profileOf(sandbox, personByEmail(sandbox, email).person).isMPC = false;
  await launch();
  await shown('tab.markets');
  await settle();
  await until('the entry is done', () => useSettingUpStore.getState().subject === null);
  expect(router.canGoBack()).toBe(false);
  router.push('/');
  await shown('tab.markets');
});
