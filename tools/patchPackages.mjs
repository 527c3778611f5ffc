// Mends packages right after they are installed. Fails when a package no longer looks as the mend expects.
import { readFileSync, writeFileSync } from 'node:fs';

/**
 * The style library's hook listens for changes only once its component has been drawn. A theme that changes in between
 * would pass it by, so it looks once more when it begins to listen.
 */
const HOOK = 'core/useProxifiedUnistyles/useProxifiedUnistyles';
for (const file of [`src/${HOOK}.ts`, `lib/module/${HOOK}.js`, `lib/commonjs/${HOOK}.js`]) {
  const path = `node_modules/react-native-unistyles/${file}`;
  const text = readFileSync(path, 'utf8');
  const [theme] = text.match(/[\w.]+getTheme\(scopedTheme\)/) ?? [];
  const mend = `reinitListener(); setTheme(${theme});`;
  if (text.includes(mend)) continue;
  const mended = text.replace(/reinitListener\(\);?(?=\s*\}, \[proxifiedTheme)/, mend);
  if (!theme || mended === text) throw new Error(`${path} has changed: see whether it still needs its mend`);
  writeFileSync(path, mended);
}

/**
 * In a browser, sheets measure themselves by a hidden copy of their content. Without the copy's test ids, a test finds
 * each part of a sheet once, as on the phone.
 */
const LAYOUT = 'node_modules/@lodev09/react-native-true-sheet/lib/module/web/layout.js';
const layout = readFileSync(LAYOUT, 'utf8');
const COPY = 'const clone = content.cloneNode(true);';
const BARE = `${COPY}
  for (const part of clone.querySelectorAll('[data-testid]')) part.removeAttribute('data-testid');`;
if (!layout.includes(BARE)) {
  if (!layout.includes(COPY)) throw new Error(`${LAYOUT} has changed: see whether it still needs its mend`);
  writeFileSync(LAYOUT, layout.replace(COPY, BARE));
}
