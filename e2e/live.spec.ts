import { expect, test } from './app.ts';
import { expectMoving, lookAround } from './marketsTab.ts';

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
  await lookAround(page);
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
