import type { Locator, Page } from '@playwright/test';
import { expect, test } from './app.ts';

async function openGallery(page: Page, section: string): Promise<void> {
  await page.goto('/gallery');
  await page.getByTestId(`gallery.${section}`).scrollIntoViewIfNeeded();
}

async function boxOf(target: Locator) {
  await target.scrollIntoViewIfNeeded();
  const box = await target.boundingBox();
  if (!box) throw new Error('The control is not on the page.');
  return box;
}

/** Drags a slider's handle by a share of the track and lets go. */
async function slide(page: Page, slider: Locator, share: number, steps = 12): Promise<void> {
  const { x, y, width, height } = await boxOf(slider);
  const [start, middle] = [x + height / 2, y + height / 2];
  await page.mouse.move(start, middle);
  await page.mouse.down();
  await page.mouse.move(start + (width - height) * share, middle, { steps });
  await page.mouse.up();
}

test.describe('a slide that confirms', () => {
  test.beforeEach(({ page }) => openGallery(page, 'slides'));

  test('confirms once, however often and fast it is dragged meanwhile', async ({ page }) => {
    const slider = page.getByTestId('gallery.slide');
    const count = page.getByTestId('gallery.slide.count');
    for (let drag = 0; drag < 4; drag += 1) await slide(page, slider, 1, 3);
    await expect(count).toHaveText('Confirmed 1×');
    await expect(slider).toHaveAttribute('aria-busy', 'true');

    // Once the work is over the slider is ready for the next person's wish, and for one more only.
    await expect(slider).not.toHaveAttribute('aria-busy', 'true');
    await expect(count).toHaveText('Confirmed 1×');
    await slide(page, slider, 1);
    await slide(page, slider, 1, 2);
    await expect(slider).not.toHaveAttribute('aria-busy', 'true');
    await expect(count).toHaveText('Confirmed 2×');
  });

  test('does nothing for a tap, half a slide, a slide taken back or a disabled slider', async ({ page }) => {
    const slider = page.getByTestId('gallery.slide');
    const { x, y, width, height } = await boxOf(slider);
    await slider.click();
    await slide(page, slider, 0.5, 30);
    await page.mouse.move(x + height / 2, y + height / 2);
    await page.mouse.down();
    await page.mouse.move(x + width, y + height / 2, { steps: 10 });
    await page.mouse.move(x + width / 2, y + height / 2, { steps: 10 });
    await page.mouse.up();
    await slide(page, page.getByTestId('gallery.slide.disabled'), 1);
    await page.waitForTimeout(300);
    await expect(page.getByTestId('gallery.slide.count')).toHaveText('Confirmed 0×');
  });

  test('can be confirmed by keyboard, once', async ({ page }) => {
    const slider = page.getByTestId('gallery.slide');
    await slider.focus();
    await page.keyboard.press('Enter');
    await page.keyboard.press('Enter');
    await page.keyboard.press('Space');
    await expect(slider).not.toHaveAttribute('aria-busy', 'true');
    await expect(page.getByTestId('gallery.slide.count')).toHaveText('Confirmed 1×');
  });

  test('pushed up, takes no second push while it works and while it shows success', async ({ page }) => {
    const button = page.getByTestId('gallery.push');
    const { x, y, width, height } = await boxOf(button);
    const push = async (distance: number) => {
      await page.mouse.move(x + width / 2, y + height / 2);
      await page.mouse.down();
      await page.mouse.move(x + width / 2, y + height / 2 - distance, { steps: 8 });
      await page.mouse.up();
    };
    await push(30);
    for (let swipe = 0; swipe < 3; swipe += 1) await push(110);
    await expect(button).toHaveAttribute('aria-busy', 'true');
    await expect(button).toHaveAccessibleName(/Done/);
    await push(110);
    await expect(page.getByTestId('gallery.push.count')).toHaveText('Confirmed 1×');
  });
});

test('an amount can be typed, pasted, capped and slid', async ({ page }) => {
  await openGallery(page, 'keyboard');
  const amount = page.getByTestId('gallery.amount');
  const keys = page.getByTestId('gallery.keyboard');
  const press = async (text: string) => {
    for (const key of text) await keys.getByTestId(`number-keyboard.${key}`).first().click();
  };
  await press('0.50');
  await expect(amount).toHaveText(/^0\.50 of/);
  await page.keyboard.type('7');
  await page.keyboard.press('Backspace');
  await page.keyboard.press('Backspace');
  await expect(amount).toHaveText(/^0\.5 of/);

  const paste = (text: string) =>
    page.evaluate((pasted) => {
      const clipboardData = new DataTransfer();
      clipboardData.setData('text', pasted);
      document.body.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
    }, text);
  await paste('$1,020.75');
  await expect(amount).toHaveText(/^1020\.75 of/);
  await paste('-5e3');
  await expect(amount).toHaveText(/^1020\.75 of/);
  await press('99');
  await paste('99999');
  await expect(amount).toHaveText('1204.118237 of 1204.118237');

  const track = page.getByTestId('gallery.amountSlider');
  const { x, y, width, height } = await boxOf(track);
  await page.mouse.move(x + width, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width / 2, y + height / 2, { steps: 15 });
  await page.mouse.up();
  await expect(amount).toHaveText(/^602\.05 of/);
  await page.getByTestId('gallery.amountSlider.100').click();
  await expect(amount).toHaveText('1204.118237 of 1204.118237');
  await track.focus();
  await page.keyboard.press('ArrowLeft');
  await expect(amount).toHaveText(/^1192\.07 of/);
});
