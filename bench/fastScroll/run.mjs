/**
 * A fast scroll down 500 cards whose odds are moving, at full speed and on a slow phone. A frame counts as dropped
 * when the page had no part in it.
 */
const CARDS = 500;
const PIXELS_A_SECOND = 5000;
const FRAME_MS = 1000 / 60;

/** Every event of the sandbox, and the same ones again under other names until there are enough. */
async function gatherEvents(sandbox) {
  const events = [];
  for (let cursor = ''; cursor !== null; ) {
    const answer = await fetch(`${sandbox}/api/v1/events?limit=50&cursor=${encodeURIComponent(cursor)}`);
    const page = await answer.json();
    events.push(...page.data);
    cursor = page.hasMore ? page.cursor : null;
  }
  return Array.from({ length: CARDS }, (_, index) => {
    const event = events[index % events.length];
    const round = Math.floor(index / events.length);
    return round === 0 ? event : { ...event, id: `${event.id}-${round}`, slug: `${event.slug}-${round}` };
  });
}

async function measure(browser, address, events, slowed) {
  const page = await browser.newPage({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
  });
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
  await page.getByTestId('signIn.guest').click();
  await page.getByTestId('prediction.marketFeed.card').first().waitFor();
  await page.waitForTimeout(3000);

  const tools = await page.context().newCDPSession(page);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: slowed });
  await page.evaluate(() => {
    window.frames = [];
    const note = (at) => {
      window.frames.push(at);
      requestAnimationFrame(note);
    };
    requestAnimationFrame(note);
  });
  const last = page.getByTestId(`prediction.marketCard.${events.at(-1).slug}`);
  const scrolled = () =>
    tools.send('Input.synthesizeScrollGesture', {
      x: 195,
      y: 500,
      yDistance: -20_000,
      speed: PIXELS_A_SECOND,
      gestureSourceType: 'mouse',
    });
  let gestures = 0;
  while (gestures < 12 && (await last.count()) === 0) {
    await scrolled();
    gestures += 1;
  }
  const frames = await page.evaluate(() => window.frames);
  const isWhole = (await last.count()) > 0;
  await page.close();
  const gaps = frames.slice(1).map((at, index) => at - frames[index]);
  const dropped = gaps.reduce((sum, gap) => sum + Math.max(Math.round(gap / FRAME_MS) - 1, 0), 0);
  return {
    isWhole,
    seconds: (frames.at(-1) - frames[0]) / 1000,
    share: dropped / (dropped + gaps.length),
    longest: Math.max(...gaps),
  };
}

export default async function run({ serveApp, browser, print }) {
  const { app, sandbox } = await serveApp();
  const events = await gatherEvents(sandbox);
  for (const slowed of [1, 4]) {
    const { isWhole, seconds, share, longest } = await measure(browser, app, events, slowed);
    const name = slowed === 1 ? 'at full speed' : `slowed ${slowed} times`;
    print(
      `${isWhole ? CARDS : 'not all'} cards ${name}, ${seconds.toFixed(0)} s: ${(share * 100).toFixed(1)} % of frames dropped, longest ${longest.toFixed(0)} ms`,
    );
  }
}
