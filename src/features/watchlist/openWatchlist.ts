import { type Href, router } from 'expo-router';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';

/** Opens everything that was saved on this device. */
export function openWatchlist(): void {
  runGuarded(DOUBLE_TAP_MS, () => router.push('/prediction/watchlist' as Href));
}
