import { join } from 'node:path';
import {
  type Browser,
  type BrowserContext,
  test as base,
  expect,
  type Locator,
  type Page,
} from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { type RunningSandbox, startSandbox } from '../sandbox/server.ts';
import { sharedNodes } from '../sandbox/services/nodes/sharedNodes.ts';
import { beginAtSameMoment, shiftClock } from '../sandbox/testing/moment.ts';
import { type FundedPerson, fundedPerson, lastCodeFor, readyPerson } from '../sandbox/testing/readyPerson.ts';
import { namePeopleInTurn } from '../sandbox/testing/samePeople.ts';
import { liftLimit } from '../sandbox/world/hyperliquid/traffic.ts';
import { firstSteps } from '../sandbox/world/people/firstSteps.ts';
import { APP, startProxy } from './proxy.ts';

interface Fixtures {
  runningSandbox: RunningSandbox;
  /** This test's own outside world, in this process: its faults, and all of the world's functions, work on it. */
  sandbox: Sandbox;
  /** Opens the app at this address for somebody with cash and, unless `ready` is false, a ready account. */
  openSignedIn(path?: string, options?: { email?: string; ready?: boolean }): Promise<FundedPerson>;
  /** The console must stay free of errors, but for those that a test allows. */
  quietConsole: { allow(pattern: RegExp): void };
  /** Closes what a test opened for other people. Left open, it would go on in the tests that follow. */
  ownBrowserOnly: undefined;
}

/** Pages that somebody has signed out on. What was still being read for them then is refused, and the browser says so. */
const hasSignedOut = new WeakSet<Page>();

