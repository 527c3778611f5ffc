import { givePosition } from '../sandbox/testing/givePosition.ts';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import { settleMarket } from '../sandbox/world/markets/world.ts';
import { personByEmail } from '../sandbox/world/people/people.ts';
import { followedProfileIds, followedWallets } from '../sandbox/world/social/follows.ts';
import { memberOf } from '../sandbox/world/social/members.ts';
import { expect, newest, openApp, takePictures, test } from './app.ts';

test.use({ viewport: { width: 360, height: 740 } });

test('a profile tells others what its owner’s predictions brought', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const ben = readyPerson(sandbox, 'ben@example.com');
  const won = givePosition(sandbox, ben.id, { shares: 100, price: 0.4 });
  settleMarket(sandbox, won.market, won.outcome);
  const lost = givePosition(sandbox, ben.id, { shares: 50, price: 0.2 });
  settleMarket(sandbox, lost.market, lost.outcome === 0 ? 1 : 0);
  const { profileId } = memberOf(sandbox, personByEmail(sandbox, 'ben@example.com').person);

  await openSignedIn(`/social/profile/${profileId}?tab=record`);
  await expect(newest(page, 'social.record.metric.publicNetPnl')).toContainText('+$50');
  await expect(newest(page, 'social.record.metric.resolvedCalls')).toContainText('2');
  await expect(newest(page, 'social.record.metric.hitRate')).toContainText('50.0%');
  await takePictures(page, 'profile-record');
  await newest(page, 'social.profile.explore').scrollIntoViewIfNeeded();
  await takePictures(page, 'profile-calls');
  await newest(page, 'social.profile.explore').click();
  await expect(newest(page, 'social.profile.activity.empty')).toBeVisible();

  await newest(page, 'social.profile.actions').click();
  await expect(page.getByRole('menuitem')).toHaveText(['Share profile', 'Report profile']);
  page.once('dialog', (dialog) => void dialog.accept());
  await page.getByRole('menuitem', { name: 'Report profile' }).click();
  await expect(page).toHaveURL(/\/support$/);
  await takePictures(page, 'profile-report');
  await page.goBack();
  await newest(page, 'social.profile.back').click();
  await expect(newest(page, 'tab.portfolio')).toBeVisible();
});

test('a search finds people of the app and public wallets, and follows both', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  page.on('dialog', (dialog) => void dialog.dismiss());
  const ada = await openSignedIn('/prediction/social/search');
  await expect(page.getByText('Suggested traders')).toBeVisible();
  await takePictures(page, 'trader-search-suggestions');
  await newest(page, 'social.traderSearch.field').fill('dana');
  const profile = page.getByTestId('social.traderSearch.nuvra-row').first();
  const wallet = page.getByTestId('social.traderSearch.onchain-row').first();
  await expect(page.getByText('On Nuvra')).toBeVisible();
  await profile.hover();
  await takePictures(page, 'trader-search');
  await profile.getByTestId('social.profile-row.follow').click();
  await expect(profile.getByText('Following')).toBeVisible();
  expect(followedProfileIds(sandbox, ada.id).size).toBe(1);

  await expect(async () => {
    await page.mouse.wheel(0, 400);
    await expect(wallet).toBeInViewport({ timeout: 500 });
  }).toPass();
  await wallet.getByTestId('social.traderSearch.follow-polymarket').click();
  await expect(wallet.getByText('Following on Nuvra')).toBeVisible();
  expect(followedWallets(sandbox, ada.id).size).toBe(1);
  await takePictures(page, 'trader-search-wallets');

  await page.mouse.wheel(0, -5000);
  await profile.getByTestId('social.profile-row').click();
  await expect(newest(page, 'social.profile.follow')).toHaveText('Following');
  await expect(page.getByTestId(/^social\.profile\.activity\.[0-9a-f]{24}$/).first()).toBeVisible();
  await takePictures(page, 'profile-trades');
  await page.getByTestId('social.profile').hover();
  await page.mouse.wheel(0, 500);
  await takePictures(page, 'profile-scrolled');
  await newest(page, 'social.profile.back').click();
  await expect(profile.getByText('Following')).toBeVisible();
});

test('one’s own profile opens from the portfolio, and is shared as a card', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/account');
  await expect(newest(page, 'account.followers')).toHaveText('0 followers');
  await takePictures(page, 'account');
  await openApp(page, '/home');
  await takePictures(page, 'portfolio-counts');
  await newest(page, 'portfolio.social-stats').click();
  await expect(newest(page, 'social.profile.contributions')).toBeVisible();
  await newest(page, 'social.profile.share').click();
  const { displayName } = memberOf(sandbox, personByEmail(sandbox, 'ada@example.com').person);
  await expect(newest(page, 'share-card.showcase')).toContainText(`${displayName}'s picks`);
  await takePictures(page, 'profile-card');
  await newest(page, 'shareCard.header.close').click();
  await expect(page.getByTestId('shareCard.preview')).toHaveCount(0);
  await newest(page, 'social.profileTab.about').click();
  await takePictures(page, 'profile-about');
  await newest(page, 'social.profile.settings').scrollIntoViewIfNeeded();
  await takePictures(page, 'profile-settings');
});
