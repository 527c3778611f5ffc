import type { Locator, Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { tradingQuote } from '../sandbox/world/markets/quotes.ts';
import { findEvent } from '../sandbox/world/markets/world.ts';
import { followedProfileIds, followedWallets } from '../sandbox/world/social/follows.ts';
import { crowdMembers, type Member } from '../sandbox/world/social/members.ts';
import { countsOf } from '../sandbox/world/social/postCounts.ts';
import type { Post } from '../sandbox/world/social/postModel.ts';
import { postsOf, publishPost } from '../sandbox/world/social/posts.ts';
import { positionsOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, openApp, takePictures, test } from './app.ts';
import { lookAround, prompt } from './marketsTab.ts';
import { slide, swipe } from './slide.ts';

test.use({ viewport: { width: 360, height: 740 } });

/** An open market is asked about every 20 seconds while its post is on screen. */
const POLL_MS = 21_000;

const list = (page: Page, scope: 'trending' | 'following') => page.getByTestId(`social.feed.list.${scope}`);
const rowOf = (page: Page, { id }: Post) => page.getByTestId(`social.feed.row.post:${id}`);
const posts = (place: Locator) => place.getByTestId('social.feed.post');

/** The ids of the rows in sight, from the top down. */
const rowsOnScreen = (place: Locator) =>
  place.getByTestId(/^social\.feed\.row\./).evaluateAll((rows) =>
    rows
      .map((row) => ({ id: row.getAttribute('data-testid') ?? '', ...row.getBoundingClientRect().toJSON() }))
      .filter(({ top, bottom }) => bottom > 0 && top < innerHeight)
      .sort((one, other) => one.top - other.top)
      .map(({ id }): string => id.slice('social.feed.row.'.length)),
  );

/** Whoever publishes most, so that their posts fill several pages. */
function busiestMember(sandbox: Sandbox): Member {
  const counts = new Map<string, number>();
  for (const { authorId } of postsOf(sandbox)) counts.set(authorId, (counts.get(authorId) ?? 0) + 1);
  const [first] = crowdMembers().toSorted(
    (one, other) => (counts.get(other.userId) ?? 0) - (counts.get(one.userId) ?? 0),
  );
  if (!first) throw new Error('Nobody is there');
  return first;
}

/** Somebody tells that they have bought "No" just now. */
function publishNo(sandbox: Sandbox, { userId }: Member): Post {
  const [market] = findEvent(sandbox, 'will-turnout-in-the-norlund-election-exceed-70')?.markets ?? [];
  if (!market) throw new Error('The standing event is gone');
  const at = sandbox.now();
  return publishPost(sandbox, {
    authorId: userId,
    source: 'a fresh trade',
    createdAt: at,
    executedAt: at,
    market,
    outcome: 1,
    price: Number((1 - tradingQuote(market, at).price).toFixed(4)),
    trade: { action: 'BUY', shares: 1500, hash: '0x1' },
    commentary: 'Turnout never gets this high.',
    visibility: 'public',
    sizeVisibility: 'exact',
  }).post;
}

test('a guest reads what others trade, at live prices, and is asked to sign in to tail it', async ({
  page,
  sandbox,
}) => {
  const post = publishNo(sandbox, busiestMember(sandbox));
  await lookAround(page);
  await page.getByTestId('tabBar').getByRole('tab', { name: 'Social' }).click();
  const card = rowOf(page, post);
  await card.scrollIntoViewIfNeeded();
  await expect(card.getByText(/Now \d+¢/)).toBeVisible();
  await takePictures(page, 'social-latest');
  await card.getByTestId('social.feed.post.tail').click();
  await expect(prompt(page)).toBeVisible();
  await takePictures(page, 'social-signIn');
  await prompt(page).getByRole('button', { name: 'Close' }).click();
  await expect(page.getByTestId('authPrompt')).toHaveCount(0);

  await page.getByTestId('social.feedSize.trigger').click();
  await takePictures(page, 'social-sizes');
  await page.getByRole('menuitem', { name: 'Under $100' }).click();
  await expect(posts(list(page, 'trending')).first()).toBeVisible();
  await expect(card).toHaveCount(0);
  await page.getByTestId('social.feedSize.trigger').click();
  await page.getByRole('menuitem', { name: '$500+' }).click();
  await expect(card).toBeVisible();
  await takePictures(page, 'social-filtered');

  await swipe(page, 320, 40);
  await expect(page.getByTestId('social.feed.page.trending')).toBeInViewport({ ratio: 0.9 });
  await expect(card).toBeVisible();
  await page.getByTestId('social.feedScope.following').click();
  await expect(prompt(page)).toContainText(/view followed traders/i);
});

test('a person tails a NO post, then reads those whom they follow without a repeat', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const author = busiestMember(sandbox);
  const post = publishNo(sandbox, author);
  const { id } = await openSignedIn('/feed');
  const tails = () => [...countsOf(sandbox, post.id).tails.values()].reduce((sum, count) => sum + count, 0);
  const before = tails();
  const card = rowOf(page, post);
  await card.getByTestId('social.feed.post.tail').click();
  await expect(page.getByTestId('prediction.buy')).toBeVisible();
  await page.keyboard.type('10');
  await expect(page.getByTestId('input-action.submit')).toBeEnabled();
  await takePictures(page, 'social-tail');
  await slide(page, page.getByTestId('input-action.submit'));
  await expect(page.getByTestId('prediction.buy')).toHaveCount(0);
  await expect
    .poll(() => positionsOf(sandbox, id).map(({ place }) => [place.market.id, place.outcome]))
    .toEqual([[post.market.id, 1]]);
  await expect.poll(tails).toBe(before + 1);
  await expect(card.getByText('Trade again')).toBeVisible();

  await card.getByTestId('social.feed.post.follow').click();
  await expect.poll(() => [...followedProfileIds(sandbox, id)]).toEqual([author.profileId]);
  const wallet = crowdMembers().find((member) => member !== author)?.walletAddress ?? '';
  await openApp(page, `/prediction/trader/${wallet}`);
  await page.getByTestId('prediction.trader.follow').click();
  await expect.poll(() => [...followedWallets(sandbox, id).keys()]).toEqual([wallet.toLowerCase()]);

  await openApp(page, '/feed');
  await page.getByTestId('social.feedScope.following').click();
  const following = list(page, 'following');
  await expect(posts(following).first()).toBeVisible();
  await takePictures(page, 'social-following');
  const all = postsOf(sandbox).flatMap(({ id, authorId }) => (authorId === author.userId ? [id] : []));
  expect(all.length).toBeGreaterThan(40);
  let hasTrades = false;
  await following.hover();
  await expect(async () => {
    await page.mouse.wheel(0, 900);
    const rows = await rowsOnScreen(following);
    expect(new Set(rows).size).toBe(rows.length);
    if (!hasTrades && rows.some((row) => row.startsWith('polymarket:'))) {
      hasTrades = true;
      await following.getByTestId('social.feed.activity').first().scrollIntoViewIfNeeded();
      await takePictures(page, 'social-following-wallets');
    }
    const shown = rows.flatMap((row) => (row.startsWith('post:') ? [row.slice('post:'.length)] : []));
    const place = all.indexOf(shown[0] ?? '');
    // Nothing comes twice, and nothing is left out.
    expect.soft(shown).toEqual(shown.length > 0 ? all.slice(place, place + shown.length) : []);
    expect(shown).toContain(all.at(-1));
  }).toPass({ intervals: [150], timeout: 90_000 });
  expect(hasTrades).toBe(true);
  await takePictures(page, 'social-following-end');
});

