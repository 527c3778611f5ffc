/** What the first press on a market, a price or a tab opens, the likeliest first. Keep it short: everybody loads it. */
export const PREFETCHED: readonly (() => Promise<unknown>)[] = [
  () => import('@/features/market/page/PredictionDetailScreen'),
  () => import('../modals/PredictionBuyInputActionRoute'),
  () => import('../sheets/AuthPromptSheet'),
  () => import('@/features/sports/hub/SportsSection'),
  () => import('@/features/sports/terminal/GameTerminalScreen'),
  () => import('../tabs/tabScreens'),
  () => import('@/features/hip4/event/Hip4EventScreen'),
];
