import type { Locator } from '@playwright/test';
import { expect, openApp, signInByCode, takePictures, test } from './app.ts';
import { lookAround, outcomes, prompt } from './marketsTab.ts';

test.use({ viewport: { width: 1440, height: 900 }, deviceScaleFactor: 1, isMobile: false, hasTouch: false });

const COLUMN = { x: 505, y: 0, width: 430, height: 900 };

async function expectInColumn(target: Locator) {
  await expect(target).toBeInViewport();
  await expect(async () => {
    const { x = Number.NaN, width = Number.NaN } = (await target.boundingBox()) ?? {};
    expect(x).toBeGreaterThanOrEqual(COLUMN.x);
    expect(x + width).toBeLessThanOrEqual(COLUMN.x + COLUMN.width);
  }).toPass({ timeout: 10_000 });
}

test('in a wide window the app stands in one column, with all that is drawn over it', async ({
  page,
  sandbox,
}) => {
  const column = page.getByTestId('app.column');
  await lookAround(page);
  expect(await column.boundingBox()).toEqual(COLUMN);
  await expectInColumn(page.getByTestId('prediction.marketFeed.card').first());
  await expectInColumn(page.getByTestId('tabBar'));
  await takePictures(page, 'wide-markets');

  await outcomes(page).first().click();
  await expectInColumn(prompt(page));
  await expectInColumn(page.getByRole('dialog'));
  await takePictures(page, 'wide-sheet');
  await signInByCode(prompt(page), sandbox, 'wide@example.com');
  await expect(page.getByTestId('authPrompt')).toHaveCount(0);

  await outcomes(page).first().click();
  await expectInColumn(page.getByTestId('input-action.close'));
  await takePictures(page, 'wide-buy');

  // A phone, upright or on its side, keeps its whole screen; what is open stays open.
  for (const size of [
    { width: 390, height: 844 },
    { width: 844, height: 390 },
  ]) {
    await page.setViewportSize(size);
    await expect.poll(() => column.boundingBox()).toEqual({ x: 0, y: 0, ...size });
    await expect(page.getByTestId('input-action.close')).toBeVisible();
  }

  await page.setViewportSize({ width: 1440, height: 900 });
  await openApp(page, '/gallery');
  await page.getByRole('button', { name: 'Warning', exact: true }).click();
  await expectInColumn(page.getByRole('alert').filter({ hasText: 'Low balance' }));
  await takePictures(page, 'wide-toast');
  await page.getByRole('button', { name: 'More', exact: true }).last().click();
  await expectInColumn(page.getByRole('menu'));
  await takePictures(page, 'wide-menu');
});
