import { router } from 'expo-router';
import { runGuarded } from './navigationGuard';

const DOUBLE_TAP_MS = 500;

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
