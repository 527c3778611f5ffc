import type { Page } from '@playwright/test';
import { expect, openApp, pull, shown, takePictures, test } from './app.ts';
import { ARRIVAL, moneyOf } from './money.ts';

test.use({ viewport: { width: 360, height: 640 } });

const EMAIL = 'ada@example.com';
const CASHBACK = '/api/rewards/trader-cashback';
const BONUSES = '/api/surprise-bonuses';

/** The claims that the page has sent. */
function watchClaims(page: Page): string[] {
  const claims: string[] = [];
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().endsWith('/claim')) claims.push(request.url());
  });
  return claims;
}

for (const isAnswerLost of [false, true]) {
  const how = isAnswerLost ? ', also when the answer is lost' : '';

  test(`a cashback of $25 arrives in the wallet, once${how}`, async ({
    page,
    sandbox,
    openSignedIn,
    quietConsole,
  }) => {
    if (isAnswerLost) quietConsole.allow(/Failed to load resource/);
    const claims = watchClaims(page);
    const person = await openSignedIn('/cashback');
    const before = moneyOf(sandbox, person).solana;
    const status = shown(page, 'trader-cashback.status');
    const action = shown(page, 'trader-cashback.action');
    await expect(shown(page, 'trader-cashback.amount')).toContainText('$25.00');
    await expect(action).toBeInViewport({ ratio: 1 });
    if (!isAnswerLost) await takePictures(page, 'cashback-offered');
    if (isAnswerLost) sandbox.faults.add({ kind: 'lose-answer', method: 'POST', path: CASHBACK });

    await action.click();
    await expect(page.getByText('Cashback claim started')).toBeVisible();
    await expect(status).toContainText('Your cashback is on the way');
    await expect(action).toBeDisabled();
    if (!isAnswerLost) await takePictures(page, 'cashback-on-its-way');
    await expect(status).toContainText('Cashback delivered', ARRIVAL);
    await expect(action).toHaveText('View transaction');
    expect(moneyOf(sandbox, person).solana).toBe(before + 25);
    expect(claims).toHaveLength(1);
    if (!isAnswerLost) await takePictures(page, 'cashback-delivered');
  });

  test(`the wheel stops on a win, which is claimed and still shows after a reload${how}`, async ({
    page,
    sandbox,
    openSignedIn,
    quietConsole,
  }) => {
    if (isAnswerLost) quietConsole.allow(/Failed to load resource/);
    const claims = watchClaims(page);
    const person = await openSignedIn('/you/surprise-bonus');
    const before = moneyOf(sandbox, person).solana;
    const status = shown(page, 'surprise-bonus.status');
    const spin = shown(page, 'surprise-bonus.spin');
    await expect(spin).toBeEnabled();
    if (!isAnswerLost) await takePictures(page, 'bonus-wheel');

    await spin.click();
    await expect(status).toHaveText('Good luck!');
    await expect(status).toHaveText('You won a bonus!', { timeout: 10_000 });
    await expect(shown(page, 'surprise-bonus.unclaimed')).toContainText('$5.00');
    await expect(shown(page, 'surprise-bonus.claim')).toBeInViewport({ ratio: 1 });
    if (!isAnswerLost) await takePictures(page, 'bonus-won');
    if (isAnswerLost) sandbox.faults.add({ kind: 'lose-answer', method: 'POST', path: BONUSES });
    await shown(page, 'surprise-bonus.claim').click();
    await expect(page.getByText('5.00 USDC claimed')).toBeVisible();
    await expect(shown(page, 'surprise-bonus.claimed')).toContainText('5.00');
    expect(moneyOf(sandbox, person).solana).toBe(before + 5);
    expect(claims).toHaveLength(1);

    await openApp(page, '/you/surprise-bonus');
    await expect(shown(page, 'surprise-bonus.claimed')).toContainText('5.00');
    await expect(status).toHaveText('You won a bonus!');
    await expect(spin).toBeDisabled();
    await shown(page, 'surprise-bonus.claimed').scrollIntoViewIfNeeded();
    if (!isAnswerLost) await takePictures(page, 'bonus-claimed');
  });
}

test('a payout that failed, an offer that ended and a spin without a bonus say so', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/cashback');
  const status = shown(page, 'trader-cashback.status');
  await shown(page, 'trader-cashback.action').click();
  await expect(status).toContainText('on the way');
  await pull(sandbox, '/cashback', { email: EMAIL, condition: 'payout-failed' });
  await expect(status).toContainText('taking longer than expected');
  await takePictures(page, 'cashback-delayed');

  await pull(sandbox, '/cashback/offers', { email: EMAIL });
  await pull(sandbox, '/cashback', { email: EMAIL, condition: 'expired' });
  await openApp(page, '/cashback');
  await expect(status).toContainText('This reward has expired');
  await takePictures(page, 'cashback-ended');

  await sandbox.app.request('/sandbox/surprise-bonuses', {
    method: 'DELETE',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ email: EMAIL }),
  });
  // Somebody who wants nothing to move sees the result at once.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await openApp(page, '/you/surprise-bonus');
  await shown(page, 'surprise-bonus.spin').click();
  await expect(shown(page, 'surprise-bonus.none')).toBeVisible({ timeout: 2000 });
  await shown(page, 'surprise-bonus.none').scrollIntoViewIfNeeded();
  await takePictures(page, 'bonus-none');

  // What arrives later is worth another spin.
  await pull(sandbox, '/surprise-bonuses', { email: EMAIL, amount: '12.5' });
  await openApp(page, '/you/surprise-bonus');
  await shown(page, 'surprise-bonus.spin').click();
  await expect(shown(page, 'surprise-bonus.unclaimed')).toContainText('$12.50');
});
