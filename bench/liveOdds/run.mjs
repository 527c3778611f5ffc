/**
 * Live odds under fire: 500 tokens that change 2,000 times a second for ten seconds, over a real socket into the
 * real store with a row for each token; then twice as many tokens, each as busy as before.
 */
const SECONDS = 10;
const UPDATES_A_SECOND_FOR_EACH_TOKEN = 4;

const quantile = (values, share) => values.toSorted((a, b) => a - b)[Math.floor((values.length - 1) * share)];
const written = (ms) => `${ms.toFixed(2)} ms`;

/** Plays the backend: once tokens are subscribed, one message for each change of a price. */
function sendPrices(socket) {
  let timer;
  socket.on('close', () => clearInterval(timer));
  socket.on('message', (frame) => {
    const text = String(frame);
    if (text === 'PING') socket.send('PONG');
    if (!text.includes('"SUBSCRIBE_POLYMARKET_ORDERBOOK"')) return;
    const { tokenIds } = JSON.parse(text);
    const ticks = tokenIds.map(() => 20 + Math.floor(Math.random() * 60));
    const startedAt = performance.now();
    let sent = 0;
    clearInterval(timer);
    timer = setInterval(() => {
      const due =
        ((performance.now() - startedAt) / 1000) * tokenIds.length * UPDATES_A_SECOND_FOR_EACH_TOKEN;
      for (; sent < due; sent++) {
        const index = Math.floor(Math.random() * tokenIds.length);
        ticks[index] = Math.min(Math.max(ticks[index] + (Math.random() < 0.5 ? -1 : 1), 1), 98);
        const change = {
          asset_id: tokenIds[index],
          best_bid: String(ticks[index] / 100),
          best_ask: String((ticks[index] + 1) / 100),
        };
        const data = { market: '0x1', price_changes: [change], timestamp: String(Date.now()) };
        socket.send(JSON.stringify({ type: 'POLYMARKET_PRICE_CHANGE', data }));
      }
    }, 4);
  });
}

async function measure(openPage, tokens) {
  const page = await openPage('page.tsx', { query: `tokens=${tokens}`, onSocket: sendPrices });
  // The first second is the engine warming up.
  await page.waitForTimeout(2000);
  await page.evaluate(() => window.startMeasuring());
  await page.waitForTimeout(SECONDS * 1000);
  const figures = await page.evaluate(() => window.readFigures());
  await page.close();
  return { tokens, ...figures };
}

export default async function run({ openPage, print }) {
  const runs = [];
  for (const tokens of [500, 1000]) runs.push(await measure(openPage, tokens));
  for (const { tokens, applying, drawing, tokenChanges, rowsDrawn, doubleChanges, strayRows } of runs) {
    print(`${tokens} tokens, ${tokens * UPDATES_A_SECOND_FOR_EACH_TOKEN} updates a second, ${SECONDS} s:`);
    print(
      `  applying a frame's updates   median ${written(quantile(applying, 0.5))}, 95 % within ${written(quantile(applying, 0.95))}`,
    );
    print(
      `  the same with drawn rows     median ${written(quantile(drawing, 0.5))}, 95 % within ${written(quantile(drawing, 0.95))}`,
    );
    print(`  frames ${applying.length}, tokens changed ${tokenChanges}, rows drawn ${rowsDrawn}`);
    print(`  changed twice in a frame: ${doubleChanges}; rows drawn without a change: ${strayRows}`);
  }
  const [once, twice] = runs.map(({ applying }) => quantile(applying, 0.5));
  print(`Twice the tokens cost ${(twice / once).toFixed(2)} times the time.`);
}