/** The browser calls these errors. The app knows what they say, and goes on. */
const ANSWERS: readonly [status: string, path: RegExp][] = [
  // The market may leave a price limit behind before it is quoted: the app asks again.
  ['status of 422', /purchases\/prepare/],
  // So it does where a node limits requests.
  ['status of 429', /\/rpc\//],
  // Nobody has named their interests yet, and a name is taken.
  ['status of 404', /\/preferences$/],
  ['status of 409', /\/check-username$/],
];

/** A browser with a fresh sandbox behind it. */
export const test = base.extend<Fixtures>({
  baseURL: APP,
  runningSandbox: async ({ browser }, use) => {
    const aheadMs = beginAtSameMoment();
    const shift = (context: BrowserContext) => void context.addInitScript(shiftClock, aheadMs);
    browser.on('context', shift);
    namePeopleInTurn();
    const running = await startSandbox(0);
    // A test of the first steps makes them due again.
    firstSteps(running.sandbox).areDue = false;
    sharedNodes(running.sandbox).areInUse = true;
    liftLimit(running.sandbox);
    await use(running);
    browser.off('context', shift);
    await running.stop();
  },
  sandbox: ({ runningSandbox }, use) => use(runningSandbox.sandbox),
  proxy: async ({ runningSandbox }, use) => {
    const build = process.env.E2E_BUILD;
    if (!build) throw new Error('Start browser tests with `npm run e2e`');
    const proxy = await startProxy(build, runningSandbox.origin);
    await use({ server: proxy.address, bypass: '<-loopback>' });
    proxy.stop();
  },
  openSignedIn: ({ page, sandbox }, use) =>
    use(async (path = '/', { email = 'ada@example.com', ready = true } = {}) => {
      const person = (ready ? readyPerson : fundedPerson)(sandbox, email);
      // Also open to guests, who no longer see the first screen.
      await openApp(page, '/email-login');
      await signInByCode(page.getByTestId('signIn'), sandbox, email);
      await expect(page).not.toHaveURL(STILL_OUTSIDE);
      await openApp(page, path);
      return person;
    }),
  quietConsole: [
    async ({ page }, use) => {
      const errors: string[] = [];
      const allowed: RegExp[] = [];
      const isAllowed = (text: string) =>
        allowed.some((pattern) => pattern.test(text)) ||
        (hasSignedOut.has(page) && /status of 401/.test(text));
      page.on('console', (message) => {
        const { url } = message.location();
        const isAnswer = ANSWERS.some(([status, path]) => message.text().includes(status) && path.test(url));
        if (message.type() === 'error' && !isAnswer) errors.push(`${message.text()} ${url}`.trim());
      });
      page.on('pageerror', (error) => errors.push(String(error)));
      await use({ allow: (pattern) => allowed.push(pattern) });
      expect(errors.filter((text) => !isAllowed(text))).toEqual([]);
    },
    { auto: true },
  ],
  ownBrowserOnly: [
    async ({ browser, context }, use) => {
      await use(undefined);
      const others = browser.contexts().filter((other) => other !== context);
      await Promise.all(others.map((other) => other.close()));
    },
    { auto: true },
  ],
});

/** Waits until nothing of the start-up stands over the first screen. */
export async function openApp(page: Page, path = '/') {
  await page.goto(path);
  await page.getByTestId('app.root').waitFor();
  await expect(page.getByTestId('app.splash')).toHaveCount(0);
}

/** From the first screen into the app, by e-mail. */
export async function enterByCode(page: Page, sandbox: Sandbox, email: string) {
  await page.getByTestId('onboarding.email').click();
  await signInByCode(page.getByTestId('signIn'), sandbox, email);
  await expect(page).not.toHaveURL(STILL_OUTSIDE);
}

const STILL_OUTSIDE = /\/(email-login)?$/;

/** Out of the app, from the account's own page. */
export async function signOut(page: Page) {
  hasSignedOut.add(page);
  await page.getByTestId('account.signOut').click();
  await page.getByTestId('signOut.confirm').filter({ visible: true }).last().click();
}

/** Fills in a sign-in form as a person does: the address, then the one-time code. */
export async function signInByCode(form: Locator, sandbox: Sandbox, email: string) {
  await form.getByTestId('signIn.email').fill(email);
  await form.getByTestId('signIn.sendCode').click();
  await form.getByTestId('signIn.verify').waitFor();
  await form
    .getByRole('textbox')
    .first()
    .pressSequentially(lastCodeFor(sandbox, email) ?? '');
}

/**
 * Saves `<name>-light.png` and `<name>-dark.png` in the folder that E2E_PICTURES names, else with the test's results.
 * A run of all tests takes none: nobody looks at a thousand pictures.
 */
export async function takePictures(page: Page, name: string) {
  const folder = process.env.E2E_PICTURES ?? test.info().outputDir;
  // The tests after it count on the moment that somebody looks at the screen.
  if (folder === 'none') return page.waitForTimeout(500);
  const before = await page.evaluate(() => matchMedia('(prefers-color-scheme: dark)').matches);
  for (const colorScheme of ['light', 'dark'] as const) {
    await page.emulateMedia({ colorScheme });
    // Colours that move have no end that could be waited for.
    await page.waitForTimeout(500);
    // A long list may still be drawn anew.
    await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve, { timeout: 3000 })));
    await page.screenshot({ path: join(folder, `${name}-${colorScheme}.png`), animations: 'disabled' });
  }
  await page.emulateMedia({ colorScheme: before ? 'dark' : 'light' });
}

export { expect };

/** Lets the sandbox do something that only its levers do. */
export async function pull(sandbox: Sandbox, lever: string, fields: object) {
  const answer = await sandbox.app.request(`/sandbox${lever}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(fields),
  });
  expect(answer.ok).toBe(true);
}

/** Much of a screen under another stays in the page. */
export const shown = (page: Page, testId: string | RegExp) =>
  page.getByTestId(testId).filter({ visible: true });

/** The same of the newest screen: those below it stay in the page. */
export const newest = (page: Page, testId: string | RegExp) =>
  page.getByTestId(testId).filter({ visible: true }).last();

/** Somebody else signs in, in a browser of their own. */
export async function openAsAnother(browser: Browser, sandbox: Sandbox, email: string, path?: string) {
  const context = await browser.newContext({ viewport: { width: 360, height: 740 } });
  const page = await context.newPage();
  await openApp(page);
  await enterByCode(page, sandbox, email);
  if (path) await openApp(page, path);
  return page;
}

/** Some things are heard of only with the next read. */
export const NEXT_READ = { timeout: 45_000 };

/** A press that follows another within half a second is taken for a double tap. */
export async function pressUntil(control: Locator, opened: Locator) {
  await expect(async () => {
    if (!(await opened.isVisible())) await control.click({ timeout: 2000 });
    await expect(opened).toBeVisible({ timeout: 3000 });
  }).toPass({ timeout: 30_000 });
}
