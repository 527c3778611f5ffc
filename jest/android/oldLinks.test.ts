import { type Href, router } from 'expo-router';
import { launch, settle, shown, signIn, until, visitedRoutes } from './phone';

const MAYOR = 'who-will-be-the-next-mayor-of-port-halden';

/** Addresses of earlier versions, and the route where each ends. */
const ENDS: [string, string][] = [
  ['markets', '(tabs)/prediction/index'],
  ['markets?openSearch=1', 'prediction/search'],
  ['markets?section=sports', '(tabs)/home'],
  ['prediction?section=sports', '(tabs)/sports/index'],
  ['prediction?section=updown', '(tabs)/up-or-down/index'],
  ['prediction?tab=copy', '(tabs)/feed/index'],
  ['prediction?tab=leaderboard', '(tabs)/feed/index'],
  ['prediction?platform=hyperliquid&section=sports', '(tabs)/prediction/index'],
  ['predictions', '(tabs)/prediction/index'],
  ['portfolio', '(tabs)/home'],
  ['you', 'account'],
  [`market/${MAYOR}`, 'prediction/[slug]'],
  [`predict/${MAYOR}`, 'prediction/[slug]'],
  ['market', '(tabs)/prediction/index'],
  ['hyperliquid/BTC', '(tabs)/prediction/index'],
  ['token/base/0x1', '(tabs)/home'],
  ['spot', '(tabs)/home'],
];

test('every old address leads to what has taken its place', async () => {
  await signIn();
  await launch();
  for (const [address, end] of ENDS) {
    router.dismissTo('/airdrop' as Href);
    await shown('route:airdrop');
    visitedRoutes.clear();
    router.push(`/${address}` as Href);
    await until(`"${address}" is left behind`, () => visitedRoutes.size > 0);
    await settle();
    await shown(`route:${end}`);
  }
});
