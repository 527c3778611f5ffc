import { expect, openApp, test } from './app.ts';

for (const [scheme, background] of [
  ['light', 'rgb(242, 242, 242)'],
  ['dark', 'rgb(20, 20, 20)'],
] as const) {
  test(`the first screen follows the device's ${scheme} scheme`, async ({ page }, info) => {
    await page.emulateMedia({ colorScheme: scheme });
    await openApp(page);
    await expect(page.getByRole('heading').first()).toBeVisible();
    await expect(page.getByTestId('app.root')).toHaveCSS('background-color', background);
    await page.screenshot({ path: info.outputPath(`start-${scheme}.png`) });
  });
}

test('no change of the scheme passes by whoever reads it meanwhile', async ({ page }) => {
  await openApp(page);
  const heard = await page.evaluateHandle(() => {
    const schemes: boolean[] = [];
    const query = matchMedia('(prefers-color-scheme: dark)');
    query.addEventListener('change', ({ matches }) => schemes.push(matches));
    const readOn = () => {
      for (const end = performance.now() + 8; performance.now() < end; ) query.matches;
      setTimeout(readOn);
    };
    readOn();
    return schemes;
  });
  const schemes: boolean[] = [];
  for (let change = 0; change < 20; change += 1) {
    schemes.push(change % 2 === 0);
    await page.emulateMedia({ colorScheme: schemes.at(-1) ? 'dark' : 'light' });
    await expect.poll(() => heard.jsonValue()).toEqual(schemes);
  }
});

test('a font that cannot be loaded does not hold the app back', async ({ page, quietConsole }) => {
  quietConsole.allow(/Failed to load resource|font|ttf/i);
  await page.route(/\.ttf/, (route) => route.abort());
  await openApp(page);
  await expect(page.getByRole('heading').first()).toBeVisible();
});
