import { formatShortDate } from '@/core/positions/positionTexts';
import { buyModal, marketPage } from './firstPresses';

/** What the first press on a market, a price or a tab opens, the likeliest first. Keep it short: everybody loads it. */
export const PREFETCHED: readonly (() => Promise<unknown>)[] = [
  marketPage.load,
  buyModal.load,
  // Writing the first date takes as long as drawing a good part of a market page.
  async () => formatShortDate(0),
  () => import('../sheets/AuthPromptSheet'),
  () => import('@/features/sports/hub/SportsSection'),
  () => import('@/features/sports/terminal/GameTerminalScreen'),
  () => import('../tabs/tabScreens'),
  () => import('@/features/hip4/event/Hip4EventScreen'),
];
