/**
 * From the address to the first market: somebody who has been here before, as a guest or signed in, opens the built
 * app on a slow phone. The first rounds are left out, in which the browser still keeps the compiled script for the next.
 */
import { findChromium } from '../../tools/chromium.mjs';
import { openBareBrowser, WATCH } from '../bareBrowser.mjs';
import { signIn, TRADER } from '../people.mjs';

const ROUNDS = 12;
const LEFT_OUT = 3;
const SLOWED = 4;

const ON_START = `${WATCH} globalThis.firstCard = drawn('prediction.marketFeed.card');`;

async function enterAsGuest(browser, { app }) {
  const page = await browser.openPage({ onStart: ON_START });
  await page.goTo(app);
  await page.read(
    `drawn('onboarding.continueAsGuest').then(() => document.querySelector('[data-testid="onboarding.continueAsGuest"]').click())`,
  );
  await page.read('firstCard');
  await page.close();
}

const enterByCode = (browser, addresses) => browser.steer((page) => signIn(page, addresses, TRADER));

async function measure(browser, app, slowed) {
  const times = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const page = await browser.openPage({ slowed, onStart: ON_START });
    await page.goTo(app);
    times.push(await page.read('firstCard'));
    await page.close();
  }
  const counted = times.slice(LEFT_OUT).sort((one, other) => one - other);
  return { best: counted[0] ?? 0, median: counted[Math.floor(counted.length / 2)] ?? 0 };
}

export default async function run({ serveApp, browserArgs, print }) {
  const addresses = await serveApp();
  for (const [person, enter] of [
    ['a guest', enterAsGuest],
    ['a signed-in person', enterByCode],
  ]) {
    const browser = await openBareBrowser(findChromium(), browserArgs);
    try {
      await enter(browser, addresses);
      for (const slowed of [1, SLOWED]) {
        const { best, median } = await measure(browser, addresses.app, slowed);
        const speed = slowed === 1 ? 'at full speed' : `slowed ${slowed} times`;
        print(`first card of ${person} ${speed}: median ${median.toFixed(0)} ms, best ${best.toFixed(0)} ms`);
      }
    } finally {
      await browser.close();
    }
  }
}
