// Draws the app's icons from its mark (assets/images/mark.svg). Run it after changing the mark:
//   node tools/drawImages.mjs
import { readFileSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { findChromium } from './chromium.mjs';

const mark = readFileSync('assets/images/mark.svg', 'utf8');
const lime = '#A6FF2A';
const pictures = [
  // name, size, share of the width that the mark takes, background, colour of the mark
  ['icon.png', 1024, 0.74, '#0B0D08', lime],
  ['icon-foreground.png', 1024, 0.5, 'transparent', lime],
  // Android takes only the shape, and fills the small square.
  ['notification-icon.png', 96, 1.4, 'transparent', '#FFFFFF'],
  ['favicon.png', 96, 0.86, '#0B0D08', lime, 22],
  ['splash-icon.png', 512, 0.9, 'transparent', '#111111'],
  ['splash-icon-dark.png', 512, 0.9, 'transparent', '#FAFAFA'],
];

const browser = await chromium.launch({ executablePath: findChromium() });
try {
  for (const [name, size, share, background, color, radius = 0] of pictures) {
    const page = await browser.newPage({ viewport: { width: size, height: size } });
    const inner = Math.round(size * share);
    await page.setContent(`<style>*{margin:0}body{background:transparent}
      div{width:${size}px;height:${size}px;background:${background};border-radius:${radius}px;display:grid;place-content:center}
      svg{width:${inner}px;height:${inner}px}</style><div>${mark.replaceAll(lime, color)}</div>`);
    await page.screenshot({ path: `assets/images/${name}`, omitBackground: true });
    await page.close();
  }
} finally {
  await browser.close();
}
