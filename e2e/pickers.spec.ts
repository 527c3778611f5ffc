import type { Locator, Page } from '@playwright/test';
import { expect, shown, takePictures, test } from './app.ts';

const BASE_USDC = '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913';
const JUP = 'JUPyiwrYJFskUPiHa7hkeR8VUtAeFoSYbKedZNsDvCN';
/** In no catalogue, and hidden in the portfolio. */
const RETIRED_COIN = '0x7c41d0a9be35f2c6a81e4db09f3a57ec26b8d1f4';

const resultOf = (page: Page) => page.getByTestId('gallery.picker.result');

/** The drawn rows as "chain.symbol", from top to bottom: a recycled list keeps no order in the page. */
function rowsOf(picker: Locator): Promise<string[]> {
  return picker
    .getByTestId(/\.item\./)
    .evaluateAll((rows) =>
      rows
        .sort((a, b) => a.getBoundingClientRect().top - b.getBoundingClientRect().top)
        .map((row) => row.dataset.testid?.split('.item.')[1] ?? ''),
    );
}

/** Both taps land before the picker has moved. */
const tapTwice = (row: Locator) =>
  row.evaluate((element: HTMLElement) => {
    element.click();
    element.click();
  });

test.beforeEach(({ openSignedIn }) => openSignedIn('/gallery').then(() => undefined));

test.describe('the token selector', () => {
  async function open(page: Page) {
    await page.getByTestId('gallery.picker.all').click();
    const picker = shown(page, 'token-selector');
    await expect(picker.getByTestId('token-selector.item.solana.sol')).toContainText('2.50 SOL');
    return { picker, search: picker.getByTestId('token-selector.search'), rows: () => rowsOf(picker) };
  }

  test('lists held tokens first and no spam, and narrows by chip and search', async ({ page }) => {
    const { picker, search, rows } = await open(page);
    await takePictures(page, 'selector');

    // The list scrolls inside the sheet, to the end of the catalogue.
    await picker.getByTestId('token-selector.item.solana.sol').hover();
    await page.mouse.wheel(0, 3000);
    await expect(picker.getByTestId('token-selector.item.solana.usdt')).toBeInViewport();

    await picker.getByTestId('token-selector.chain.base').click();
    await expect.poll(rows).toEqual(['base.usdc', 'base.eth', 'base.seed', 'base.aero']);
    await takePictures(page, 'selector-base');

    await picker.getByTestId('token-selector.chain.all').click();
    await search.pressSequentially('tether');
    await expect.poll(rows).toEqual(['bsc.usdt', 'solana.usdt', 'polygon.usdt']);
    for (const unwanted of ['GIFT', 'OLDC', 'Hyperliquid']) {
      await search.fill(unwanted);
      await expect(picker.getByTestId('token-selector.empty')).toContainText('No tokens found');
    }
  });

  test('finds a pasted address, and refuses a mistyped one', async ({ page }) => {
    const { picker, search, rows } = await open(page);
    await search.fill(BASE_USDC);
    await expect.poll(rows).toEqual(['base.usdc']);
    await search.fill(JUP);
    await expect.poll(rows).toEqual(['solana.jup']);

    await search.fill(BASE_USDC.replace('fCD', 'fcD'));
    await expect(picker.getByTestId('token-selector.empty')).toContainText('Invalid token address.');
    expect(await rows()).toEqual([]);
    await takePictures(page, 'selector-mistyped');

    await picker.getByTestId('token-selector.chain.bsc').click();
    await search.fill(RETIRED_COIN);
    await picker.getByTestId('token-selector.item.bsc.oldc').click();
    await expect(resultOf(page)).toHaveText('Picked 1×, closed 0×: OLDC on bsc');
  });

  test('selects once for a double tap, and tells of being dismissed', async ({ page }) => {
    const { picker } = await open(page);
    await tapTwice(picker.getByTestId('token-selector.item.base.usdc'));
    await expect(picker).toHaveCount(0);
    await expect(resultOf(page)).toHaveText('Picked 1×, closed 0×: USDC on base');

    await open(page);
    await takePictures(page, 'selector-current');
    await picker.getByTestId('token-selector.item.base.usdc').click();
    await page.keyboard.press('Escape');
    await expect(resultOf(page)).toHaveText('Picked 1×, closed 1×: USDC on base');
  });
});

test.describe('the picker over a flow’s own list', () => {
  test('lists held tokens first, searches, selects once and remembers', async ({ page }) => {
    await page.getByTestId('gallery.quickPick').scrollIntoViewIfNeeded();
    await takePictures(page, 'gallery');
    await page.getByTestId('gallery.picker.owned').click();
    const picker = shown(page, 'owned-token-selector');
    const rows = () => rowsOf(picker);
    await expect.poll(async () => (await rows()).slice(0, 3)).toEqual(['bsc.bnb', 'solana.bonk', 'base.eth']);
    await expect(picker.getByTestId('owned-token-selector.item.bsc.bnb')).toContainText('$');
    await takePictures(page, 'owned');

    await picker.getByTestId('owned-token-selector.search').fill('bnb');
    await expect.poll(rows).toEqual(['bsc.bnb', 'bsc.cake', 'bsc.usdt']);
    await tapTwice(picker.getByTestId('owned-token-selector.item.bsc.cake'));
    await expect(picker).toHaveCount(0);
    await expect(resultOf(page)).toHaveText('Picked 1×, closed 0×: CAKE on bsc');

    await page.getByTestId('gallery.quickPick.select').click();
    await page.getByTestId('gallery.picker.modal').click();
    await expect(picker.getByTestId('owned-token-selector.heading')).toBeFocused();
    await expect.poll(async () => (await rows()).slice(0, 3)).toEqual(['solana.sol', 'bsc.cake', 'bsc.bnb']);
    await takePictures(page, 'owned-modal');
    await page.getByTestId('owned-token-selector.backdrop').click({ position: { x: 20, y: 20 } });
    await expect(picker).toHaveCount(0);
  });

  test('recovers from a failed load, and opens the rest of a long list on request', async ({ page }) => {
    await page.getByTestId('gallery.quickPick').waitFor();
    await page.getByTestId('gallery.picker.failed').click();
    const picker = shown(page, 'owned-token-selector');
    await expect(picker).toContainText('The list is out of reach.');
    await takePictures(page, 'owned-failed');
    await picker.getByRole('button', { name: 'Try again' }).click();
    await picker.getByTestId('owned-token-selector.item.bsc.bnb').hover();
    await page.mouse.wheel(0, 3000);

    const browseAll = picker.getByTestId('owned-token-selector.browse-all');
    await expect(browseAll).toBeInViewport();
    await takePictures(page, 'owned-end');
    expect(await rowsOf(picker)).not.toContain('base.aero');
    await browseAll.click();
    await expect(picker.getByTestId('owned-token-selector.item.base.aero')).toBeInViewport();
  });
});
