import { openScreen } from '@/frame/navigationGuard';

/** Opens everything that was saved on this device. */
export function openWatchlist(): void {
  openScreen('/prediction/watchlist');
}
