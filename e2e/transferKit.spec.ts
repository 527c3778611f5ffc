import { expect, openApp, shown, takePictures, test } from './app.ts';

// The smallest phone: what fits here fits everywhere.
test.use({ viewport: { width: 360, height: 640 } });

test('the pieces of the screens that move money', async ({ page }) => {
  await openApp(page, '/gallery');
  const section = page.getByTestId('gallery.transferKit');
  const show = async (text: string) => {
    await section.getByText(text, { exact: true }).evaluate((title) => title.scrollIntoView());
    await takePictures(page, text.toLowerCase().replaceAll(/\W+/g, '-'));
  };
  for (const name of ['Rows and notices', 'Progress', 'Deposit errors', 'Orders at a provider'])
    await show(name);

  await section.getByTestId('transfer.source.amount').click();
  await section.getByTestId('transfer.source').getByRole('button', { name: '50%' }).click();
  await expect(section.getByTestId('transfer.source')).toContainText('$60');
  await section.getByTestId('transfer.destination.amount').click();
  await expect(section.getByTestId('transfer.destination.panel')).toHaveAttribute('aria-pressed', 'true');
  await show('A transfer’s two ends');

  await section.getByPlaceholder('Search crypto').fill(' bnb ');
  await expect(section.getByTestId(/^transfer\.asset\./)).toHaveCount(2);
  await section.getByPlaceholder('Search crypto').fill('usd coin');
  await section.getByTestId('transfer.asset.base-USDC').click();
  await expect(section.getByTestId('gallery.transferKit.picked')).toHaveText('base-USDC');
  await section.getByPlaceholder('Search crypto').fill('');
  await show('Assets');
});

test('a sale: first how much, then what it brings', async ({ page }) => {
  await openApp(page, '/gallery');
  await page.getByTestId('gallery.transferKit.sell').click();
  const amount = shown(page, 'sell.amount');
  const next = amount.getByTestId('sell.amount.continue');
  await expect(next).toBeDisabled();
  await page.keyboard.type('87.9');
  await expect(amount.getByTestId('sell.amount.hint')).toHaveText('That is more than you have available.');
  await expect(next).toBeDisabled();
  await amount.getByTestId('sell.amount.max').click();
  await expect(amount.getByTestId('sell.amount.hint')).toHaveText('You get about $21.40');
  await takePictures(page, 'sell-amount');
  await next.click();
  const review = shown(page, 'sell.review');
  await expect(review).toContainText('0.0214 POL');
  await takePictures(page, 'sell-review');
});

test('an order at a provider is told of over every screen, until it is put aside', async ({
  openSignedIn,
  page,
  quietConsole,
}) => {
  // No provider knows the gallery's order.
  quietConsole.allow(/Failed to load resource/);
  await openSignedIn('/gallery');
  await page.getByTestId('gallery.transferKit.order').click();
  // The gallery has samples of its own; the banner is drawn after them.
  const banner = page.getByTestId('ramp.status').last();
  await expect(banner).toBeInViewport({ ratio: 1 });
  await takePictures(page, 'order');
  await banner.getByRole('button', { name: 'Hide' }).click();
  const tab = page.getByTestId('ramp.status.expand').last();
  await expect(tab).toBeInViewport({ ratio: 1 });
  await takePictures(page, 'order-aside');
  // What lies beside it can be pressed.
  const isInTheWay = (node: Element) =>
    document.elementFromPoint(20, node.getBoundingClientRect().top + 10)?.contains(node);
  expect(await tab.evaluate(isInTheWay)).toBe(false);
  await tab.click();
  await expect(banner).toBeInViewport({ ratio: 1 });
});
