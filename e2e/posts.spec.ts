import type { Page } from '@playwright/test';
import { counterSignalsBy } from '../sandbox/services/social/catalysts/counterSignals.ts';
import { deliverDigest } from '../sandbox/services/social/digest.ts';
import { digestOf } from '../sandbox/services/social/digestPreferences.ts';
import { givePosition } from '../sandbox/testing/givePosition.ts';
import { countsOf } from '../sandbox/world/social/postCounts.ts';
import { positionsOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, openApp, shown, takePictures, test } from './app.ts';
import { publishYes } from './freshPost.ts';
import { slide } from './slide.ts';

test.use({ viewport: { width: 360, height: 740 } });

const last = (page: Page, id: string) => shown(page, id).last();

test('a post’s page shows what the feed shows, takes a reply, and tails', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const post = publishYes(sandbox);
  const { id } = await openSignedIn('/feed');
  const row = page.getByTestId(`social.feed.row.post:${post.id}`);
  const told = ['The queues reach around the block.', post.market.question, 'Bought'];
  for (const text of told) await expect(row).toContainText(text);
  await row.getByTestId('social.feed.post.discussion').click();
  await expect(page).toHaveURL(`/prediction/social/post/${post.id}?entry=feed_post`);
  const screen = last(page, 'social.post.screen');
  for (const text of told) await expect(screen).toContainText(text);
  await expect(screen.getByTestId('social.post.tail')).toBeVisible();
  await takePictures(page, 'post');

  await screen.getByPlaceholder('Reply to this trade…').fill('Rain is coming, though.');
  await screen.getByTestId('chat.composer.send').click();
  await expect.poll(() => countsOf(sandbox, post.id).replies).toBeGreaterThan(0);
  await takePictures(page, 'post-reply');

  await screen.getByTestId('social.post.tail').click();
  await expect(page.getByTestId('prediction.buy')).toBeVisible();
  await page.keyboard.type('10');
  await expect(page.getByTestId('input-action.submit')).toBeEnabled();
  await slide(page, page.getByTestId('input-action.submit'));
  await expect.poll(() => positionsOf(sandbox, id).map(({ place }) => place.outcome)).toEqual([0]);
  await expect.poll(() => countsOf(sandbox, post.id).tails.get(id)).toBe(1);
});

test('a counter-signal awaits review, also when its answer is lost, and stands once', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  const { id } = await openSignedIn('/feed');
  const field = (name: string) => last(page, `social.counterSignal.${name}`);
  const fill = async (url: string) => {
    await last(page, 'social.catalyst.counterSignal').click();
    await field('url').fill(url);
    await field('date').pressSequentially('20240229');
    await field('fact').fill('The ministry counted 41% of the votes.');
    await field('relevance').fill('That is fewer than at the last election.');
  };
  await fill('https://news.example.com/count');
  await takePictures(page, 'counterSignal');
  await field('submit').click();
  await expect(field('submitted')).toContainText('1 source awaiting review');
  await takePictures(page, 'counterSignal-submitted');
  await field('next').click();

  await fill('https://news.example.com/recount');
  sandbox.faults.add({ kind: 'lose-answer', path: '/api/v1/social/counter-signals', method: 'POST' });
  await field('submit').click();
  await expect(field('unknown')).toContainText('2 sources awaiting review');
  await takePictures(page, 'counterSignal-unknown');
  await field('next').click();
  await expect(last(page, 'social.xp.pending')).toContainText('2');
  await takePictures(page, 'contributions');
  expect(counterSignalsBy(sandbox, id).map(({ status, sourceUrl }) => [status, sourceUrl])).toEqual([
    ['pending', 'https://news.example.com/count'],
    ['pending', 'https://news.example.com/recount'],
  ]);
});

test('the latest digest is opened once, and leads only to what is safe', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const person = await openSignedIn('/');
  givePosition(sandbox, person.id, { shares: 40 });
  digestOf(sandbox, person.id).preference.positionAccountId = 'mpc';
  const delivery = deliverDigest(sandbox, person);
  delivery.partial = true;
  for (const { actions } of delivery.items) {
    actions.push({ target: 'profile', route: '/settings/account' });
  }
  let openings = 0;
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().endsWith('/opened')) openings += 1;
  });
  await openApp(page, '/settings/morning-digest');
  await last(page, 'morning-digest.latest.open').click();
  await expect(page).toHaveURL(`/social/digest/${delivery.id}`);
  const content = last(page, 'social.digest.delivery.content');
  await expect(content).toBeVisible();
  await takePictures(page, 'digest');
  await expect.poll(() => delivery.openedAt).not.toBeNull();
  await expect(content.getByTestId('social.digest.delivery.open.profile')).toHaveCount(0);
  await content.getByTestId('social.digest.delivery.open.market').first().click();
  await expect(page).toHaveURL(/\/prediction\/[^/]+$/);
  await openApp(page, `/social/digest/${delivery.id}`);
  await expect(content).toBeVisible();
  await page.waitForTimeout(1000);
  expect(openings).toBe(1);
});

test('damaged links open nothing', async ({ page, openSignedIn, quietConsole }) => {
  quietConsole.allow(/Failed to load resource/);
  await openSignedIn('/');
  for (const [path, nothing] of [
    ['/prediction/social/post/..%2F..%2Fme', 'social.post.error'],
    ['/social/profile/..%2Fme', 'social.profile.missing'],
    ['/social/counter-signal/abc', 'social.counterSignal.missing'],
    ['/social/digest/..%2Fpreferences', 'social.digest.delivery.error'],
  ] as const) {
    await openApp(page, path);
    await expect(last(page, nothing)).toBeVisible();
    await takePictures(page, nothing);
  }
});
