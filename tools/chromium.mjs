import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The browser for tests: the setting CHROMIUM, else the first Chromium or Chrome on the path. */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const name of ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']) {
    for (const folder of (process.env.PATH ?? '').split(delimiter)) {
      const file = join(folder, name);
      try {
        accessSync(file, constants.X_OK);
        return file;
      } catch {}
    }
  }
  console.error(
    'The browser tests need Chromium or Chrome, and none is on the path.\n' +
      'Install one ("sudo apt-get install chromium" on Debian), or name it: CHROMIUM=/path/to/chrome npm run e2e',
  );
  process.exit(1);
}
