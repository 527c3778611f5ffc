import { router } from 'expo-router';
import { DOUBLE_TAP_MS, runGuarded } from './navigationGuard';

let prepare: (() => void) | undefined;

/** The portfolio gets ready here what its screen will need, while the screen slides in. */
export function providePositionsPreparation(prepareScreen: typeof prepare): void {
  prepare = prepareScreen;
}

const open = (address: '/prediction/positions' | '/prediction/positions?platform=hyperliquid') =>
  runGuarded(DOUBLE_TAP_MS, () => {
    prepare?.();
    router.push(address);
  });

/** Where every positions button leads. */
export const openPositions = (): void => open('/prediction/positions');

/** Only those on Hyperliquid, and the dollars there. */
export const openHyperliquidPositions = (): void => open('/prediction/positions?platform=hyperliquid');
