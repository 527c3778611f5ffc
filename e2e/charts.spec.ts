import type { Locator, Page } from '@playwright/test';
import { expect, openApp, test } from './app.ts';
import { boxOf, endOfLine } from './drawnCharts.ts';

// Without a GPU the processor draws every frame, and a canvas can hang on closing.
const SLOW = { timeout: 40_000 };

/** The colours of the specimen's first two series. */
const COLORS = {
  light: { harbour: '#08786B', summit: '#3B5CCC' },
  dark: { harbour: '#2DD4BF', summit: '#82A6FF' },
};

async function showChart(page: Page, testID: string): Promise<Locator> {
  const plot = page.getByTestId(`${testID}.plot`);
  await plot.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  return plot;
}

for (const colorScheme of ['light', 'dark'] as const) {
  test(`a chart of several series follows live values, scrubs and toggles a series (${colorScheme})`, async ({
    page,
  }) => {
    await page.emulateMedia({ colorScheme });
    await openApp(page, '/gallery');
    const plot = await showChart(page, 'gallery.series');
    await expect(plot).toHaveAccessibleName('Chances of three teams');
    const endOf = (id: 'harbour' | 'summit') => endOfLine(page, plot, COLORS[colorScheme][id]);
    const leader = async () => {
      const [harbour, summit] = [await endOf('harbour'), await endOf('summit')];
      if (harbour === null || summit === null) return 'nobody';
      return harbour < summit ? 'harbour' : 'summit';
    };
    await expect.poll(leader, SLOW).toBe('harbour');

    const chip = page.getByTestId('gallery.series.legend.summit');
    const firstText = await chip.innerText();
    const tick = page.getByTestId('gallery.series.tick');
    await tick.click();
    await tick.click();
    await expect.poll(leader, SLOW).toBe('summit');
    await expect(chip).not.toHaveText(firstText);

    const sample = page.getByTestId('gallery.series.sample');
    const { x, y, width, height } = await boxOf(plot);
    const scrubTo = (share: number) => page.mouse.move(x + width * share, y + height / 2, { steps: 4 });
    await scrubTo(0.1);
    await page.mouse.down();
    await scrubTo(0.25);
    await expect(sample).toHaveText(/^Harbour [\d.]+% · Summit [\d.]+% · Valley Wanderers [\d.]+%$/);
    const early = await sample.innerText();
    await scrubTo(0.5);
    await expect(sample).not.toHaveText(early);
    await page.screenshot({ path: test.info().outputPath(`scrubbing-${colorScheme}.png`) });
    await page.mouse.up();
    await expect(sample).toHaveText('Drag across the chart');

    // A hidden series stays hidden through fresh data, and is left out of the scrub.
    await chip.click();
    await expect(chip).not.toBeChecked();
    await expect.poll(() => endOf('summit'), SLOW).toBeNull();
    const hiddenText = await chip.innerText();
    await tick.click();
    await expect(chip).not.toHaveText(hiddenText);
    await expect(chip).not.toBeChecked();
    await scrubTo(0.1);
    await page.mouse.down();
    await scrubTo(0.3);
    await expect(sample).toHaveText(/^Harbour [\d.]+% · Valley Wanderers [\d.]+%$/);
    await page.mouse.up();
    await chip.click();
    await expect.poll(leader, SLOW).toBe('summit');
  });
}

test('the engine comes with the first chart; without it the page works, and the chart can try again', async ({
  page,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to (load resource|fetch)/);
  let asked = 0;
  await page.route('**/canvaskit.wasm', (route) => {
    asked += 1;
    return route.abort();
  });
  await openApp(page, '/gallery');
  const plot = page.getByTestId('gallery.series.plot');
  const { height } = await boxOf(plot);
  expect(asked).toBe(0);

  await showChart(page, 'gallery.series');
  const retry = page.getByTestId('gallery.series.retry');
  await expect(retry).toBeVisible();
  expect((await boxOf(plot)).height).toBe(height);
  const chip = page.getByTestId('gallery.series.legend.summit');
  await chip.click();
  await expect(chip).not.toBeChecked();

  await page.unroute('**/canvaskit.wasm');
  await retry.click();
  await expect.poll(() => endOfLine(page, plot, COLORS.light.harbour), SLOW).not.toBeNull();
});

test('a chart of one value scrolls back in time, returns, and acts on the price that a held finger chose', async ({
  page,
}) => {
  await openApp(page, '/gallery');
  await page.getByTestId('gallery.candles.choose').click();
  const plot = await showChart(page, 'gallery.candles');
  // Its badge has this colour.
  await expect.poll(() => endOfLine(page, plot, COLORS.light.summit), SLOW).not.toBeNull();
  const { x, y, width, height } = await boxOf(plot);

  const returnToLive = page.getByTestId('gallery.candles.live');
  // On a busy machine the pause before the first move can pass for a held finger.
  await expect(async () => {
    await page.mouse.move(x + width * 0.3, y + height / 3);
    await page.mouse.down();
    await page.mouse.move(x + width * 0.6, y + height / 3, { steps: 6 });
    await page.mouse.up();
    await expect(returnToLive).toBeVisible({ timeout: 3000 });
  }).toPass(SLOW);
  await returnToLive.click();
  await expect(returnToLive).toHaveCount(0);

  const action = page.getByTestId('gallery.candles.action');
  await page.mouse.move(x + width * 0.4, y + height / 2);
  await page.mouse.down();
  await expect(action).toHaveText(/^\+ 10\d\.\d[05]$/);
  await page.mouse.up();
  const price = Number((await action.innerText()).slice(2));
  await action.click();
  await expect(page.getByTestId('gallery.line.pressed')).toHaveText(`An order at ${price}`);
  await expect(action).toHaveCount(0);
});

test('a finger that rests on a chart scrubs, and one that moves up scrolls the page', async ({ page }) => {
  await openApp(page, '/gallery');
  const plot = await showChart(page, 'gallery.series');
  await expect.poll(() => endOfLine(page, plot, COLORS.light.harbour), SLOW).not.toBeNull();
  const { x, y } = await boxOf(plot);
  const sample = page.getByTestId('gallery.series.sample');
  const glass = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', up = 0) =>
    glass.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: x + 100, y: y + 150 - up }],
    });

  await touch('touchStart');
  await expect(sample).toHaveText(/^Harbour/);
  await touch('touchEnd');
  await expect(sample).toHaveText('Drag across the chart');

  await touch('touchStart');
  for (let up = 30; up <= 150; up += 30) await touch('touchMove', up);
  await touch('touchEnd');
  await expect.poll(async () => (await boxOf(plot)).y).toBeLessThan(y - 50);
  await expect(sample).toHaveText('Drag across the chart');
});
