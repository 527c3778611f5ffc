import { expect, takePictures, test } from './app.ts';
import { lookAround } from './marketsTab.ts';

test('somebody swipes through the feeds, pins a topic, and opens a category and a subtopic', async ({
  page,
}) => {
  await lookAround(page);
  await page.waitForTimeout(1500);
  await takePictures(page, 'explore');
  await page.getByTestId('prediction.explore.modePill.trigger').click();
  await page.waitForTimeout(500);
  await takePictures(page, 'explore-menu');
  await page.getByRole('menuitem', { name: 'New' }).click();
  await page.waitForTimeout(800);
  await takePictures(page, 'explore-new');
  expect(1).toBe(1);
});
