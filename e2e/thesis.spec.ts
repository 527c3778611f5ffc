import type { Page } from '@playwright/test';
import { needMarket } from '../sandbox/world/markets/marketViews.ts';
import { steerMoney } from '../sandbox/world/money/steering.ts';
import { postsOf } from '../sandbox/world/social/posts.ts';
import { expect, openAsAnother, pressUntil, shown, takePictures, test } from './app.ts';
import { slide } from './slide.ts';

const TURNOUT = 'will-turnout-in-the-norlund-election-exceed-70';
const SMALL = { width: 360, height: 740 };
test.use({ viewport: SMALL });

const entry = (page: Page, id: string) => page.getByTestId(`input-action.${id}`);
const thesis = (page: Page, id: string) => shown(page, `social.thesis.${id}`).last();

test('a person buys, says why, thinks better of it, and the next person finds nothing', async ({
  page,
  browser,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  steerMoney(sandbox, { stageMs: 100 });
  const { id } = await openSignedIn(`/prediction/${TURNOUT}`);
  const ownPosts = () => postsOf(sandbox).filter(({ authorId }) => authorId === id);

  await pressUntil(page.getByTestId('prediction.buy'), entry(page, 'submit'));
  await page.keyboard.type('10');
  await entry(page, 'row.total').click();
  await page.getByTestId('prediction.buy.shareThesis').click();
  await expect(entry(page, 'submit')).toContainText('Slide to');
  await expect(entry(page, 'submit')).toBeInViewport({ ratio: 1 });
  await takePictures(page, 'thesis-buy');
  await expect(entry(page, 'submit')).not.toHaveAttribute('aria-disabled', 'true');
  await slide(page, entry(page, 'submit'));

  // The offer stays until it is taken up. It covers nothing, and steps aside for a form.
  const offer = page.getByText('Share thesis', { exact: true });
  await expect(offer).toBeVisible();
  const back = page.getByRole('button', { name: 'Go back' });
  await back.click({ trial: true });
  await page.getByRole('heading', { name: /^Will turnout/ }).click({ trial: true });
  await pressUntil(page.getByTestId('prediction.buy'), entry(page, 'submit'));
  await expect(offer).toHaveCount(0);
  await entry(page, 'close').click();
  await expect(offer).toBeVisible();
  await back.click();
  await page.getByTestId('tabBar').getByRole('tab', { name: 'Portfolio' }).click();
  await page.getByTestId('portfolio.value-hero').getByText('Total value').click({ trial: true });
  await offer.click();
  await expect(thesis(page, 'trade')).toContainText('Leaning Yes · Yes at');
  await thesis(page, 'commentary').fill('Early votes are far ahead of last time.');
  await takePictures(page, 'thesis-form');
  // It is published, but twice the answer never arrives.
  sandbox.faults.add({ kind: 'lose-answer', path: '/api/v1/social/theses', method: 'POST', times: 2 });
  await thesis(page, 'publish').click();
  await expect(thesis(page, 'published')).toBeVisible();
  await takePictures(page, 'thesis-published');
  expect(ownPosts()).toMatchObject([
    { visibility: 'public', commentary: 'Early votes are far ahead of last time.' },
  ]);

  await thesis(page, 'view').click();
  const options = shown(page, 'social.feed.post.options').last();
  await options.click();
  await page.getByRole('menuitem', { name: 'Edit note' }).click();
  await shown(page, 'social-commentary.text').last().fill('Early votes are up by a third.');
  await shown(page, 'social-commentary.save').last().click();
  await expect(shown(page, 'social-commentary')).toHaveCount(0);
  await expect(page.getByText('Early votes are up by a third.').last()).toBeVisible();
  page.on('dialog', (dialog) => void dialog.accept());
  await options.click();
  await page.getByRole('menuitem', { name: 'Make post private' }).click();
  await expect
    .poll(ownPosts)
    .toMatchObject([{ visibility: 'private', commentary: 'Early votes are up by a third.' }]);
  await takePictures(page, 'thesis-post');

  const other = await openAsAnother(browser, sandbox, 'ben@example.com', new URL(page.url()).pathname);
  await expect(shown(other, 'social.post.error')).toBeVisible();
});

test('a take on a market comes from its page', async ({ page, sandbox, openSignedIn }) => {
  const { id } = await openSignedIn(`/prediction/${TURNOUT}`);
  await page.getByTestId('prediction.detail.proof.holders.open').click();
  await shown(page, 'prediction.activity.tab.takes').last().click();
  await expect(thesis(page, 'marketPrompt')).toBeVisible();
  await takePictures(page, 'thesis-takes');
  await thesis(page, 'marketPrompt').click();
  await thesis(page, 'type.leaning_no').click();
  await expect(page.getByTestId('prediction.activity.sheet')).toHaveCount(0);
  await takePictures(page, 'thesis-market');
  await thesis(page, 'private').click();
  await thesis(page, 'publish').click();
  await expect(thesis(page, 'published')).toContainText('Only you can see it.');
  expect(postsOf(sandbox).filter(({ authorId }) => authorId === id)).toMatchObject([
    { market: needMarket(sandbox, TURNOUT), thesisType: 'leaning_no', visibility: 'private' },
  ]);
});
