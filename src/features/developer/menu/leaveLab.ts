import { goBack } from '@/frame/goBack';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';

/** Out of a lab, also of one that was opened by its address. */
export const leaveLab = (): void => runGuarded(DOUBLE_TAP_MS, () => goBack('/developer-menu'));
