import { personByEmail } from '@sandbox/world/people/people.ts';
import { profileOf } from '@sandbox/world/people/profiles.ts';
import { router } from 'expo-router';
import { useSettingUpStore } from '@/features/onboarding/settingUp';
import { OPEN_TO_STRANGERS } from '@/shell/routes/frontDoor';
import { sandbox } from './outside';
import { launch, ROUTES, settle, shown, signIn, until, visitedRoutes } from './phone';

test('strangers come in by the front door, but for the screens that are open to them', async () => {
  const open = [...OPEN_TO_STRANGERS];
  expect(ROUTES).toEqual(expect.arrayContaining(open.filter((name) => name !== '(wallet)')));

  await launch();
  for (const path of ['/chat/global', '/prediction/any', '/sports', '/guilds', '/transfer-action'] as const) {
    router.push(path);
    await settle();
    await shown('onboarding');
  }
  expect([...visitedRoutes].filter((route) => !open.includes(route))).toEqual(['(wallet)/index']);
  router.push('/guides/up-or-down');
  await shown('guide');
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
