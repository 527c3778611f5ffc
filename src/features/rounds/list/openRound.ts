import type { UpOrDownMarket, UpOrDownSide } from '@/core/rounds/round';
import { openScreen } from '@/frame/navigationGuard';
import { generateRoutePath } from '@/frame/routes/shareRoutes';

/** Opens a round; with a side, ready to bet on it. */
export function openRound({ slug }: UpOrDownMarket, side?: UpOrDownSide): void {
  openScreen(generateRoutePath({ type: 'upOrDown', slug, side }));
}
