/*
 * Drives one market's chat room on a narrow screen and takes pictures of it: with a reply open, on
 * a short screen, with enlarged text, with a half-typed mention and with a position card. The
 * steps share a single page, so each picture shows what the earlier steps left behind. Nearly
 * everything is left to the eye; the only assertion is that a message is visible.
 */
import type { Page } from '@playwright/test';
import { expect, takePictures, test } from './app.ts';

test.use({ viewport: { width: 360, height: 740 } });
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true }).last();
const SLUG = 'who-will-be-the-next-mayor-of-port-halden';
const at = (room: string) => `/chat/${encodeURIComponent(room)}`;

/**
 * Multiplies the font sizes in the page itself, so 15px becomes 27px with a factor of 1.8.
 */
async function enlarge(page: Page, factor: number) {
  await page.evaluate((by) => {
    const grow = () => {
      for (const el of document.querySelectorAll<HTMLElement>('div,span,textarea,h1,h2')) {
        // The timer below comes by again and again; without this mark, text would grow by 1.8 each
        // time.
        if (el.dataset.grown) continue;
        const hasText = el.tagName === 'TEXTAREA' || [...el.childNodes].some((n) => n.nodeType === 3 && n.textContent?.trim());
        if (!hasText) continue;
        // Both values are read before either is written, because the computed style is live and a
        // relative line height would already have followed the new font size.
        const { fontSize, lineHeight } = getComputedStyle(el);
        el.dataset.grown = '1';
        el.style.fontSize = `${Number.parseFloat(fontSize) * by}px`;
        if (lineHeight !== 'normal') el.style.lineHeight = `${Number.parseFloat(lineHeight) * by}px`;
      }
    };
    grow();
    // Catches elements that are rendered later, such as the actions and the mention list.
    setInterval(grow, 100);
  }, factor);
  await page.waitForTimeout(1500);
}

test('look at rooms', async ({ page, openSignedIn, quietConsole }) => {
  quietConsole.allow(/.*/);
  await openSignedIn(at(`market:polymarket:${SLUG}`));
  await expect(page.getByTestId('chat.message').first()).toBeVisible();
  const list = page.getByTestId('chat.message.body').filter({ visible: true });
  await list.last().click();
  await page.getByRole('button', { name: 'Reply' }).last().click();
  await page.setViewportSize({ width: 360, height: 400 });
  await shown(page, 'chat.composer.text').pressSequentially('Hello @l');
  await page.waitForTimeout(800);
  await takePictures(page, 'look-keyboard');
  await page.setViewportSize({ width: 360, height: 740 });
  await shown(page, 'chat.composer.text').fill('A longer message of several lines, as people write them.');
  await enlarge(page, 1.8);
  await takePictures(page, 'look-large');
  await list.last().click();
  await page.waitForTimeout(800);
  await takePictures(page, 'look-large-actions');
  await page.setViewportSize({ width: 360, height: 400 });
  await page.waitForTimeout(500);
  await takePictures(page, 'look-large-keyboard');
  await shown(page, 'chat.composer.text').fill('');
  await shown(page, 'chat.composer.text').pressSequentially('Hello @l');
  await page.waitForTimeout(1000);
  await takePictures(page, 'look-large-mention');
  await page.setViewportSize({ width: 360, height: 740 });
  await page.getByTestId('chat.embed.position').last().scrollIntoViewIfNeeded();
  await page.waitForTimeout(500);
  await takePictures(page, 'look-large-card');
});

