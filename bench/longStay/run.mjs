/**
 * Somebody looks at every tab again and again. Whatever a visit leaves behind would make the app slower by the hour, so
 * after the last round there should be no more of it than after the first ones.
 */
import { signIn, TRADER } from '../people.mjs';

const ROUNDS = 20;
const FIRST = 2;
const TABS = ['up-down', 'sports', 'feed', 'portfolio', 'markets'];
const LOOK_MS = 1500;

/** What the page follows on each open socket, by what it has sent. */
function watchSubscriptions(page) {
  const sockets = new Map();
  page.on('websocket', (socket) => {
    const followed = new Map();
    sockets.set(socket, followed);
    socket.on('framesent', ({ payload }) => noteSubscription(followed, String(payload)));
    socket.on('close', () => sockets.delete(socket));
  });
  return () => ({
    sockets: sockets.size,
    subscriptions: [...sockets.values()]
      .flatMap((followed) => [...followed.values()])
      .reduce((sum, { size }) => sum + size, 0),
  });
}

/** The families in which a subscription adds to those before. In the others it takes their place. */
const ADDING = /ORDERBOOK|TRADES|COMMENTS/;

/** "SUBSCRIBE_POLYMARKET_TRADES" with a list, on the app's own socket; plainer words on the others. */
function noteSubscription(followed, text) {
  if (!text.startsWith('{')) return;
  const { type, method = type, ...rest } = JSON.parse(text);
  const [, isEnd, family] = /^(un)?subscribe(.*)$/i.exec(method) ?? [];
  if (family === undefined) return;
  const list = Object.values(rest).find(Array.isArray) ?? [''];
  const name = family + JSON.stringify(Object.values(rest).filter((value) => !Array.isArray(value)));
  const before = followed.get(name) ?? new Set();
  if (!isEnd) followed.set(name, ADDING.test(family) ? before.union(new Set(list)) : new Set(list));
  else if (ADDING.test(family)) followed.set(name, before.difference(new Set(list)));
  else followed.delete(name);
}

async function visitTabs(page) {
  for (const tab of TABS) {
    await page.getByTestId(`tabBar.${tab}`).click();
    await page.waitForTimeout(LOOK_MS);
  }
}

export default async function run({ serveApp, browser, print }) {
  const addresses = await serveApp();
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  const countSubscriptions = watchSubscriptions(page);
  const tools = await page.context().newCDPSession(page);

  async function takeStock() {
    // What is let go of a little later is no leak.
    await page.waitForTimeout(5000);
    await tools.send('HeapProfiler.collectGarbage');
    const { usedSize } = await tools.send('Runtime.getHeapUsage');
    const { nodes, jsEventListeners } = await tools.send('Memory.getDOMCounters');
    return { heap: usedSize / 1_000_000, nodes, listeners: jsEventListeners, ...countSubscriptions() };
  }

  await signIn(page, addresses, TRADER);
  const stock = [];
  for (let round = 1; round <= ROUNDS; round += 1) {
    await visitTabs(page);
    if (round === FIRST || round === ROUNDS) stock.push(await takeStock());
  }
  await page.close();

  const [first, last] = stock;
  print(`every tab visited ${FIRST} times, then ${ROUNDS}:`);
  const row = (name, key, digits = 0) => {
    const change = first[key] === 0 ? 0 : last[key] / first[key] - 1;
    const percent = `${change < 0 ? '' : '+'}${(change * 100).toFixed(1)} %`;
    print(
      `  ${name.padEnd(16)}${first[key].toFixed(digits)}, then ${last[key].toFixed(digits)} (${percent})`,
    );
  };
  row('heap in MB', 'heap', 1);
  row('DOM nodes', 'nodes');
  row('event listeners', 'listeners');
  row('sockets', 'sockets');
  row('subscriptions', 'subscriptions');
}
