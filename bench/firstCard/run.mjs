/**
 * From the address to the first market: a guest who has been here before opens the built app on a slow phone. The
 * first rounds are left out, in which the browser still keeps the compiled script for the next.
 */
import { findChromium } from '../../tools/chromium.mjs';
import { openBareBrowser } from './bareBrowser.mjs';

const ROUNDS = 12;
const LEFT_OUT = 3;
const SLOWED = 4;

/** Notes when something is first drawn: it stands in the page as a frame begins, and that frame has ended. */
const WATCH = `
  globalThis.drawn = (name) => new Promise((resolve) => {
    const look = () => {
      if (document.querySelector('[data-testid="' + name + '"]')) setTimeout(() => resolve(performance.now()));
      else requestAnimationFrame(look);
    };
    look();
  });
  globalThis.firstCard = drawn('prediction.marketFeed.card');
`;

async function enterAsGuest(browser, address) {
  const page = await browser.openPage({ onStart: WATCH });
  await page.goTo(address);
  await page.read(
    `drawn('onboarding.continueAsGuest').then(() => document.querySelector('[data-testid="onboarding.continueAsGuest"]').click())`,
  );
  await page.read('firstCard');
  await page.close();
}

export default async function run({ serveApp, browserArgs, print }) {
  const { app } = await serveApp();
  const browser = await openBareBrowser(findChromium(), browserArgs);
  try {
    await enterAsGuest(browser, app);
    for (const slowed of [1, SLOWED]) {
      const times = [];
      for (let round = 0; round < ROUNDS; round += 1) {
        const page = await browser.openPage({ slowed, onStart: WATCH });
        await page.goTo(app);
        times.push(await page.read('firstCard'));
        await page.close();
      }
      const counted = times.slice(LEFT_OUT).sort((one, other) => one - other);
      const [best = 0] = counted;
      const median = counted[Math.floor(counted.length / 2)] ?? 0;
      const name = slowed === 1 ? 'at full speed' : `slowed ${slowed} times`;
      print(`first card ${name}: median ${median.toFixed(0)} ms, best ${best.toFixed(0)} ms`);
    }
  } finally {
    await browser.close();
  }
}
