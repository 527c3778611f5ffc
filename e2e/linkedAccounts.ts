import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { linkTestAccounts } from '../sandbox/testing/linkTestAccounts.ts';
import { TEST_KEY } from '../sandbox/world/venue/linkedAccounts.ts';
import { expect, openApp } from './app.ts';

/**
 * Gives the signed-in person two linked accounts, with $120 and $45, ready to trade and with their key in this
 * browser. The app is then opened anew where it was; the managed account is the trading account.
 */
export async function linkAccounts(page: Page, sandbox: Sandbox, person: { id: string }) {
  const accounts = linkTestAccounts(sandbox, person.id);
  const before = page.url();
  await openApp(page, '/gallery');
  await page.getByTestId('gallery.accounts').getByRole('textbox').fill(TEST_KEY);
  await page.getByTestId('gallery.accounts.link').click();
  await expect(page.getByTestId('gallery.accounts.result')).toHaveText('2 accounts linked');
  await openApp(page, before);
  return accounts;
}

/** Chooses the trading account in the open picker, and waits until the sheet has gone. */
export async function pickAccount(page: Page, accountId: string) {
  await page.getByTestId(`prediction.account-picker.${accountId}`).filter({ visible: true }).last().click();
  await expect(page.getByTestId('app.screens')).not.toHaveAttribute('inert');
}
