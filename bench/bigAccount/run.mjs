/**
 * After two years somebody has 1,500 positions, 300 open orders and 2,000 saved markets. Only the first reading may take them
 * longer than a newcomer: at rest, and when they buy, the app does no more than for what is on screen.
 */
import { NEWCOMER, signIn, VETERAN } from '../people.mjs';

const SLOWED = 4;
const REST_MS = 30_000;
const SAVED_MARKETS = 2000;
const SAVED = 'fast:polymarket-bookmarks';

/** As many copies of the first saved market as that, the newest of them whole, as long as the browser has room. */
function saveMarkets([key, count]) {
  // Playwright sends this function to the page as source text, so it can't see the file's
  // constants; key and count come in as its argument. The record must already hold one bookmark to
  // copy.
  const record = JSON.parse(localStorage.getItem(key));
  const [first] = Object.values(record.state.bookmarks);
  const build = (whole) => {
    const entries = Array.from({ length: count }, (_, index) => {
      const { marketEvent, ...meta } = first.meta;
      const id = `market:saved${index}`;
      // The index doubles as the age: a higher one is newer. With 2,000 entries and 1,600 whole,
      // indexes 0 to 399 lose `marketEvent` and 400 to 1,999 keep it.
      return [id, { ...first, id, bookmarkedAt: index, meta: index < count - whole ? meta : first.meta }];
    });
    return JSON.stringify({ ...record, state: { bookmarks: Object.fromEntries(entries) } });
  };
  // Each refusal by the storage keeps a fifth fewer whole: 2,000, 1,600, 1,280 and so on. Rounding
  // down makes 1 become 0, so the loop ends: if even the stripped entries don't fit, the error
  // goes on to the caller.
  for (let whole = count; ; whole = Math.floor(whole * 0.8)) {
    try {
      return localStorage.setItem(key, build(whole));
    } catch (full) {
      if (whole === 0) throw full;
    }
  }
}

async function measure(browser, addresses, email, savedMarkets) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  const tools = await context.newCDPSession(page);
  await tools.send('Performance.enable');
  // `TaskDuration` adds up since the metrics were enabled, so a span is the difference of two
  // readings.
  const busySeconds = async () => {
    const { metrics } = await tools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration').value;
  };
  let requests = 0;
  page.on('request', (request) => {
    if (request.url().includes('/api/')) requests += 1;
  });

  await signIn(page, addresses, email);
  if (savedMarkets > 0) {
    // This click makes the app write the record that `saveMarkets` copies; the pause leaves time
    // for that.
    await page.getByTestId('prediction.marketCard.bookmark').first().click();
    await page.waitForTimeout(1000);
    await page.evaluate(saveMarkets, [SAVED, savedMarkets]);
  }
  const openedAt = Date.now();
  // A full page load, so the app starts again with the enlarged storage.
  await page.goto(`${addresses.app}/portfolio`);
  await page.getByTestId('scoreboard.row').first().waitFor({ timeout: 120_000 });
  const firstMs = Date.now() - openedAt;
  await page.waitForTimeout(REST_MS);
  // Comes after `firstMs` is taken, which is thus at full speed. The slowing then stays on for
  // both rests and the buy window.
  await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
  async function rest() {
    // Both readings take `requests` after the awaited metrics, so the two figures cover the same
    // span.
    const [busyBefore, askedBefore] = [await busySeconds(), requests];
    await page.waitForTimeout(REST_MS);
    return { busy: (await busySeconds()) - busyBefore, requests: requests - askedBefore };
  }
  const atRest = { positions: await rest() };
  await page.getByTestId('portfolio.tab.activity').first().click();
  // Lets the tab's own loading pass before its rest is counted.
  await page.waitForTimeout(REST_MS / 3);
  atRest.activity = await rest();

  await page.getByTestId('tabBar.markets').click();
  const price = page.locator('[data-testid^="prediction.marketCard.outcome"]').filter({ visible: true });
  await price.first().waitFor();
  await page.waitForTimeout(5000);
  const pressedAt = Date.now();
  await price.first().click();
  await page.getByTestId('input-action.amount').waitFor();
  const buyMs = Date.now() - pressedAt;
  // The next account gets a new context, with none of this one's storage or session.
  await context.close();
  return { firstMs, atRest, buyMs };
}

export default async function run({ serveApp, browser, print }) {
  const addresses = await serveApp();
  for (const [name, email, saved] of [
    ['15 positions', NEWCOMER, 0],
    ['1,500 positions, 300 orders, 2,000 saved markets', VETERAN, SAVED_MARKETS],
  ]) {
    const { firstMs, atRest, buyMs } = await measure(browser, addresses, email, saved);
    print(`${name}:`);
    print(`  portfolio after a start: ${firstMs} ms`);
    for (const [tab, { busy, requests }] of Object.entries(atRest)) {
      print(
        `  at rest in the ${tab}, slowed ${SLOWED} times: busy for ${busy.toFixed(1)} of ${REST_MS / 1000} s, ${requests} requests`,
      );
    }
    print(`  from a price to the buy window, slowed as well: ${buyMs} ms`);
  }
}
