import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { enterByCode, expect, openApp, signOut, test } from './app.ts';

async function signIn(page: Page, sandbox: Sandbox, email: string) {
  await enterByCode(page, sandbox, email);
  await openApp(page, '/account');
}

const address = (page: Page, wallet: string) =>
  page.getByTestId(`account.${wallet}`).locator('[aria-label]').first();

async function addresses(page: Page) {
  await expect(address(page, 'evm')).toHaveAttribute('aria-label', /^0x/);
  return [
    await address(page, 'evm').getAttribute('aria-label'),
    await address(page, 'solana').getAttribute('aria-label'),
  ];
}

test('a person stays signed in over reloads and outages, and leaves nothing to the next', async ({
  page,
  sandbox,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  // The clock is put forward, and an icon font that is still loading then counts as late.
  quietConsole.allow(/font family "(ionicons|material-community)" timed out/);
  let renewals = 0;
  // Counted when asked for: a reload can swallow the news of an answer that the page has already taken.
  page.on('request', (request) => {
    if (request.url().endsWith('/api/v1/auth/refresh')) renewals += 1;
  });
  await page.clock.install();
  await openApp(page);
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
  await expect(page.getByTestId('onboarding')).toHaveCount(0);
  sandbox.faults.clear();
  await page.reload();
  expect(await addresses(page)).toEqual(first);

  await signOut(page);
  await expect(page.getByTestId('onboarding')).toBeVisible();
  expect(await page.locator('body').innerText()).not.toContain('ada');

  await signIn(page, sandbox, 'ben@example.com');
  const second = await addresses(page);
  expect(second).not.toEqual(first);
  expect(await page.locator('body').innerText()).not.toContain('ada');
});

test('all tabs of a browser show the same person', async ({ page, sandbox, context, quietConsole }) => {
  // Both tabs make the account ready. The relayer takes one batch at a time, and the app asks again.
  quietConsole.allow(/status of (400|502) .*approvals\/execute/);
  const other = await context.newPage();
  await openApp(other);
  await openApp(page);
  await signIn(page, sandbox, 'cleo@example.com');
  await expect(other.getByTestId('tab.markets')).toBeVisible();
  await openApp(other, '/account');
  await expect(other.getByTestId('account.name')).toContainText('cleo');
  await signOut(page);
  await expect(other.getByTestId('onboarding')).toBeVisible();
  await signIn(page, sandbox, 'dora@example.com');
  await expect(other.getByTestId('tab.markets')).toBeVisible();
  await openApp(other, '/account');
  await expect(other.getByTestId('account.name')).toContainText('dora');
  await page.reload();
  await expect(page.getByTestId('account.name')).toContainText('dora');
});
