/*
 * Pins down the default addresses, the socket address derived from an API address, and the choice
 * of identity protocol.
 */
import { env, resolveIdentityV2RuntimeOverride, webSocketAddress } from './environment';

test('a build without settings talks to the sandbox', () => {
  expect(env).toEqual({
    API_URL: 'http://localhost:8787/api',
    MPC_API_URL: 'http://localhost:8787',
    CDN_URL: 'http://localhost:8787',
    WEB_DOMAIN: 'http://localhost:8787',
  });
});

// Trailing slashes, one or several, must not end up inside the socket address.
test.each(['https://nuvra.example/api', 'https://nuvra.example/api//'])(
  '%s has one socket address',
  (apiUrl) => {
    expect(webSocketAddress(apiUrl)).toBe('wss://nuvra.example/api/v1/ws');
  },
);

// The configured value is matched by exact case: in development 'v2' is taken, while 'V2' falls
// back to 'server'. 'legacy' holds in staging but not in production.
test.each([
  [false, 'production', 'legacy', 'server'],
  [false, 'staging', 'legacy', 'legacy'],
  [true, 'production', 'v2', 'v2'],
  [true, 'production', 'V2', 'server'],
] as const)(
  'development %p in %s with "%s" speaks the identity protocol of "%s"',
  (development, environment, configuredValue, runtime) => {
    expect(resolveIdentityV2RuntimeOverride({ development, environment, configuredValue })).toBe(runtime);
  },
);
