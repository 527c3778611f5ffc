// The development server bundles only when a page asks. `npm start` asks first, so that no page stands blank.
import { get } from 'node:http';
import { createInterface } from 'node:readline';

/** Has the page's script bundled. Tells `onProgress` of `{ done, total, percent }`; false when bundling failed. */
export async function bundleFirst(address, onProgress) {
  const page = await (await fetch(address)).text();
  const [, script] = /<script[^>]* src="([^"]+\.bundle[^"]*)"/.exec(page) ?? [];
  if (!script) return false;
  // Asked this way, Metro sends its progress in parts of their own before the script.
  const answer = await new Promise((resolve, reject) => {
    const url = new URL(script.replaceAll('&amp;', '&'), address);
    get(url, { headers: { accept: 'multipart/mixed' } }, resolve).on('error', reject);
  });
  let isBundled = false;
  for await (const line of createInterface({ input: answer })) {
    if (line.startsWith('{"done":')) onProgress(JSON.parse(line));
    else if (/^content-type: application\/javascript/i.test(line)) isBundled = true;
  }
  return isBundled;
}

/** One line that is rewritten in a terminal; in a log, a line for every fifth of the way. */
export function createProgressLine(output = process.stdout) {
  let shown = -1;
  return {
    show({ done, percent }) {
      const line = `  Bundling the app: ${percent}% (${done} files)`;
      const step = Math.floor(percent / 20);
      if (output.isTTY) output.write(`\r${line}\x1b[K`);
      else if (step > shown) output.write(`${line}\n`);
      shown = Math.max(shown, step);
    },
    clear() {
      if (output.isTTY) output.write('\r\x1b[K');
    },
  };
}
