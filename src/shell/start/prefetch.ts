import { buyModal, marketPage } from './firstPresses';

/** What the first press on a market, a price or a tab opens, the likeliest first. Keep it short: everybody loads it. */
export const PREFETCHED: readonly (() => Promise<unknown>)[] = [
  marketPage.load,
  buyModal.load,
  () => import('../sheets/AuthPromptSheet'),
  () => import('@/features/sports/hub/SportsSection'),
  () => import('@/features/sports/terminal/GameTerminalScreen'),
  () => import('../tabs/tabScreens'),
  () => import('@/features/hip4/event/Hip4EventScreen'),
];
