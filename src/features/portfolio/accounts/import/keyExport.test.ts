test('only a build for the sandbox sends people to the sandbox for their key', () => {
  const { env } = process;
  const addressWith = (settings: object): string => {
    jest.resetModules();
    process.env = { ...env, ...settings };
    const { POLYMARKET_KEY_EXPORT_URL }: typeof import('./keyExport') = require('./keyExport');
    process.env = env;
    return POLYMARKET_KEY_EXPORT_URL;
  };
  const real = {
    EXPO_PUBLIC_API_URL: 'https://api.nuvra.example/api',
    EXPO_PUBLIC_WEB_DOMAIN: 'https://nuvra.example',
  };
  expect(addressWith({})).toBe('http://localhost:8787/key-export');
  expect(addressWith(real)).toBe('https://reveal.magic.link/polymarket');
});
