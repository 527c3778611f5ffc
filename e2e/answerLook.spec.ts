import { allEvents } from '../sandbox/world/markets/world.ts';
import { expect, shown, takePictures, test } from './app.ts';

test.use({ viewport: { width: 360, height: 740 } });
test.beforeEach(({ quietConsole }) => quietConsole.allow(/status of 404|'removeChild'|WebSocket/));

const TEXT = `## What the odds say

The market stands at **42%** for *Yes*, up from 35% a week ago. Traders moved after the [latest report](https://news.example/a) and the volume doubled since then, which is unusual for a market this far from its end.

- The first reason is the **weather**, which nobody can foresee more than ten days ahead of time
- The second:
  - a nested one with \`code\`
  - another nested one
- Third

1. Check the rules
2. Compare the venues

| Venue | Yes | No |
|---|---|---|
| Polymarket | 42¢ | 59¢ |
| Another venue | 44¢ | 57¢ |

> Quoted rules: this market resolves to Yes if it rains.

\`\`\`
a line of code that is much too long for a phone that is only 360 points wide
\`\`\`

See https://verylonghost.example/with/a/path/that/does/not/end/and/has/no/blank/in/it/anywhere/at/all?query=1 or <https://verylonghost.example/with/a/path/that/does/not/end/and/has/no/blank/in/it/anywhere>.

---

Last paragraph. ${'More words that fill the answer. '.repeat(20)}`;

test('look', async ({ page, sandbox, openSignedIn }) => {
  test.setTimeout(200_000);
  void allEvents(sandbox);
  let isSent = false;
  await page.routeWebSocket(/assistant/, (socket) => {
    const server = socket.connectToServer();
    server.onMessage((message) => {
      const text = String(message);
      if (!text.includes('"response.delta"')) return socket.send(message);
      const frame = JSON.parse(text);
      frame.delta = isSent ? '' : TEXT;
      isSent = true;
      socket.send(JSON.stringify(frame));
    });
  });
  await openSignedIn('/ask');
  await shown(page, 'ask-nuvra.composer.text').last().fill('What is popular?');
  await shown(page, 'ask-nuvra.send').last().click();
  await expect(shown(page, 'ask-nuvra.sources')).toBeVisible({ timeout: 30_000 });
  await takePictures(page, 'look-1');
  for (const part of [2, 3]) {
    await page.mouse.move(180, 300);
    await page.mouse.wheel(0, part === 2 ? -5000 : 520);
    await page.waitForTimeout(500);
    await takePictures(page, `look-${part}`);
  }
  for (const [name, question] of [['round', 'Bitcoin up or down'], ['order', 'Show my open orders'], ['market', 'Which markets close soon?']]) {
    await shown(page, 'ask-nuvra.composer.text').last().fill(question ?? '');
    await shown(page, 'ask-nuvra.send').last().click();
    await page.waitForTimeout(4000);
    await takePictures(page, `look-${name}`);
  }
});
