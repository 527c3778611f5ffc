/**
 * From a press to what it opens: a card of the market feed to its page, a price to the buy modal. The phone is slow and
 * the app has been idle for some seconds. Every press is on another market.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { findChromium } from '../../tools/chromium.mjs';
import { openBareBrowser, WATCH } from '../bareBrowser.mjs';
import { signIn, TRADER } from '../people.mjs';

const STARTS = 4;
const PRESSES = 4;
const SLOWED = 4;
/** So long a slow phone goes on loading after its first card: other feeds, and what the first presses open. */
const SETTLING_MS = 15_000;
const IDLE_MS = 3000;

const KINDS = [
  {
    name: 'from a card to its market page',
    target: '[role="link"]',
    // Its title and its odds.
    opened: ['prediction.detail.hero', 'prediction.detail.priceHero'],
  },
  {
    name: 'from a price to the buy modal',
    target: '[data-testid^="prediction.marketCard.outcome"]',
    opened: ['prediction.buy', 'input-action.amount'],
  },
];

const ON_START = `
  ${WATCH}
  /** From the moment that the finger is lifted. */
  globalThis.measureNextPress = (names) => {
    globalThis.opening = new Promise((resolve) => {
      const note = ({ timeStamp }) => resolve(drawn(...names).then((at) => at - timeStamp));
      addEventListener('touchend', note, { capture: true, once: true });
    });
  };
  /** Where a card of one of these events can be pressed; the feed scrolls until there is one. */
  globalThis.findTarget = async (slugs, selector) => {
    for (let turn = 0; turn < 100; turn += 1) {
      // The feeds beside this one are drawn, too.
      const feed = document.elementFromPoint(innerWidth / 2, innerHeight / 2).closest('[data-testid="prediction.marketFeed"]');
      for (const card of feed?.querySelectorAll('[data-testid^="prediction.marketCard."]') ?? []) {
        const slug = card.dataset.testid.slice('prediction.marketCard.'.length);
        const target = slugs.includes(slug) && card.querySelector(selector);
        if (!target) continue;
        const { x, y, width, height } = target.getBoundingClientRect();
        const middle = { x: x + width / 2, y: y + height / 2 };
        if (target.contains(document.elementFromPoint(middle.x, middle.y))) return { slug, ...middle };
      }
      feed?.scrollBy(0, 200);
      await new Promise((resolve) => setTimeout(resolve, 300));
    }
    throw new Error('There is no other market to press');
  };
`;

/** The events whose cards lead to a market page, the most traded first. Games and rounds have pages of their own. */
async function gatherSlugs(sandbox) {
  const query = new URLSearchParams({ status: 'active', sort: 'volume24h', limit: '50' });
  const { data } = await (await fetch(`${sandbox}/api/v1/events?${query}`)).json();
  const isGame = ({ platformIds }) => platformIds?.refs?.gameId !== undefined;
  return data
    .filter((event) => event.platform === 'polymarket' && ![event, ...event.markets].some(isGame))
    .map(({ slug }) => slug)
    .filter((slug) => !/up-?down|up-or-down/.test(slug));
}

/** Starts the app and presses on some markets, each after a pause. */
async function measureStart(browser, app, slugs, { target, opened }) {
  const page = await browser.openPage({ slowed: SLOWED, onStart: ON_START });
  await page.goTo(app);
  await page.read(`drawn('prediction.marketFeed.card')`);
  await wait(SETTLING_MS);
  const times = [];
  for (let press = 0; press < PRESSES; press += 1) {
    const find = (wanted) => page.read(`findTarget(${JSON.stringify(wanted)}, ${JSON.stringify(target)})`);
    const { slug } = await find([...slugs]);
    slugs.delete(slug);
    await wait(IDLE_MS);
    await page.read(`measureNextPress(${JSON.stringify(opened)})`);
    // Meanwhile others may have gone ahead of it.
    await page.tap(await find([slug]));
    times.push(await page.read('opening'));
    await wait(1000);
    await page.read('history.back()');
    await wait(1000);
  }
  await page.close();
  return times;
}

const median = (values) => values.toSorted((one, other) => one - other)[Math.floor(values.length / 2)];

export default async function run({ serveApp, browserArgs, print }) {
  const addresses = await serveApp();
  const slugs = await gatherSlugs(addresses.sandbox);
  const browser = await openBareBrowser(findChromium(), browserArgs);
  try {
    await browser.steer((page) => signIn(page, addresses, TRADER));
    for (const kind of KINDS) {
      const left = new Set(slugs);
      const starts = [];
      for (let start = 0; start < STARTS; start += 1) {
        starts.push(await measureStart(browser, addresses.app, left, kind));
      }
      const [first, all] = [starts.map(([time]) => time), starts.flat()].map(median);
      print(`${kind.name}, slowed ${SLOWED} times: median ${all.toFixed(0)} ms`);
      print(`  the first time after a start: median ${first.toFixed(0)} ms`);
    }
  } finally {
    await browser.close();
  }
}
