import type { Page } from '@playwright/test';
import { expect, newest, openApp, takePictures, test } from './app.ts';
import { boxOf, endOfLine } from './drawnCharts.ts';

const lab = (page: Page, id: string) => newest(page, `developer.chartLab.${id}`);

// Without a GPU the processor draws every frame.
const SLOW = { timeout: 40_000 };

const ACCENT = '#3B5CCC';
const RISING = '#117A37';
/** By mode: its charts, each with a colour that only its canvas has. */
const MODES = {
  line: { chart: ACCENT },
  candle: { chart: RISING },
  multi: { chart: '#60A5FA' },
  transition: { chart: ACCENT },
  orders: { chart: ACCENT },
  overlay: { chart: ACCENT },
  sparklines: { nuvra: '#36D399', market: '#60A5FA', benchmark: '#F59E0B', flat: '#686868' },
  states: { loading: ACCENT, empty: '#969696' },
};

test('every mode of the chart lab draws', async ({ page }) => {
  await openApp(page, '/developer/chart-lab');
  const expectColor = (chart: string, color: string) =>
    expect.poll(() => endOfLine(page, lab(page, `${chart}.plot`), color), SLOW).not.toBeNull();
  for (const [mode, charts] of Object.entries(MODES)) {
    await lab(page, `mode.${mode}`).click();
    for (const [chart, color] of Object.entries(charts)) await expectColor(chart, color);
    await takePictures(page, `chart-lab-${mode}`);
  }
  await lab(page, 'mode.transition').click();
  await lab(page, 'toCandles').click();
  await expectColor('candles', RISING);
  await takePictures(page, 'chart-lab-transition-candles');
});

test('the chart draws with every feature on, in either theme', async ({ page }) => {
  await openApp(page, '/developer/chart-lab');
  const switches = newest(page, 'developer.chartLab').getByRole('switch');
  for (const one of await switches.all()) {
    const name = await one.getAttribute('aria-label');
    const isStill = name === 'Static mode' || name === 'Loading';
    if (!isStill && !(await one.isChecked())) await one.click();
  }
  await expect(lab(page, 'message')).toHaveText(/^Feed tick \d+: /);
  await lab(page, 'feed').click();
  await lab(page, 'reset').click();
  const plot = lab(page, 'chart.plot');
  await expect.poll(() => endOfLine(page, plot, ACCENT), SLOW).not.toBeNull();
  await lab(page, 'closeUp').click();
  await takePictures(page, 'chart-lab-everything');
  await page.getByRole('tab', { name: 'Dark' }).click();
  await expect.poll(() => endOfLine(page, plot, '#82A6FF'), SLOW).not.toBeNull();
  await lab(page, 'isStatic').click();
  await expect.poll(() => endOfLine(page, plot, '#82A6FF'), SLOW).not.toBeNull();
  await takePictures(page, 'chart-lab-other-theme');
});

test('a hundred ticks leave 240 points in rising time, and a hidden series stays hidden', async ({
  page,
}) => {
  await openApp(page, '/developer/chart-lab');
  await lab(page, 'mode.multi').click();
  const market = lab(page, 'chart.legend.market');
  await market.click();
  await expect(lab(page, 'message')).toHaveText('market hidden');
  const tick = lab(page, 'tick');
  for (let count = 1; count <= 100; count += 1) {
    await tick.click();
    await expect(lab(page, 'message')).toContainText(`Feed tick ${count}: $`);
  }
  await expect(lab(page, 'history')).toHaveText('240 points, 239 minutes');
  await expect(market).not.toBeChecked();
  await takePictures(page, 'chart-lab-fed');
  await lab(page, 'reset').click();
  await expect(lab(page, 'history')).toHaveText('180 points, 179 minutes');
  await expect(market).toBeChecked();
});

test('the reticle orders at the price that a held finger chose', async ({ page }) => {
  await openApp(page, '/developer/chart-lab');
  await lab(page, 'mode.orders').click();
  const plot = lab(page, 'chart.plot');
  await expect.poll(() => endOfLine(page, plot, ACCENT), SLOW).not.toBeNull();
  const { x, y, width, height } = await boxOf(plot);
  const action = lab(page, 'chart.action');
  for (const [share, side] of [
    [0.05, 'sell'],
    [0.8, 'buy'],
  ] as const) {
    await page.mouse.move(x + width * 0.4, y + height * share);
    await page.mouse.down();
    await page.mouse.move(x + width * 0.5, y + height * share, { steps: 4 });
    await page.mouse.up();
    await action.click();
    await expect(lab(page, 'message')).toHaveText(
      new RegExp(`^Order reticle ${side} \\$\\d+\\.\\d[05] at \\d\\d:\\d\\d$`),
    );
    await expect(action).toBeVisible();
  }
  await takePictures(page, 'chart-lab-reticle');
});
