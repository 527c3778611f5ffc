import { digestOf } from '../sandbox/services/social/digestPreferences.ts';
import { givePosition } from '../sandbox/testing/givePosition.ts';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import { profileOf } from '../sandbox/world/people/profiles.ts';
import { positionsOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, newest, openApp, pressUntil, takePictures, test } from './app.ts';
import { outcomes } from './marketsTab.ts';
import { slide } from './slide.ts';

test.use({ viewport: { width: 360, height: 740 } });

const BRIEF = 'port-halden-picks-a-mayor';
const PREFERENCES = '/api/v1/social/digest/preferences';

test('a brief is read to its end and leads into a market; then the digest gets its time', async ({
  page,
  context,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  await context.grantPermissions(['notifications']);
  const { id } = await openSignedIn('/news');
  const digest = digestOf(sandbox, id);
  await expect(newest(page, /^daily-brief\.archive\.the-bank/)).toBeVisible();
  await takePictures(page, 'news');
  await newest(page, `daily-brief.archive.${BRIEF}`).click();
  await expect(page).toHaveURL(`/news/${BRIEF}`);
  const text = newest(page, 'daily-brief.detail.scroll');
  await expect(text).toContainText('A lead, not a landslide');
  await takePictures(page, 'news-issue');
  await expect(newest(page, 'social.digest.prompt')).toHaveCount(0);
  await text.hover();
  await page.mouse.wheel(0, 9000);
  await expect(newest(page, 'social.digest.prompt')).toBeVisible();
  expect([...digest.readBriefs]).toEqual([BRIEF]);
  await page.mouse.wheel(0, 9000);
  await takePictures(page, 'news-end');

  await page.getByRole('link', { name: 'Open race for mayor' }).click();
  await expect(page).toHaveURL(/\/prediction\/who-will-be-the-next-mayor-of-port-halden$/);
  await page.goBack();
  await newest(page, 'social.digest.prompt.configure').click();
  await expect(page).toHaveURL('/settings/morning-digest');
  await expect(newest(page, 'morning-digest.enabled')).toBeVisible();
  await takePictures(page, 'digest-off');
  await newest(page, 'morning-digest.enabled').click();
  const time = newest(page, 'morning-digest.delivery-time');
  await expect(time).toContainText('8:00');
  await expect.poll(() => digest.preference.enabled).toBe(true);
  expect(profileOf(sandbox, { id, email: '', createdAt: 0 })).toMatchObject({
    notificationsEnabled: true,
    notificationsToken: expect.stringContaining('BrowserPushToken'),
  });

  await newest(page, 'morning-digest.delivery-time.decrease').click();
  await expect(time).toContainText('7:30');
  await expect.poll(() => digest.preference.deliveryMinutes).toBe(450);

  // The change is made, but its answer never arrives.
  await expect(newest(page, 'morning-digest.delivery-time.decrease')).toBeEnabled();
  sandbox.faults.add({ kind: 'lose-answer', path: PREFERENCES, method: 'PATCH' });
  await newest(page, 'morning-digest.delivery-time.decrease').click();
  await expect.poll(() => digest.preference.deliveryMinutes).toBe(420);
  await expect(newest(page, 'morning-digest.delivery-time.decrease')).toBeEnabled();
  await expect(time).toContainText('7:00');
  await expect(page.getByText('Could not save your preference')).toHaveCount(0);
  await newest(page, 'morning-digest.delivery-time.decrease').click();
  await expect.poll(() => digest.preference.deliveryMinutes).toBe(390);

  await newest(page, 'morning-digest.quiet-hours').click();
  await expect(newest(page, 'morning-digest.waits')).toContainText('7:00');
  await takePictures(page, 'digest-on');
  await page.mouse.move(180, 400);
  await page.mouse.wheel(0, 2000);
  await takePictures(page, 'digest-on-end');
  await openApp(page, '/settings/morning-digest');
  await expect(time).toContainText('6:30');
});

test('without permission, push and the digest stay off and say why', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const person = readyPerson(sandbox, 'ada@example.com');
  digestOf(sandbox, person.id).readBriefs.add(BRIEF);
  await openSignedIn('/settings/notifications');
  await newest(page, 'notification-settings.push-alerts').click();
  await expect(page.getByText('Push alerts could not be enabled.')).toBeVisible();
  await expect(newest(page, 'notification-settings.push-alerts')).not.toBeChecked();
  await takePictures(page, 'notifications-denied');

  await newest(page, 'notification-settings.morning-digest').click();
  await newest(page, 'morning-digest.enabled').click();
  await expect(newest(page, 'morning-digest.notice.permission')).toBeVisible();
  await expect(newest(page, 'morning-digest.enabled')).not.toBeChecked();
  await takePictures(page, 'digest-denied');
  expect(digestOf(sandbox, person.id).preference.enabled).toBe(false);
});

