import type { Browser } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { holdingOf } from '../sandbox/world/money/holdings.ts';
import { personByEmail } from '../sandbox/world/people/people.ts';
import { affiliateOf, payCommissions, referralCodeOf } from '../sandbox/world/people/referrals.ts';
import { recordDeed } from '../sandbox/world/season/missions.ts';
import { LISTED_TOKENS } from '../sandbox/world/tokens/catalogue.ts';
import { enterByCode, expect, newest, openApp, signOut, takePictures, test } from './app.ts';

test.use({ viewport: { width: 360, height: 740 } });

const personOf = (sandbox: Sandbox, email: string) => personByEmail(sandbox, email).person;
const referrerOf = (sandbox: Sandbox, email: string) =>
  affiliateOf(sandbox, personOf(sandbox, email)).referrerId;

async function openElsewhere(browser: Browser, path: string) {
  const context = await browser.newContext({ viewport: { width: 360, height: 740 } });
  const page = await context.newPage();
  await openApp(page, path);
  return page;
}

test('a friend who follows an invite link appears in the list, and earns by trading', async ({
  page,
  context,
  browser,
  sandbox,
  openSignedIn,
}) => {
  const ada = await openSignedIn('/account');
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await newest(page, 'account.referrals').click();
  await expect(newest(page, 'referrals.friend')).toHaveCount(1);
  await takePictures(page, 'referrals');
  await newest(page, 'referrals.controls.invite').click();
  const link = await page.evaluate(() => navigator.clipboard.readText());
  expect(link).toMatch(/\/invite\/Nuv\w{5}$/);

  const friend = await openElsewhere(browser, new URL(link).pathname);
  await enterByCode(friend, sandbox, 'ben@example.com');
  await expect.poll(() => referrerOf(sandbox, 'ben@example.com')).toBe(ada.id);

  recordDeed(sandbox, personOf(sandbox, 'ben@example.com').id, 'prediction_trade', 1200);
  await openApp(page, '/you/creator/referrals');
  const ben = page.getByTestId('referrals.friend').first();
  await expect(ben).toContainText('ben');
  await expect(ben).toContainText('1 trade · $1,200 volume');
  await expect(ben).toContainText('$6.00');

  for (const [control, sheet] of [
    ['desk', 'program'],
    ['cashback', 'cashback'],
    ['code', 'code'],
    ['commission', 'rates'],
    ['earnings', 'earnings'],
  ] as const) {
    await newest(page, `referrals.controls.${control}`).click();
    await expect(newest(page, `referrals.${sheet}`)).toBeVisible();
    await page.waitForTimeout(700);
    await takePictures(page, `referrals-${sheet}`);
    // The keyboard reaches what is in the sheet, and then goes on where it was.
    await page.keyboard.press('Tab');
    await expect(page.locator('[role="dialog"] :focus')).toHaveCount(1);
    await newest(page, `referrals.${sheet}.header.close`).click();
    await expect(page.getByTestId(`referrals.${sheet}`).filter({ visible: true })).toHaveCount(0);
    await expect(newest(page, `referrals.controls.${control}`)).toBeFocused();
  }
});

test('a link that comes while the backend fails is applied later by itself', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  await openSignedIn('/');
  sandbox.faults.add({ kind: 'error', path: '/api/affiliate/attribute', status: 503, times: 20 });
  const host = personOf(sandbox, 'host@nuvra.example');
  await openApp(page, '/join?ref=Welcome');
  await expect(page).toHaveURL('/home');
  expect(referrerOf(sandbox, 'ada@example.com')).toBeUndefined();
  sandbox.faults.clear();
  await expect(page.getByText('Referral applied!')).toBeVisible({ timeout: 45_000 });
  expect(referrerOf(sandbox, 'ada@example.com')).toBe(host.id);
});

