import { expect, openApp, test } from './app.ts';
import { lookAround } from './marketsTab.ts';

const seen = (page: any, id: string) => page.getByTestId(id).filter({ visible: true });

for (const who of ['guest', 'person']) {
  test(`tmp26 entries ${who}`, async ({ page, openSignedIn, quietConsole }) => {
    quietConsole.allow(/./);
    test.setTimeout(240_000);
    await (who === 'guest' ? lookAround(page) : openSignedIn());
    const log: string[] = [];
    const at = () => new URL(page.url()).pathname + new URL(page.url()).search;
    const note = (text: string) => { log.push(text); console.log(who, text); };
    const closeSearch = async () => {
      await seen(page, 'prediction.search.close').click();
      await page.waitForTimeout(900);
    };
    for (const link of ['/markets?openSearch=1', '/markets?section=search', '/prediction/search?scope=traders&query=otter', '/prediction/search', '/prediction/watchlist?tab=sports', '/prediction/watchlist']) {
      await openApp(page, link);
      await page.waitForTimeout(1500);
      const arrived = at();
      const isSearch = await seen(page, 'prediction.search.field').count();
      const isList = await seen(page, 'prediction.watchlist').count();
      if (isSearch) await closeSearch();
      else if (isList) { await seen(page, 'prediction.watchlist.back').click(); await page.waitForTimeout(900); }
      note(`${link} -> ${arrived} search=${isSearch} list=${isList} back-> ${at()} header=${await seen(page, 'prediction.header.search').count()} tabbars=${await page.getByTestId('tabBar').count()}`);
      // browser's back
    }
    await openApp(page, '/markets?openSearch=1');
    await page.waitForTimeout(1500);
    await page.goBack(); await page.waitForTimeout(1500);
    note(`browser back from legacy -> ${at()}`);
    for (const tab of ['/prediction', '/up-or-down', '/sports', '/feed', '/home']) {
      await openApp(page, tab);
      await page.waitForTimeout(1000);
      const button = seen(page, tab === '/home' ? 'portfolio.header.search' : 'prediction.header.search').last();
      if (!(await button.count())) { note(`${tab}: no button`); continue; }
      await button.click();
      await page.waitForTimeout(1200);
      const arrived = at();
      const placeholder = await seen(page, 'prediction.search.field').first().getAttribute('placeholder').catch(() => 'none');
      await closeSearch();
      note(`${tab} button -> ${arrived} "${placeholder}" back-> ${at()}`);
    }
    // cold search -> result -> back
    await openApp(page, '/prediction/search?query=norlund%20turnout');
    await seen(page, 'prediction.search.field').waitFor();
    await page.getByTestId(/^prediction\.search\.result\./).first().click();
    await page.waitForTimeout(1500);
    note(`cold result -> ${at()}`);
    await seen(page, 'prediction.marketDetail').first().waitFor();
    await page.goBack(); await page.waitForTimeout(1200);
    note(`browser back -> ${at()}`);
    // a round
    await openApp(page, '/prediction/search?scope=up_or_down&query=btc');
    await page.getByTestId(/^prediction\.search\.result\./).first().click();
    await page.waitForTimeout(2500);
    note(`round -> ${at()} detail=${await seen(page, 'prediction.marketDetail').count()}`);
    await page.screenshot({ path: `/tmp/w/reader26-round-${who}.png` });
    await openApp(page, '/prediction/search?query=norlund%20turnout');
    await page.getByRole('button', { name: /^Open No/ }).click();
    await page.waitForTimeout(2000);
    note(`quick no -> ${at()}`);
    await page.screenshot({ path: `/tmp/w/reader26-no-${who}.png` });
    if (who === 'person') {
      await seen(page, 'input-action.close').first().click({ timeout: 4000 }).catch(() => note('no close id'));
      await page.waitForTimeout(1500);
      note(`buy closed -> ${at()}`);
    }
  });
}
