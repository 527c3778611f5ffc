/**
 * A fast scroll down 500 cards whose odds are moving, at full speed and on a slow phone. Counted is what the screen
 * shows: frames that it did not get, and for how long a card that belongs there was not drawn yet.
 */
const CARDS = 500;
const EVENTS = 540;
const PIXELS_A_SECOND = 3000;
const FRAME_US = 1_000_000 / 60;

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
  const phone = {
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    hasTouch: true,
    isMobile: true,
  };
  const page = await browser.newPage(phone);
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
 * Adds up how long the foot of the screen was past the last card that was drawn. The screen scrolls on by itself while
 * the page is busy, so that each look tells how far it has got since the one before.
 */
function watchForGaps() {
  window.missing = 0;
  let before = { at: performance.now(), offset: 0 };
  const note = ({ target }) => {
    const now = { at: performance.now(), offset: target.scrollTop };
    const cards = [...target.querySelectorAll('[data-testid="prediction.marketFeed.card"]')];
    const end = Math.max(...cards.map((card) => card.getBoundingClientRect().bottom));
    const past = target.getBoundingClientRect().bottom - end;
    const moved = now.offset - before.offset;
    if (past > 0 && moved > 0) window.missing += (now.at - before.at) * Math.min(past / moved, 1);
    before = now;
  };
  addEventListener('scroll', note, { capture: true, passive: true });
}

async function measure(browser, address, events, slowed) {
  const page = await openFeed(browser, address, events);
  const tools = await page.context().newCDPSession(page);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: slowed });
  await page.evaluate(watchForGaps);
  const card = await page.getByTestId('prediction.marketFeed.card').first().boundingBox();
  await browser.startTracing(page, { categories: ['-*', 'disabled-by-default-display.framedisplayed'] });
  const started = Date.now();
  await tools.send('Input.synthesizeScrollGesture', {
    x: 195,
    y: 500,
    yDistance: -card.height * CARDS,
    speed: PIXELS_A_SECOND,
    gestureSourceType: 'mouse',
  });
  const took = Date.now() - started;
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString());
  const missing = await page.evaluate(() => window.missing);
  const feed = page.getByTestId('prediction.marketFeed').first();
  const scrolled = await feed.evaluate(({ scrollTop }) => scrollTop);
  await page.close();
  const shown = traceEvents.filter(({ name }) => name === 'Display::FrameDisplayed').map(({ ts }) => ts);
  const gaps = shown
    .sort((one, other) => one - other)
    .slice(1)
    .map((at, index) => at - shown[index]);
  const dropped = gaps.reduce((sum, gap) => sum + Math.max(Math.round(gap / FRAME_US) - 1, 0), 0);
  return {
    cards: Math.round(scrolled / card.height),
    seconds: took / 1000,
    dropped: dropped / (dropped + gaps.length),
    missing: missing / took,
  };
}

const percent = (share) => `${(share * 100).toFixed(1)} %`;

export default async function run({ serveApp, browser, print }) {
  const { app, sandbox } = await serveApp();
  const events = await gatherEvents(sandbox);
  for (const slowed of [1, 4]) {
    const { cards, seconds, dropped, missing } = await measure(browser, app, events, slowed);
    const name = slowed === 1 ? 'at full speed' : `slowed ${slowed} times`;
    print(`${cards} cards in ${seconds.toFixed(0)} s ${name}:`);
    print(`  ${percent(dropped)} of frames dropped; a card was missing ${percent(missing)} of the time`);
  }
}
