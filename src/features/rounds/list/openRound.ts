import { generateRoutePath } from '@/features/share/shareRoutes';
import { openScreen } from '@/frame/navigationGuard';
import type { UpOrDownMarket, UpOrDownSide } from '../catalog/round';

/** Opens a round; with a side, ready to bet on it. */
export function openRound({ slug }: UpOrDownMarket, side?: UpOrDownSide): void {
  openScreen(generateRoutePath({ type: 'upOrDown', slug, side }));
}
