import { expect, takePictures, test } from './app.ts';

test('a bridge and a request with a lost answer each keep one toast, which becomes their outcome', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/gallery');
  const press = (id: string) => page.getByTestId(`gallery.trackers.${id}`).dispatchEvent('click');
  const toast = (text: string) => page.getByRole('alert').filter({ hasText: text });

  await page.getByTestId('gallery.trackers.request').scrollIntoViewIfNeeded();
  await press('bridge');
  await expect(toast('Transfer in progress')).toContainText('25.00 Cash -> USDC on Base');
  await press('request');
  await expect(toast('Confirmation pending')).toBeVisible();
  await takePictures(page, 'trackers-running');

  await press('bridge.success');
  await expect(toast('Transfer complete!')).toBeVisible();
  await press('request.retry_blocked');
  await expect(toast('Transfer needs attention')).toContainText('Do not resend');
  await takePictures(page, 'trackers-ended');
  await expect(toast('Transfer in progress')).toHaveCount(0);
  await expect(toast('Confirmation pending')).toHaveCount(0);
});
