/*
 * Checks the daily check-in from both sides: what the page shows, and what the sandbox has booked
 * as streak and XP. The tests prepare a streak in the sandbox, open the app so that it claims the
 * day, and then compare the two. Ada is the person signed in by default, and the order matters
 * throughout: a streak has to be in place before an app is open that could claim it.
 */
import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { personByEmail } from '../sandbox/world/people/people.ts';
import { xpOf } from '../sandbox/world/people/xpLedger.ts';
import { checkInsOf, giveStreak } from '../sandbox/world/season/checkIns.ts';
import { enterByCode, expect, openApp, pull, shown, signOut, takePictures, test } from './app.ts';

const reward = (page: Page) => page.getByTestId('daily-check-in');
const part = (page: Page, id: string) => page.getByTestId(`daily-check-in.${id}`);
const ada = (sandbox: Sandbox) => personByEmail(sandbox, 'ada@example.com').person;
const streak = (sandbox: Sandbox) => checkInsOf(sandbox, ada(sandbox).id);

/** Comes back after so many days in a row, up to yesterday. */
async function comeBack(page: Page, sandbox: Sandbox, days: number, path = '/prediction') {
  // An app that is still open would check them in at once.
  await page.goto('about:blank');
  giveStreak(sandbox, ada(sandbox).id, days);
  await openApp(page, path);
}

/** Counts what is sent to claim a day. */
function watchCheckIns(page: Page): () => number {
  let sent = 0;
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().endsWith('/xp/check-in')) sent += 1;
  });
  return () => sent;
}

test('a returning person is checked in once and sees the reward; the next day counts without a restart', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  // The clock is put forward, and an icon font that is still loading then counts as late.
  quietConsole.allow(/font family "\w+" timed out/);
  // The clock is installed before the app loads, so that the app's timers can be moved forward
  // later.
  await page.clock.install();
  await openSignedIn();
  const sent = watchCheckIns(page);
  // No days up to yesterday, so today's claim makes a streak of 1.
  await comeBack(page, sandbox, 0);
  await expect(part(page, 'xp')).toHaveText('+12 XP');
  await expect(part(page, 'streak')).toContainText('1 day in a row');
  await takePictures(page, 'reward');
  await part(page, 'close').click();
  await expect(reward(page)).toHaveCount(0);

  await openApp(page, '/sports');
  await page.waitForTimeout(2000);
  await expect(reward(page)).toHaveCount(0);
  // Opening the app again on the same day must not send a second claim.
  expect(sent()).toBe(1);

  await pull(sandbox, '/season/next-day', {});
  expect(streak(sandbox)).toMatchObject({ isClaimed: false, streak: 1 });
  // 86,400,000 ms is 24 hours, the same step the page's clock takes next, so that sandbox and page
  // agree on the day.
  sandbox.clockAheadMs = 86_400_000;
  await page.clock.fastForward('24:00:00');
  await expect.poll(() => streak(sandbox)).toMatchObject({ isClaimed: true, streak: 2 });
  // One claim for each of the two days, the second without the app being opened again.
  expect(sent()).toBe(2);
});

test('with the silent switch on, XP still arrives', async ({ page, sandbox, openSignedIn }) => {
  await openSignedIn('/settings/notifications');
  const silent = shown(page, 'notification-settings.daily-check-in-silent');
  await silent.getByRole('switch').or(silent).last().click();
  await takePictures(page, 'silent');
  await pull(sandbox, '/season/next-day', {});
  // Read before the app opens, since opening it brings the day's XP and the comparison would then
  // start too high.
  const before = xpOf(sandbox, ada(sandbox).id);
  await openApp(page, '/prediction');
  await expect.poll(() => xpOf(sandbox, ada(sandbox).id)).toBe(before + 14);
  await expect(page.getByText('+14 XP · Day 2')).toBeVisible();
  // A count of zero would hold at once, so a sheet that comes late is given time to appear.
  await page.waitForTimeout(1500);
  await expect(reward(page)).toHaveCount(0);
});

test('the next person sees none of the last one’s figures', async ({ page, sandbox, openSignedIn }) => {
  await openSignedIn();
  const ben = personByEmail(sandbox, 'ben@example.com').person;
  // Ben starts from 0 and Ada from 6, so their figures after the claim, 1 and 7, cannot be
  // mistaken for each other.
  giveStreak(sandbox, ben.id, 0);
  await comeBack(page, sandbox, 6);
  await expect(part(page, 'streak')).toContainText('7 days in a row');
  await part(page, 'close').click();
  await openApp(page, '/account');
  await signOut(page);
  await enterByCode(page, sandbox, ben.email);
  await expect(part(page, 'streak')).toContainText('1 day in a row');
  await expect(reward(page)).toContainText('478 XP to the next tier');
});

test('a refused check-in says so; the next press is rewarded over the open tasks', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  await openSignedIn();
  const sent = watchCheckIns(page);
  // Two refusals: the first meets the claim the app sends by itself, the second the first press.
  // The second press gets through.
  sandbox.faults.add({ kind: 'error', path: '/api/xp/check-in', status: 503, times: 2 });
  await comeBack(page, sandbox, 3, '/sports');
  // Waits until the app's own claim has used up the first refusal; otherwise the presses below
  // would meet the wrong answers.
  await expect.poll(sent).toBe(1);

  await shown(page, 'right-edge-menu.handle').click();
  await shown(page, 'right-edge-menu.tasks').click();
  const press = shown(page, 'gamification-tasks.check-in').last();
  await press.click();
  await expect(page.getByText('That didn’t work. Please try again.')).toBeVisible();
  // The refusals must leave the streak as it was, at 3 and unclaimed, so that the next press makes
  // it 4.
  expect(streak(sandbox)).toMatchObject({ isClaimed: false, streak: 3 });
  await press.click();
  await expect(part(page, 'streak')).toContainText('4 days in a row');
  await takePictures(page, 'reward-over-tasks');
  await part(page, 'close').click();
  await expect(reward(page)).toHaveCount(0);
  await expect(press).toHaveText('Streak active');
  await takePictures(page, 'tasks');
});
