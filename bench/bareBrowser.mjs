import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium } from '@playwright/test';
import { WebSocket } from 'ws';

/** So long a finger rests on the glass. */
const TAP_MS = 80;

/**
 * For a page's start: tells when all of these parts are drawn, in milliseconds of that page. They stand there as a frame
 * begins, and that frame has ended.
 */
export const WATCH = `
  globalThis.drawn = (...names) => new Promise((resolve) => {
    const look = () => {
      const isThere = (name) => document.querySelector('[data-testid="' + name + '"]') !== null;
      if (names.every(isThere)) setTimeout(() => resolve(performance.now()));
      else requestAnimationFrame(look);
    };
    look();
  });
`;

/**
 * Opens a browser that is asked as little as possible. A page under a debugger, as Playwright's are, reads its whole
 * script twice, which is a good part of a start.
 */
export async function openBareBrowser(file, moreArgs) {
  const profile = mkdtempSync(join(tmpdir(), 'nuvra-browser-'));
  const args = [
    '--headless',
    '--remote-debugging-port=0',
    `--user-data-dir=${profile}`,
    '--no-first-run',
    '--disable-quic',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
    ...moreArgs,
  ];
  // Chromium does not start for root inside its own sandbox.
  if (process.getuid?.() === 0) args.push('--no-sandbox');
  // With another first page, Playwright sometimes waits for it in vain.
  args.push('about:blank');
  const running = spawn(file, args, { stdio: ['ignore', 'ignore', 'pipe'] });
  const end = () => running.kill();
  process.once('exit', end);
  const ended = new Promise((resolve) => running.once('exit', resolve));
  const address = await new Promise((resolve, reject) => {
    ended.then(() => reject(new Error('The browser does not start.')));
    createInterface({ input: running.stderr }).on('line', (line) => {
      const [, found] = /DevTools listening on (ws:\S+)/.exec(line) ?? [];
      if (found) resolve(found);
    });
  });
  const socket = new WebSocket(address);
  await new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject));

  const waiting = new Map();
  let lastId = 0;
  socket.on('message', (text) => {
    const { id, result, error } = JSON.parse(String(text));
    waiting.get(id)?.(error ? Promise.reject(new Error(error.message)) : result);
    waiting.delete(id);
  });
  const send = (method, params = {}, sessionId = undefined) => {
    lastId += 1;
    socket.send(JSON.stringify({ id: lastId, method, params, sessionId }));
    return new Promise((resolve) => waiting.set(lastId, resolve));
  };

  return {
    /** Lets Playwright do something in a page first. It has let go of the browser before anything is measured. */
    async steer(work) {
      const steered = await chromium.connectOverCDP(address);
      const page = await steered.contexts()[0].newPage();
      await work(page);
      await page.close();
      await steered.close();
    },
    /** A new page that is still empty. `slowed` times slower than the machine. */
    async openPage({ slowed = 1, onStart = '' } = {}) {
      const { targetId } = await send('Target.createTarget', { url: 'about:blank' });
      const { sessionId } = await send('Target.attachToTarget', { targetId, flatten: true });
      const ask = (method, params) => send(method, params, sessionId);
      await ask('Page.enable');
      await ask('Emulation.setDeviceMetricsOverride', {
        width: 390,
        height: 844,
        deviceScaleFactor: 2,
        mobile: true,
      });
      await ask('Emulation.setCPUThrottlingRate', { rate: slowed });
      await ask('Page.addScriptToEvaluateOnNewDocument', { source: onStart });
      return {
        goTo: (url) => ask('Page.navigate', { url }),
        /** What an expression in the page comes to, once it has come to something. */
        async read(expression) {
          const asked = { expression, awaitPromise: true, returnByValue: true };
          const { result, exceptionDetails } = await ask('Runtime.evaluate', asked);
          if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? expression);
          return result.value;
        },
        /** A short touch. */
        async tap({ x, y }) {
          await ask('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
          await wait(TAP_MS);
          await ask('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
        },
        close: () => send('Target.closeTarget', { targetId }),
      };
    },
    async close() {
      process.off('exit', end);
      end();
      await ended;
      rmSync(profile, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}
