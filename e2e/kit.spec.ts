import type { Locator, Page } from '@playwright/test';
import { expect, openApp, test } from './app.ts';
import { boxOf, slide } from './slide.ts';

async function openGallery(page: Page, section: string): Promise<void> {
  await openApp(page, '/gallery');
  await page.getByTestId(`gallery.${section}`).scrollIntoViewIfNeeded();
}

/** Slides with a finger on the glass. */
async function slideByFinger(page: Page, slider: Locator): Promise<void> {
  const { x, y, width, height } = await boxOf(slider);
  const glass = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', at?: number) =>
    glass.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: at === undefined ? [] : [{ x: at, y: y + height / 2 }],
    });
  await touch('touchStart', x + height / 2);
  for (let step = 1; step <= 10; step += 1) {
    await touch('touchMove', x + height / 2 + ((width - height) * step) / 10);
  }
  await touch('touchEnd');
}

/**
 * The gallery's work is a pause of so many milliseconds, which the gestures of a busy machine would outlast. From now
 * on it lasts until the returned function ends it.
 */
async function holdWork(page: Page, control: Locator, pauseMs: number) {
  const held = await page.evaluateHandle((pauseMs) => {
    const waiting: (() => void)[] = [];
    window.setTimeout = new Proxy(window.setTimeout, {
      apply(wait, _this, args) {
        if (args[1] !== pauseMs) return Reflect.apply(wait, window, args);
        waiting.push(args[0]);
      },
    });
    return waiting;
  }, pauseMs);
  return async () => {
    await expect(control).toHaveAttribute('aria-busy', 'true');
    await held.evaluate((waiting) => {
      for (const end of waiting.splice(0)) end();
    });
    await expect(control).not.toHaveAttribute('aria-busy', 'true');
  };
}

test.describe('a slide that confirms', () => {
  test.beforeEach(({ page }) => openGallery(page, 'slides'));

  test('confirms once, however often and fast it is dragged meanwhile', async ({ page }) => {
    const slider = page.getByTestId('gallery.slide');
    const count = page.getByTestId('gallery.slide.count');
    const endWork = await holdWork(page, slider, 1500);
    for (let drag = 0; drag < 4; drag += 1) await slide(page, slider, 1, 3);
    await expect(count).toHaveText('Confirmed 1×');

    // Once the work is over the slider is ready for the next person's wish, and for one more only.
    await endWork();
    await expect(count).toHaveText('Confirmed 1×');
    await slideByFinger(page, slider);
    await slideByFinger(page, slider);
    await endWork();
    await expect(count).toHaveText('Confirmed 2×');
  });

  test('confirms a slide of which a busy page sees only the end', async ({ page }) => {
    await slide(page, page.getByTestId('gallery.slide'), 1, 1);
    await expect(page.getByTestId('gallery.slide.count')).toHaveText('Confirmed 1×');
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
    const endWork = await holdWork(page, slider, 1500);
    await slider.focus();
    await page.keyboard.press('Enter');
    await page.keyboard.press('Enter');
    await page.keyboard.press('Space');
    await endWork();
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
    const endWork = await holdWork(page, button, 900);
    await push(30);
    for (let swipe = 0; swipe < 3; swipe += 1) await push(110);
    await endWork();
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

test('a menu works by keyboard and gives the focus back', async ({ page }) => {
  await openGallery(page, 'sheets');
  const trigger = page.getByTestId('gallery.menu');
  await trigger.focus();
  await expect(trigger).toHaveAttribute('aria-haspopup', 'menu');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('menuitem')).toHaveCount(5);
  await expect(page.getByRole('menuitem', { name: 'Day' })).toBeFocused();
  await page.keyboard.press('ArrowDown');
  await expect(page.getByRole('menuitem', { name: 'Week' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('menu')).toHaveCount(0);
  await expect(trigger).toHaveAccessibleName('week');
  await expect(trigger).toBeFocused();

  await trigger.click();
  await page.getByRole('menuitem', { name: 'More' }).press('ArrowRight');
  await page.getByRole('menuitem', { name: 'All time' }).press('Enter');
  await expect(page.getByRole('menu')).toHaveCount(0);
  await expect(trigger).toHaveAccessibleName('all');
});

test('a swiped row shows its actions and closes when one is pressed', async ({ page }) => {
  await openGallery(page, 'sheets');
  const row = page.getByTestId('gallery.row');
  const archive = page.getByTestId('gallery.row.archive');
  const { x, y, width } = await boxOf(row);
  await page.mouse.move(x + width - 40, y + 30);
  await page.mouse.down();
  await page.mouse.move(x + 60, y + 30, { steps: 12 });
  await page.mouse.up();
  await archive.click();
  await expect(page.getByTestId('gallery.menu')).toHaveAccessibleName('archived');
  // The row is back over its buttons: they can no longer be hit.
  await expect(async () => {
    await expect(archive.click({ trial: true, timeout: 200 })).rejects.toThrow();
  }).toPass();
});

test('a toast turns into its outcome, can be read aloud and closed by keyboard', async ({ page }) => {
  await openGallery(page, 'notices');
  await page.getByRole('button', { name: 'Loading', exact: true }).click();
  const toast = page.getByRole('alert').filter({ hasText: 'Sending 20 USDC…' });
  await expect(toast.getByRole('progressbar')).toBeVisible();
  const outcome = page.getByRole('alert').filter({ hasText: 'Sent' });
  await expect(outcome).toBeVisible();
  await expect(toast).toHaveCount(0);
  await outcome.getByRole('button', { name: 'Dismiss' }).press('Enter');
  await expect(outcome).toHaveCount(0);

  await page.getByRole('button', { name: 'Warning', exact: true }).click();
  await page.getByRole('button', { name: 'Low balance' }).click();
  await expect(page.getByRole('alert').filter({ hasText: 'Opened' })).toBeVisible();
});