test('three quick bookmarks send one watch list', async ({ page, sandbox, openSignedIn }) => {
  const { id } = await openSignedIn('/prediction');
  const lists: string[] = [];
  page.on('request', (request) => {
    if (request.method() === 'PUT' && request.url().endsWith('/digest/watches')) {
      lists.push(request.postData() ?? '');
    }
  });
  await expect(outcomes(page).first()).toBeVisible();
  await page.evaluate(() => {
    const marks = document.querySelectorAll<HTMLElement>('[data-testid="prediction.marketCard.bookmark"]');
    const reachable = [...marks].filter((mark) => !mark.closest('[inert]'));
    for (const mark of reachable.slice(0, 3)) mark.click();
  });
  await expect.poll(() => digestOf(sandbox, id).watches.length).toBe(3);
  await page.waitForTimeout(1000);
  // The start sends its list, too.
  expect(lists.filter((list) => list.includes('condition'))).toHaveLength(1);
});

for (const isAnswerLost of [false, true]) {
  const how = isAnswerLost ? ', also when the answer is lost' : '';
  test(`somebody stops trading: buying leads to where it says so, selling works${how}`, async ({
    page,
    sandbox,
    openSignedIn,
    quietConsole,
  }) => {
    if (isAnswerLost) quietConsole.allow(/Failed to load resource/);
    const { id } = readyPerson(sandbox, 'ada@example.com');
    givePosition(sandbox, id, { shares: 40 });
    await openSignedIn('/settings/stop-trading');
    await expect(newest(page, 'self-exclusion.start')).toBeEnabled();
    if (!isAnswerLost) await takePictures(page, 'stop-trading');
    if (isAnswerLost) sandbox.faults.add({ kind: 'lose-answer', path: '/api/me/self-exclusion' });
    page.on('dialog', (dialog) => dialog.accept());
    await newest(page, 'self-exclusion.start').click();
    await expect(newest(page, 'self-exclusion.active')).toBeVisible();
    await expect(page.getByTestId('self-exclusion.error')).toHaveCount(0);
    if (isAnswerLost) return;
    await takePictures(page, 'stopped-trading');

    for (const reload of [false, true]) {
      await openApp(page, '/prediction');
      if (reload) await page.reload();
      await outcomes(page).first().click();
      await expect(page).toHaveURL('/settings/stop-trading');
      await expect(newest(page, 'self-exclusion.active')).toBeVisible();
    }

    await pressUntil(newest(page, 'self-exclusion.positions'), newest(page, 'scoreboard.row.open'));
    await newest(page, 'scoreboard.row.open').click();
    await newest(page, 'prediction.position.sell').click();
    await expect(page.getByTestId('input-action.submit')).toContainText('Slide to sell');
    await page.keyboard.type('40');
    await slide(page, page.getByTestId('input-action.submit'));
    await expect.poll(() => positionsOf(sandbox, id).filter(({ shares }) => shares > 0)).toHaveLength(0);
  });
}
