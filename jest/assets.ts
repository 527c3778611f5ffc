import * as ReactNative from 'react-native';

const { AssetRegistry } = ReactNative as unknown as {
  AssetRegistry: { registerAsset(asset: object): number; getAssetByID(id: number): object | undefined };
};

// In tests every picture and font file is asset 1; here it exists, so that icons find their font.
if (!AssetRegistry.getAssetByID(1)) {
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
// The font loader asks for it, and jsdom has none.
Object.defineProperty(globalThis, 'CSSFontFaceRule', { configurable: true, value: class {} });
