import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { expect, openApp, signInByCode, test } from './app.ts';

async function signIn(page: Page, sandbox: Sandbox, email: string) {
  await signInByCode(page.getByTestId('signIn'), sandbox, email);
  await expect(page.getByTestId('account')).toBeVisible();
}

async function addresses(page: Page) {
  await expect(page.getByTestId('account.evm')).toContainText('0x');
  return [
    await page.getByTestId('account.evm').innerText(),
    await page.getByTestId('account.solana').innerText(),
  ];
}

test('a person stays signed in over reloads and outages, and leaves nothing to the next', async ({
  page,
  sandbox,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  // The clock is put forward, and an icon font that is still loading then counts as late.
  quietConsole.allow(/font family "ionicons" timed out/);
  let renewals = 0;
  // Counted when asked for: a reload can swallow the news of an answer that the page has already taken.
  page.on('request', (request) => {
    if (request.url().endsWith('/api/v1/auth/refresh')) renewals += 1;
  });
  await page.clock.install();
  await openApp(page, '/account');
  await signIn(page, sandbox, 'ada@example.com');
  const first = await addresses(page);

  await page.reload();
  expect(await addresses(page)).toEqual(first);

  // Access tokens live for two minutes: each of these steps needs another one.
  for (let renewal = 0; renewal < 3; renewal += 1) {
    const before = renewals;
    await page.clock.fastForward(110_000);
    await page.reload();
    expect(await addresses(page)).toEqual(first);
    await expect.poll(() => renewals).toBeGreaterThan(before);
  }

  // The identity service is gone for a while; nobody is signed out for that.
  sandbox.faults.add({ kind: 'error', path: '/api/v1/auth/refresh', status: 503, times: 20 });
  await page.clock.fastForward(110_000);
  await page.reload();
  await expect(page.getByTestId('account')).toBeVisible();
  await expect(page.getByTestId('signIn')).toHaveCount(0);
  sandbox.faults.clear();
  await page.reload();
  expect(await addresses(page)).toEqual(first);

  await page.getByTestId('account.signOut').click();
  await expect(page.getByTestId('signIn')).toBeVisible();
  expect(await page.locator('body').innerText()).not.toContain('ada');

  await signIn(page, sandbox, 'ben@example.com');
  const second = await addresses(page);
  expect(second).not.toEqual(first);
  expect(await page.locator('body').innerText()).not.toContain('ada');
});

test('all tabs of a browser show the same person', async ({ page, sandbox, context }) => {
  const other = await context.newPage();
  await openApp(other, '/account');
  await openApp(page, '/account');
  await signIn(page, sandbox, 'cleo@example.com');
  await expect(other.getByTestId('account.name')).toContainText('cleo');
  await page.getByTestId('account.signOut').click();
  await expect(other.getByTestId('signIn')).toBeVisible();
  await signIn(page, sandbox, 'dora@example.com');
  await expect(other.getByTestId('account.name')).toContainText('dora');
  await page.reload();
  await expect(page.getByTestId('account.name')).toContainText('dora');
});
