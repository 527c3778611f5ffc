// Draws the pictures of the chains from their drawings (assets/images/chains/*.svg). Run it after changing one:
//   node tools/drawChainLogos.mjs
import { globSync, readFileSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { findChromium } from './chromium.mjs';

const SIZE = 128;
const browser = await chromium.launch({ executablePath: findChromium() });
try {
  const page = await browser.newPage({ viewport: { width: SIZE, height: SIZE } });
  for (const drawing of globSync('assets/images/chains/*.svg')) {
    await page.setContent(`<style>*{margin:0}body{background:transparent}svg{display:block}</style>
      ${readFileSync(drawing, 'utf8')}`);
    await page.screenshot({ path: drawing.replace(/svg$/, 'png'), omitBackground: true });
  }
} finally {
  await browser.close();
}
