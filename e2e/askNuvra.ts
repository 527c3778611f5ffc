import type { Page } from '@playwright/test';
import { expect, newest, shown } from './app.ts';

export async function ask(page: Page, text: string) {
  await newest(page, 'ask-nuvra.composer.text').fill(text);
  await newest(page, 'ask-nuvra.send').click();
}

/** Asks, and waits for the whole answer. */
export async function hear(page: Page, text: string) {
  await ask(page, text);
  await expect(shown(page, 'ask-nuvra.question').filter({ hasText: text }).last()).toBeVisible();
  await expect(newest(page, 'ask-nuvra.send')).toBeVisible({ timeout: 30_000 });
}
