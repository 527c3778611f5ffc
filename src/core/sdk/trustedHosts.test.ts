const load = (apiUrl?: string) => {
  jest.resetModules();
  if (apiUrl) process.env.EXPO_PUBLIC_API_URL = apiUrl;
  else delete process.env.EXPO_PUBLIC_API_URL;
  return require('./trustedHosts') as typeof import('./trustedHosts');
};
afterEach(() => load());

test.each([
  ['HTTPS://pay.example/x', true, true],
  ['http://localhost:8787/x', true, false],
  ['http://coinbase.localhost:8787/x', true, false],
  ['http://localhost/x', false, false],
  ['http://pay.example:8787/x', false, false],
  ['http://localhost.pay.example:8787/x', false, false],
  ['http://evil-localhost:8787/x', false, false],
  ['javascript:alert(1)//localhost:8787', false, false],
  ['about:blank', false, false],
  ['', false, false],
])('%s counts as https with a backend on this machine: %p, else: %p', (url, local, real) => {
  expect(load().isHttpsUrl(url)).toBe(local);
  expect(load('https://api.nuvra.example/api').isHttpsUrl(url)).toBe(real);
});

test.each([
  ['https://pay.example/a?b', true],
  ['https://pay.example:8443/a', true],
  ['https://PAY.example/', true],
  ['https://pay.example@evil.example/', false],
  ['https://ada@pay.example/', false],
  ['https://ada:secret@pay.example/', false],
  ['https://pay.example.evil.example/', false],
  ['https://other.pay.example/', false],
  ['http://pay.example/', false],
  ['pay.example', false],
])('%s is on the trusted host: %p', (url, isTrusted) => {
  expect(load().isOnTrustedHost(url, ['pay.example'])).toBe(isTrusted);
});
