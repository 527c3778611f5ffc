import type { Page } from '@playwright/test';
import { expect, newest, takePictures, test } from './app.ts';

const replay = (page: Page, id: string) => newest(page, `startup-replay.${id}`);
const profile = (page: Page, id: string) => newest(page, `profileSetup.${id}`);
const referral = (page: Page, id: string) => newest(page, `referralEntry.onboarding${id}`);

const readDevice = (page: Page) => page.evaluate(() => ({ ...localStorage }));

/** All that is sent to change something, but for the access token, which the app renews when it gets old. */
function watchWrites(page: Page): string[] {
  const writes: string[] = [];
  page.on('request', (request) => {
    const { pathname } = new URL(request.url());
    if (['GET', 'HEAD', 'OPTIONS'].includes(request.method()) || pathname.endsWith('/auth/refresh')) return;
    writes.push(`${request.method()} ${pathname}`);
  });
  return writes;
}

async function start(page: Page, scenario: string, stages: string[]) {
  await replay(page, `start.${scenario}`).click();
  for (const stage of stages) {
    await expect(replay(page, stage)).toBeVisible();
    await replay(page, 'continue').click();
  }
}

async function finish(page: Page) {
  await expect(replay(page, 'end')).toBeVisible();
  await replay(page, 'restart').click();
  await expect(replay(page, 'menu')).toBeVisible();
}

test('all four replays run to their end and change nothing', async ({ page, openSignedIn }) => {
  await openSignedIn('/startup-flow-replay');
  await expect(replay(page, 'menu')).toBeVisible();
  await takePictures(page, 'replay-menu');
  // By then the app has done what it does after every start.
  await page.waitForTimeout(3000);
  const before = await readDevice(page);
  const writes = watchWrites(page);

  await replay(page, 'start.new').click();
  await takePictures(page, 'replay-pin');
  await replay(page, 'continue').click();
  await expect(replay(page, 'biometrics')).toBeVisible();
  await replay(page, 'continue').click();
  await profile(page, 'username').fill('Taken');
  await expect(page.getByText('This name is not available')).toBeVisible();
  await expect(profile(page, 'claim')).toBeDisabled();
  await referral(page, '').click();
  for (const [code, answer] of [
    ['INVALID', 'Invalid referral code'],
    ['SELF', 'Self-referral not allowed'],
  ] as const) {
    await referral(page, '.field').fill(code);
    await referral(page, '.submit').click();
    await expect(page.getByText(answer)).toBeVisible();
  }
  await takePictures(page, 'replay-profile');
  await referral(page, '.field').fill('FRIEND');
  await referral(page, '.submit').click();
  await expect(referral(page, '.note')).toBeVisible();
  await profile(page, 'connectX').click();
  await expect(profile(page, 'username')).toHaveValue('demotrader');
  await profile(page, 'claim').click();
  await page.getByRole('checkbox', { name: 'Politics', exact: true }).click();
  await takePictures(page, 'replay-interests');
  await page.getByTestId('prediction-interests.save').click();
  await page.getByTestId('welcome.invitation-modal').getByTestId('welcome.start').click();
  await takePictures(page, 'replay-reminder');
  await newest(page, 'welcome.notice.open').click();
  await takePictures(page, 'replay-end');
  await finish(page);

  await start(page, 'referred', ['pin', 'biometrics']);
  await expect(profile(page, 'username')).toBeVisible();
  await expect(referral(page, '')).toHaveCount(0);
  await profile(page, 'later').click();
  await page.getByTestId('prediction-interests.leave').click();
  await page.getByTestId('welcome.invitation-modal').getByTestId('welcome.not-now').click();
  await newest(page, 'welcome.notice.dismiss').click();
  await finish(page);

  await start(page, 'daily', ['unlock']);
  await newest(page, 'daily-check-in.silent').click();
  await takePictures(page, 'replay-daily');
  await newest(page, 'daily-check-in.close').click();
  await finish(page);

  await start(page, 'announcement', ['unlock']);
  await takePictures(page, 'replay-announcement');
  await page.getByRole('button', { name: 'Finish preview' }).click();
  await finish(page);

  expect(writes).toEqual([]);
  expect(await readDevice(page)).toEqual(before);
  await replay(page, 'back').click();
  await expect(page).toHaveURL('/developer-menu');
});
