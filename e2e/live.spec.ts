import type { Page } from '@playwright/test';
import { expect, openApp, test } from './app.ts';

/** The prices that stand on the cards right now. */
const prices = (page: Page) =>
  page
    .getByTestId('tab.markets')
    .innerText()
    .then((text) => text.match(/\d+¢/g)?.join(' ') ?? '');

async function expectMoving(page: Page) {
  const before = await prices(page);
  expect(before).not.toBe('');
  await expect.poll(() => prices(page), { timeout: 20_000 }).not.toBe(before);
}

test('cards follow the market, say when they cannot, and catch up by themselves', async ({
  page,
  quietConsole,
}) => {
  quietConsole.allow(/WebSocket/);
  let isCut = false;
  const open = new Set<{ close(): Promise<void> }>();
  await page.routeWebSocket(/\/v1\/ws/, (socket) => {
    if (isCut) {
      void socket.close();
      return;
    }
    socket.connectToServer();
    open.add(socket);
  });
  await openApp(page);
  await page.getByTestId('signIn.guest').click();
  await expect(page.getByText(/\d+¢/).first()).toBeVisible();
  await expectMoving(page);
  await expect(page.getByTestId('connection.status')).toHaveCount(0);

  isCut = true;
  for (const socket of open) await socket.close();
  await expect(page.getByTestId('connection.status')).toBeVisible();
  await page.screenshot({ path: test.info().outputPath('cut.png') });

  isCut = false;
  await expect(page.getByTestId('connection.status')).toHaveCount(0, { timeout: 20_000 });
  await expectMoving(page);
});
