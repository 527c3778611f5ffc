import { type Href, router } from 'expo-router';
import { goBack } from '@/frame/goBack';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';

export const openPage = (path: string): void => runGuarded(DOUBLE_TAP_MS, () => router.push(path as Href));

/** Out of a lab, also of one that was opened by its address. */
export const leaveLab = (): void => runGuarded(DOUBLE_TAP_MS, () => goBack('/developer-menu'));