test('a code that is wrong or one’s own is dropped from a link, and refused in words when typed', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  await openSignedIn('/');
  const own = referralCodeOf(personOf(sandbox, 'ada@example.com'));
  const pending = () =>
    page.evaluate(() => Object.keys(localStorage).filter((key) => key.endsWith('pending_referral_code')));
  for (const path of ['/ref/NOBODY', `/invite/${own}`, '/ref/%20']) {
    await openApp(page, path);
    await expect(page).toHaveURL('/home');
    await expect.poll(pending).toEqual([]);
  }

  await openApp(page, '/profile-setup?showX=true');
  await expect(newest(page, 'referralEntry.onboarding.toggle')).toBeVisible();
  await takePictures(page, 'referrals-profile-setup');
  await openApp(page, '/you/creator/referrals');
  await newest(page, 'referrals.controls.cashback').click();
  await newest(page, 'referralEntry.onboarding.toggle').click();
  // A press on what the growing sheet does not show yet would scroll the page under it.
  await page.waitForTimeout(1000);
  const submit = () => newest(page, 'referralEntry.onboarding.submit').click();
  const field = newest(page, 'referralEntry.onboarding.field');
  const form = newest(page, 'referralEntry.onboarding');
  await submit();
  await expect(form).toContainText('Enter a referral code.');
  await field.fill('NOBODY');
  await submit();
  await expect(form).toContainText('Invalid referral code');
  // The sheet still grows.
  await page.waitForTimeout(1000);
  await takePictures(page, 'referrals-refused');
  await field.fill(own);
  await submit();
  await expect(form).toContainText('You cannot refer yourself');
  // The code is applied, but its answer never arrives.
  sandbox.faults.add({ kind: 'lose-answer', path: '/api/affiliate/add-retroactive' });
  await field.fill('Welcome');
  await submit();
  await expect(newest(page, 'referrals.cashback.own')).toContainText('@nuvra');
  await expect(form).toHaveCount(0);
});

for (const isLost of [false, true]) {
  test(`commission is paid once${isLost ? ', also when the answer is lost' : ''}`, async ({
    page,
    sandbox,
    openSignedIn,
    quietConsole,
  }) => {
    quietConsole.allow(/Failed to load resource/);
    const ada = await openSignedIn('/you/creator/referrals');
    const usdc = LISTED_TOKENS.find(({ chainID, symbol }) => chainID === 'solana' && symbol === 'USDC');
    if (!usdc) throw new Error('USDC is gone');
    const before = holdingOf(sandbox, ada.id, usdc);
    await newest(page, 'referrals.controls.claim').click();
    const available = newest(page, 'referrals.claim.available');
    await expect(available).toContainText('$');
    const amount = /\$([\d.]+)/.exec(await available.innerText())?.[1] ?? '';
    if (isLost) {
      sandbox.faults.add({ kind: 'lose-answer', path: '/api/affiliate/claim' });
    }
    const claims: string[] = [];
    page.on('request', (request) => {
      if (request.method() === 'POST' && request.url().endsWith('/affiliate/claim'))
        claims.push(request.url());
    });
    await newest(page, 'referrals.claim.submit').click();
    await expect(page.getByText('Your commission is on its way')).toBeVisible();
    await expect(newest(page, 'referrals.payout')).toContainText(`$${amount}`);
    await expect(available).toContainText('$0.00');
    await expect(page.getByRole('alert')).toHaveCount(0);
    // The sheet still grows.
    await page.waitForTimeout(1000);
    await takePictures(page, `referrals-claimed${isLost ? '-lost' : ''}`);
    expect(claims).toHaveLength(1);
    expect(payCommissions(sandbox, Number.POSITIVE_INFINITY)).toBe(1);
    expect(holdingOf(sandbox, ada.id, usdc) - before).toBe(BigInt(Math.round(Number(amount) * 1e6)));
  });
}

test('the next person sees neither the last one’s commission nor their spin', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await openSignedIn('/you/surprise-bonus');
  await newest(page, 'surprise-bonus.spin').click();
  await newest(page, 'surprise-bonus.claim').click();
  await expect(newest(page, 'surprise-bonus.claimed')).toBeVisible();
  await openApp(page, '/you/creator/referrals');
  await newest(page, 'referrals.controls.claim').click();
  await newest(page, 'referrals.claim.submit').click();
  await expect(newest(page, 'referrals.claim.available')).toContainText('$0.00');
  await expect(newest(page, 'referrals.payout')).toBeVisible();

  await openApp(page, '/account');
  await signOut(page);
  await enterByCode(page, sandbox, 'ben@example.com');
  await openApp(page, '/you/creator/referrals');
  await newest(page, 'referrals.controls.claim').click();
  await expect(newest(page, 'referrals.claim.available')).toContainText(/\$[1-9]/);
  await expect(page.getByTestId('referrals.payout')).toHaveCount(0);
  await openApp(page, '/you/surprise-bonus');
  await expect(newest(page, 'surprise-bonus.spin')).toBeEnabled();
  await expect(page.getByTestId('surprise-bonus.claimed')).toHaveCount(0);
});
