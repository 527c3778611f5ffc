import { expect, openApp, test } from './app.ts';
import { lookAround, outcomes, prompt } from './marketsTab.ts';

const CARD = 'prediction.marketFeed.card';

for (const who of ['a guest', 'a person']) {
  test(`${who} loads at most 3.9 MB of script before the first card`, async ({ page, openSignedIn }) => {
    await (who === 'a guest' ? lookAround(page) : openSignedIn());
    // Noted in the page: what is fetched once the card stands, when the app is idle, doesn't count.
    await page.goto('/', { waitUntil: 'commit' });
    const card = await page.waitForFunction(
      (id) => document.querySelector(`[data-testid="${id}"]`) !== null && performance.now(),
      CARD,
    );
    const scripts = await page.evaluate(
      (shownAt) =>
        (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
          .filter(({ name, startTime }) => name.endsWith('.js') && startTime < shownAt)
          .map(({ name, decodedBodySize }) => ({ name, decodedBodySize })),
      Number(await card.jsonValue()),
    );
    const bytes = scripts.reduce((sum, { decodedBodySize }) => sum + decodedBodySize, 0);
    expect(bytes).toBeGreaterThan(1_000_000);
    expect(bytes).toBeLessThanOrEqual(3_900_000);
  });
}

test('what the first press opens is fetched before it', async ({ page }) => {
  const fetched = page.waitForResponse(/PredictionBuyInputActionRoute-/);
  await lookAround(page);
  await fetched;
});

test('a sheet and a screen that could not be fetched come with "Try again"', async ({
  page,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource|Loading module/);
  await page.route(/AuthPromptSheet-|SportsSection-/, (route) => route.abort());
  await lookAround(page);
  await page.getByRole('tab', { name: 'Sports' }).click();
  await expect(page.getByTestId('screen.failure')).toBeVisible();
  await page.getByRole('tab', { name: 'Markets' }).click();
  await outcomes(page).first().click();
  const failure = page.getByTestId('sheet.failure').filter({ visible: true }).last();
  await expect(failure).toBeVisible();
  await page.unrouteAll();
  await failure.getByRole('button', { name: 'Try again' }).click();
  await expect(prompt(page)).toBeVisible();
  await prompt(page).getByTestId('authPrompt.header.close').click();
  await page.getByRole('tab', { name: 'Sports' }).click();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByTestId('tab.sports')).toBeVisible();
});

test('"Try again" loads a tab anew that was open during an update', async ({ page, quietConsole }) => {
  quietConsole.allow(/Failed to load resource|Loading module/);
  const oldFile = /AuthPromptSheet-/;
  await page.route(oldFile, (route) => route.fulfill({ status: 404 }));
  await lookAround(page);
  await page.route(new URL('/', page.url()).href, async (route) => {
    await page.unroute(oldFile);
    await route.fulfill({ body: '<script src="/_expo/static/js/web/index-new.js" defer></script>' });
  });
  await outcomes(page).first().click();
  const failure = page.getByTestId('sheet.failure').filter({ visible: true }).last();
  const isLoadedAnew = page.waitForEvent('load');
  await failure.getByRole('button', { name: 'Try again' }).click();
  await isLoadedAnew;
  await outcomes(page).first().click();
  await expect(prompt(page)).toBeVisible();
});

test('a slow sheet shows a loader', async ({ page }) => {
  const { promise: held, resolve: release } = Promise.withResolvers<void>();
  await page.route(/AuthPromptSheet-/, (route) => held.then(() => route.continue()));
  await lookAround(page);
  await outcomes(page).first().click();
  await expect(page.getByTestId('sheet.loading').filter({ visible: true }).last()).toBeVisible();
  release();
  await expect(prompt(page).getByTestId('signIn.sendCode')).toBeInViewport();
});

test('the menu of the feeds opens at the first press, although it loads after the first cards', async ({
  page,
  sandbox,
}) => {
  sandbox.faults.add({ kind: 'late', path: /\/events$/, delayMs: 5000, times: Infinity });
  await openApp(page);
  await page.getByTestId('onboarding.continueAsGuest').click();
  await page.getByTestId('prediction.explore.modePill.trigger').click();
  await expect(page.getByRole('menuitem', { name: 'Ending', exact: true })).toBeVisible();
  await expect(outcomes(page)).toHaveCount(0);
});

test.describe('on a Spanish device, with a slow table of texts', () => {
  test.use({ locale: 'es-ES' });
  test('the first screen speaks the language of the device', async ({ page }) => {
    await page.route(/\/es-/, async (route) => {
      await new Promise((r) => setTimeout(r, 800));
      await route.continue();
    });
    await page.goto('/');
    const guest = page.getByTestId('onboarding.continueAsGuest');
    await guest.waitFor();
    const text = await guest.innerText();
    expect(text).toBe('Explorar sin cuenta');
  });
});
