import { router } from 'expo-router';
import { DEVELOPER_PAGES } from '@/shell/routes/DeveloperRoutes';
import { launch, settle, shown, signIn, visitedRoutes } from './phone';

beforeAll(() => signIn());

// One route serves them all, so opening every route opens only one of them.
test.each(DEVELOPER_PAGES)('the developer page "%s" opens', async (page) => {
  await launch();
  router.push(`/developer/${page}` as '/developer/menu');
  await settle();
  expect(visitedRoutes.has('developer/[page]')).toBe(true);
  const route = await shown('route:developer/[page]');
  expect(route).toHaveTextContent(/\S/);
  expect(route).not.toHaveTextContent('Page not found');
});