test('posts that are scrolled away ask for nothing, and neither does a tab that was left', async ({
  page,
  sandbox,
}) => {
  const post = publishNo(sandbox, busiestMember(sandbox));
  await lookAround(page);
  await page.getByTestId('tabBar').getByRole('tab', { name: 'Social' }).click();
  await expect(rowOf(page, post).getByText(/Now \d+¢/)).toBeVisible();
  const asked: string[] = [];
  page.on('request', (request) => asked.push(request.url()));
  const ofPost = () =>
    asked.filter((url) => [post.market.conditionId, ...post.market.tokenIds].some((id) => url.includes(id)));
  await list(page, 'trending').hover();
  await page.mouse.wheel(0, 3000);
  await expect(page.getByTestId('guild.discovery')).toBeVisible();
  await takePictures(page, 'social-latest-clans');
  // Until a whole post is in sight.
  await posts(list(page, 'trending')).last().scrollIntoViewIfNeeded();
  asked.length = 0;
  await page.waitForTimeout(POLL_MS);
  expect(asked.filter((url) => url.includes('condition_ids')).length).toBeGreaterThan(0);
  expect(ofPost()).toEqual([]);

  await page.getByTestId('tabBar').getByRole('tab', { name: 'Up/Down' }).click();
  await page.waitForTimeout(1000);
  asked.length = 0;
  await page.waitForTimeout(POLL_MS);
  expect(asked.filter((url) => /condition_ids|midpoint|social/.test(url))).toEqual([]);
});

test('the arena has its traders and its clans, and an empty page offers whom to follow', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/feed/discover');
  await expect(page).toHaveURL(/\/feed\?view=arena&arena=traders$/);
  await takePictures(page, 'social-arena');
  await page.getByRole('radio', { name: 'Clans' }).click();
  await expect(page.getByTestId('guild.arena')).toBeVisible();
  await takePictures(page, 'social-clans');
  await page.getByTestId('social.section.feed').click();
  await page.getByTestId('social.feedScope.following').click();
  await expect(page.getByTestId('social.feed.suggestions')).toBeVisible();
  await takePictures(page, 'social-suggestions');
});
