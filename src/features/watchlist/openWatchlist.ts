import { type Href, router } from 'expo-router';
import { runGuarded } from '@/frame/navigationGuard';

const DOUBLE_TAP_MS = 500;

/** Opens everything that was saved on this device. */
export function openWatchlist(): void {
  runGuarded(DOUBLE_TAP_MS, () => router.push('/prediction/watchlist' as Href));
}
