// Draws the icons of the iPhone's own tab bar from the marks of ours. Run it after changing one:
//   node tools/drawTabIcons.mjs
import { chromium } from '@playwright/test';
import { getTabMarkPaths, tabMarks } from '../src/shell/tabs/tabMarks.ts';
import { findChromium } from './chromium.mjs';

const SIZE = 26;
const browser = await chromium.launch({ executablePath: findChromium() });
try {
  for (const scale of [1, 3]) {
    const page = await browser.newPage({ viewport: { width: SIZE, height: SIZE }, deviceScaleFactor: scale });
    for (const name of Object.keys(tabMarks)) {
      for (const selected of [false, true]) {
        const paths = getTabMarkPaths(name, selected).map(
          ({ d, isFilled, strokeWidth }) =>
            `<path d="${d}" fill="${isFilled ? '#000' : 'none'}" stroke-width="${strokeWidth}"/>`,
        );
        await page.setContent(`<style>*{margin:0}svg{display:block}</style>
          <svg viewBox="0 0 24 24" stroke="#000" fill-rule="evenodd" stroke-linecap="round" stroke-linejoin="round">${paths.join('')}</svg>`);
        const file = `${name}${selected ? '-selected' : ''}${scale > 1 ? `@${scale}x` : ''}.png`;
        await page.screenshot({ path: `assets/icons/tabs/${file}`, omitBackground: true });
      }
    }
  }
} finally {
  await browser.close();
}
