/**
 * A fast scroll down 500 cards whose odds are moving, at full speed and on a slow phone; then, on the slow phone, down
 * and up the other long lists of somebody with 250 positions. Counted is what the screen shows: frames that it did not
 * get, and for how long a row that belongs there was not drawn yet.
 */
import { HOLDER, signIn } from '../people.mjs';

const CARDS = 500;
const EVENTS = 540;
const PIXELS_A_SECOND = 3000;
const FRAME_US = 1_000_000 / 60;
const SLOWED = 4;
const PHONE = { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, hasTouch: true, isMobile: true };

const LISTS = [
  {
    name: 'the sports hub',
    path: '/sports',
    list: 'sports.hub.list',
    rows: '[data-testid^="sports."], [data-testid^="prediction.marketCard."]',
  },
  {
    name: 'the social feed',
    path: '/feed',
    list: 'social.feed.list.trending',
    rows: '[data-testid^="social.feed.row."]',
  },
  { name: '250 positions', path: '/home', list: 'portfolio.list', rows: '[data-testid="scoreboard.row"]' },
];
const TRIPS = 4;
/** Of a list without an end, so much is enough. */
const LONGEST_TRIP = 20_000;
/** The last rows end before the list does: its foot lies under the tab bar. */
const FOOT = 400;

/** Every event of the sandbox, and the same ones again under other names until there are enough. */
async function gatherEvents(sandbox) {
  const events = [];
  for (let cursor = ''; cursor !== null; ) {
    const query = new URLSearchParams({ status: 'active', sort: 'volume24h', limit: '50', cursor });
    const answer = await fetch(`${sandbox}/api/v1/events?${query}`);
    const page = await answer.json();
    events.push(...page.data);
    cursor = page.hasMore ? page.cursor : null;
  }
  return Array.from({ length: EVENTS }, (_, index) => {
    const event = events[index % events.length];
    const round = Math.floor(index / events.length);
    if (round === 0) return event;
    // The feed shows events of one title once.
    const title = `${event.title} (${round + 1})`;
    return { ...event, title, id: `${event.id}-${round}`, slug: `${event.slug}-${round}` };
  });
}

/** Opens the feed for a guest, with these events in it. */
async function openFeed(browser, address, events) {
  const page = await browser.newPage(PHONE);
  const headers = { 'access-control-allow-origin': address, 'access-control-allow-credentials': 'true' };
  await page.route(/\/api\/v1\/events\?/, async (route) => {
    const query = new URL(route.request().url()).searchParams;
    const from = Number(query.get('cursor') ?? 0);
    const until = from + Number(query.get('limit') ?? 12);
    const hasMore = until < events.length;
    const json = { data: events.slice(from, until), hasMore, cursor: hasMore ? String(until) : null };
    await route.fulfill({ json, headers });
  });
  await page.goto(address);
  await page.getByTestId('onboarding.continueAsGuest').click();
  await page.getByTestId('prediction.marketFeed.card').first().waitFor();
  await page.waitForTimeout(3000);
  return page;
}

/**
 * Adds up how long the foot of the screen was past the last row that was drawn. The screen scrolls on by itself while
 * the page is busy, so that each look tells how far it has got since the one before.
 */
function watchForGaps(rows) {
  window.missing = 0;
  let before = { at: performance.now(), offset: 0 };
  const note = ({ target }) => {
    performance.mark('scrolled');
    const now = { at: performance.now(), offset: target.scrollTop };
    const ends = [...target.querySelectorAll(rows)].map((row) => row.getBoundingClientRect().bottom);
    const past = target.getBoundingClientRect().bottom - Math.max(...ends);
    const moved = now.offset - before.offset;
    if (past > 0 && moved > 0) window.missing += (now.at - before.at) * Math.min(past / moved, 1);
    before = now;
  };
  addEventListener('scroll', note, { capture: true, passive: true });
}

