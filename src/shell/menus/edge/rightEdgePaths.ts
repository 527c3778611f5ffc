import { getGlobalDestinationForPath } from '@/frame/tabs/destinations';

const BUSY_BEGINNINGS = [
  '/up-or-down/',
  '/sports/game/',
  '/prediction/category/',
  '/prediction/first-prediction',
  '/prediction/trader/',
  '/prediction/social/search',
  '/social/profile/',
];
/** "/market" also covers "/markets" and all below it. */
const BUSY_PARTS = [
  '/design-system',
  '/gallery',
  '/developer',
  '/startup-flow-replay',
  '/guides/',
  '/guilds',
  '/chat/',
  '/support',
  '/send',
  '/transfer-action',
  '/funding/',
  '/input-action/',
  '/feed',
  '/market',
  '/exportseed',
  '/backup',
  '/wallet-security',
  '/mpc-change-pin',
  '/settings',
  '/news',
  '/ask',
  '/account',
  '/you/creator',
  '/cashback',
  '/profile-setup',
  '/email-login',
  '/social/thesis/',
  '/social/counter-signal/',
  '/social/digest/',
];

/** Whether the screen at this path has room for the handle on its right edge. */
export function showsRightEdgeMenu(path: string): boolean {
  const tab = getGlobalDestinationForPath(path);
  if (tab === 'markets' || tab === 'portfolio' || path === '/sports/esports') return false;
  return (
    !BUSY_BEGINNINGS.some((start) => path.startsWith(start)) &&
    !BUSY_PARTS.some((part) => path.includes(part))
  );
}
