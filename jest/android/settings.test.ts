import { router } from 'expo-router';
import { SETTINGS_PAGES } from '@/shell/routes/SettingsRoutes';
import { launch, settle, shown, signIn, visitedRoutes } from './phone';

beforeAll(() => signIn());

// One route serves them all, so opening every route opens only one of them.
test.each(SETTINGS_PAGES)('the settings page "%s" opens', async (page) => {
  await launch();
  router.push(`/settings/${page}` as '/settings');
  await settle();
  expect(visitedRoutes.has('settings/[...page]')).toBe(true);
  const route = await shown('route:settings/[...page]');
  expect(route).toHaveTextContent(/\S/);
  expect(route).not.toHaveTextContent('Page not found');
});