/** Scrolls so far down, or up, in one go. Gives the pauses between the frames that the screen got meanwhile. */
async function scroll(browser, page, tools, distance) {
  const categories = ['-*', 'disabled-by-default-display.framedisplayed', 'blink.user_timing'];
  await browser.startTracing(page, { categories });
  await tools.send('Input.synthesizeScrollGesture', {
    x: 195,
    y: 500,
    yDistance: -distance,
    speed: PIXELS_A_SECOND,
    gestureSourceType: 'mouse',
  });
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString());
  const timesOf = (wanted) =>
    traceEvents
      .filter(({ name }) => name === wanted)
      .map(({ ts }) => ts)
      .sort((one, other) => one - other);
  const moves = timesOf('scrolled');
  const shown = timesOf('Display::FrameDisplayed').filter((at) => at >= moves[0] && at <= moves.at(-1));
  return shown.slice(1).map((at, index) => at - shown[index]);
}

/** The shares of frames that were dropped, and of the time in which a row was missing. */
async function measure(browser, page, { rows, slowed, distances }) {
  const tools = await page.context().newCDPSession(page);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: slowed });
  await page.evaluate(watchForGaps, rows);
  const gaps = [];
  for (const distance of distances) gaps.push(...(await scroll(browser, page, tools, distance)));
  const missing = await page.evaluate(() => window.missing);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  const dropped = gaps.reduce((sum, gap) => sum + Math.max(Math.round(gap / FRAME_US) - 1, 0), 0);
  const seconds = gaps.reduce((sum, gap) => sum + gap, 0) / 1_000_000;
  return { seconds, dropped: dropped / (dropped + gaps.length), missing: missing / 1000 / seconds };
}

const percent = (share) => `${(share * 100).toFixed(1)} %`;
const describe = ({ dropped, missing }, row) =>
  `  ${percent(dropped)} of frames dropped; a ${row} was missing ${percent(missing)} of the time`;

async function measureFeed(browser, app, events, slowed) {
  const page = await openFeed(browser, app, events);
  const card = await page.getByTestId('prediction.marketFeed.card').first().boundingBox();
  const rows = '[data-testid="prediction.marketFeed.card"]';
  const figures = await measure(browser, page, { rows, slowed, distances: [card.height * CARDS] });
  const feed = page.getByTestId('prediction.marketFeed').first();
  const scrolled = await feed.evaluate(({ scrollTop }) => scrollTop);
  await page.close();
  return { ...figures, cards: Math.round(scrolled / card.height) };
}

async function measureList(browser, page, app, { path, list, rows }) {
  await page.goto(app + path);
  await page.getByTestId(list).locator(rows).first().waitFor();
  await page.waitForTimeout(5000);
  const length = await page
    .getByTestId(list)
    .first()
    .evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight);
  const trip = Math.min(length - FOOT, LONGEST_TRIP);
  const distances = Array.from({ length: TRIPS }, (_, index) => (index % 2 === 0 ? trip : -trip));
  return measure(browser, page, { rows, slowed: SLOWED, distances });
}

export default async function run({ serveApp, browser, print }) {
  const addresses = await serveApp();
  const { app, sandbox } = addresses;
  const events = await gatherEvents(sandbox);
  for (const slowed of [1, SLOWED]) {
    const { cards, seconds, ...figures } = await measureFeed(browser, app, events, slowed);
    const name = slowed === 1 ? 'at full speed' : `slowed ${slowed} times`;
    print(`${cards} cards in ${seconds.toFixed(0)} s ${name}:`);
    print(describe(figures, 'card'));
  }
  const page = await browser.newPage(PHONE);
  await signIn(page, addresses, HOLDER);
  for (const list of LISTS) {
    const { seconds, ...figures } = await measureList(browser, page, app, list);
    print(`${list.name} for ${seconds.toFixed(0)} s slowed ${SLOWED} times:`);
    print(describe(figures, 'row'));
  }
  await page.close();
}
