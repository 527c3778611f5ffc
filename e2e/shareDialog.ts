import type { Page } from '@playwright/test';

type Dialog = { dialog: { messages: string[]; isCancelled: boolean } };

/** Stands in for the phone's dialog: keeps what it is given, and answers as the test says. */
export const answerShares = (page: Page) =>
  page.addInitScript(() => {
    const dialog = { messages: [] as string[], isCancelled: false };
    Object.assign(window, { dialog });
    navigator.canShare = () => true;
    navigator.share = async ({ text = '' } = {}) => {
      dialog.messages.push(text);
      if (dialog.isCancelled) throw new DOMException('Cancelled', 'AbortError');
    };
  });

export const readMessages = (page: Page) =>
  page.evaluate(() => (window as unknown as Dialog).dialog.messages);

export const cancelShares = (page: Page, isCancelled: boolean) =>
  page.evaluate((value) => {
    (window as unknown as Dialog).dialog.isCancelled = value;
  }, isCancelled);
