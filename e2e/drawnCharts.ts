import type { Locator, Page } from '@playwright/test';

export async function boxOf(target: Locator) {
  const box = await target.boundingBox();
  if (!box) throw new Error('The chart is not on the page.');
  return box;
}

/** How far down the plot the rightmost thing in this colour is drawn, from 0 to 1; null when nothing has the colour. */
export async function endOfLine(page: Page, plot: Locator, color: string): Promise<number | null> {
  const picture = await page.screenshot({ clip: await boxOf(plot) });
  return page.evaluate(
    async ({ bytes, color }) => {
      const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${bytes}`)).blob());
      const { width, height } = image;
      const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true });
      if (!context) throw new Error('The picture cannot be read.');
      context.drawImage(image, 0, 0);
      const { data } = context.getImageData(0, 0, width, height);
      const wanted = [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16));
      for (let x = width - 1; x >= 0; x -= 1) {
        for (let y = 0; y < height; y += 1) {
          const at = (y * width + x) * 4;
          if (wanted.every((part, index) => Math.abs((data[at + index] ?? 0) - part) < 16)) return y / height;
        }
      }
      return null;
    },
    { bytes: picture.toString('base64'), color },
  );
}
