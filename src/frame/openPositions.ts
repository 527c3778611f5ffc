import { router } from 'expo-router';
import { DOUBLE_TAP_MS, runGuarded } from './navigationGuard';

let prepare: (() => void) | undefined;

/** The portfolio gets ready here what its screen will need, while the screen slides in. */
export function providePositionsPreparation(prepareScreen: typeof prepare): void {
  prepare = prepareScreen;
}

/** Where every positions button leads. */
export function openPositions(): void {
  runGuarded(DOUBLE_TAP_MS, () => {
    prepare?.();
    router.push('/prediction/positions');
  });
}
