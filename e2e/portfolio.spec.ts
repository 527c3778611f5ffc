import type { Page } from '@playwright/test';
import { givePosition } from '../sandbox/testing/givePosition.ts';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import { needMarket } from '../sandbox/world/markets/marketViews.ts';
import { settleMarket } from '../sandbox/world/markets/world.ts';
import { giveCombo } from '../sandbox/world/venue/heldCombos.ts';
import { givePastCalls } from '../sandbox/world/venue/pastCalls.ts';
import { enterOrder } from '../sandbox/world/venue/venueAccount.ts';
import { expect, openApp, takePictures, test } from './app.ts';
import { scroll } from './marketsTab.ts';

const EMAIL = 'ada@example.com';
const TURNOUT = 'will-turnout-in-the-norlund-election-exceed-70';

const part = (page: Page, id: string) => page.getByTestId(`portfolio.${id}`).filter({ visible: true });

test('look', async ({ page, sandbox, openSignedIn }) => {
  const { id } = readyPerson(sandbox, EMAIL);
  givePastCalls(sandbox, id);
  givePosition(sandbox, id, { shares: 40 });
  givePosition(sandbox, id, { shares: 25.5, price: 0.7 });
  givePosition(sandbox, id, { shares: 300, price: 0.2 });
  settleMarket(sandbox, givePosition(sandbox, id, { shares: 12 }).market, 0);
  settleMarket(sandbox, givePosition(sandbox, id, { shares: 22 }).market, 1);
  giveCombo(sandbox, id);
  const market = needMarket(sandbox, TURNOUT);
  enterOrder(sandbox, id, { side: 'BUY', tokenId: market.tokenIds[0], shares: 50, price: 0.1 } as never);
  await page.setViewportSize({ width: 360, height: 780 });
  await openSignedIn('/home');
  await expect(part(page, 'list')).toContainText('Live');
  await page.waitForTimeout(2000);
  await takePictures(page, 'top');
  await part(page, 'list').hover();
  for (const step of [1, 2, 3]) {
    await scroll(page, 600);
    await page.waitForTimeout(500);
    await takePictures(page, `positions-${step}`);
  }
  for (const tab of ['activity', 'performance', 'assets']) {
    await part(page, `tab.${tab}`).last().click();
    await page.waitForTimeout(2500);
    await takePictures(page, tab);
    await scroll(page, 600);
    await page.waitForTimeout(500);
    await takePictures(page, `${tab}-2`);
  }
});
