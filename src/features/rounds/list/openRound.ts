import { type Href, router } from 'expo-router';
import { generateRoutePath } from '@/features/share/shareRoutes';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import type { UpOrDownMarket, UpOrDownSide } from '../catalog/round';

/** Opens a round; with a side, ready to bet on it. */
export function openRound({ slug }: UpOrDownMarket, side?: UpOrDownSide): void {
  const path = generateRoutePath({ type: 'upOrDown', slug, side });
  runGuarded(DOUBLE_TAP_MS, () => router.push(path as Href));
}
