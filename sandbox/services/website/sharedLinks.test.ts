/*
 * Requests links from a sandbox that runs only this service: each is either redirected to the app
 * with path and query unchanged, or ends as a 404.
 */
import { createSandbox } from '../../sandbox.ts';
import { sharedLinks } from './sharedLinks.ts';

const app = 'http://localhost:9000';
const sandbox = createSandbox([sharedLinks], { appOrigin: app });

// An encoded slash stays within one name and passes; a plain one starts another segment.
test.each([
  ['/prediction/us%20election%2Fwinner?ref=A%20B&utm_source=share_card', true],
  ['/join?ref=XYZ&ref=XYZ', true],
  ['/predictions', true],
  ['/settings/wallets', false],
  ['/prediction', false],
  ['/prediction/a/b', false],
  ['//evil.example/prediction/a', false],
  ['/prediction/..%2f..%2f@evil.example', true],
  ['/api/sports/game/1', false],
])('%s is forwarded: %s', async (link, isForwarded) => {
  const { status, headers } = await sandbox.app.request(`http://localhost:8787${link}`);
  expect([status, headers.get('location')]).toEqual(isForwarded ? [302, app + link] : [404, null]);
});
