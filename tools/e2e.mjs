// `npm run e2e`: builds the web app for tests and walks it in a real browser against the sandbox.
// Words after `--` go to Playwright; `--built` as the first word takes the last build again.
import { buildWebApp, run } from './builtApp.mjs';

const words = process.argv.slice(2);
if (words[0] === '--built') words.shift();
// The kit's gallery is part of test builds, never of the product.
else buildWebApp('dist/e2e', { settings: { EXPO_PUBLIC_GALLERY: '1' } });
run('node_modules/@playwright/test/cli.js', ['test', ...words], { minutes: 30 });
