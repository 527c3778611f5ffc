import { expect, takePictures, test } from './app.ts';
import { outcomes } from './marketsTab.ts';
import { BACKEND } from './proxy.ts';

test('a person with a ready account is one line away', async ({ page, openSignedIn }) => {
  const ada = await openSignedIn('/account');
  await expect(page.getByTestId('account.evm')).toContainText(ada.evm.slice(0, 6));
  await page.goto('/prediction');
  await outcomes(page).first().click();
  await expect(page.getByTestId('input-action.title')).toContainText('Buy');
  await takePictures(page, 'buy');
});

test('an answer that is lost stays lost: the browser does not ask again', async ({
  page,
  sandbox,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  await page.goto(BACKEND);
  const path = '/api/v1/auth/otp/request';
  const ask = () =>
    page.evaluate(
      (url) =>
        fetch(url, { method: 'POST', body: JSON.stringify({ email: 'ada@example.com' }) }).then(
          ({ status }) => status,
          () => 'lost',
        ),
      path,
    );
  sandbox.faults.add({ kind: 'lose-answer', path });
  expect(await ask()).toBe('lost');
  expect(sandbox.told.filter((line) => line.includes('code for'))).toHaveLength(1);
});
