import { act, type RenderResult, render } from '@testing-library/react';
import type { ReactElement } from 'react';
import * as ReactNative from 'react-native';

/** In tests every picture and font file is asset 1; here it exists, so that icons find their font. */
function provideAsset(): void {
  const { AssetRegistry } = ReactNative as unknown as {
    AssetRegistry: { registerAsset(asset: object): number; getAssetByID(id: number): object | undefined };
  };
  if (AssetRegistry.getAssetByID(1)) return;
  // The font loader asks for it, and jsdom has none.
  Object.defineProperty(globalThis, 'CSSFontFaceRule', { configurable: true, value: class {} });
  AssetRegistry.registerAsset({
    name: 'asset',
    type: 'ttf',
    hash: 'asset',
    httpServerLocation: '/assets',
    scales: [1],
    width: 1,
    height: 1,
  });
}

/** For tests: draws a piece and waits until the device has answered its first questions (reduced motion, fonts). */
export async function renderSettled(piece: ReactElement): Promise<RenderResult> {
  provideAsset();
  const view = render(piece);
  await act(() => new Promise((resolve) => setTimeout(resolve, 0)));
  return view;
}
