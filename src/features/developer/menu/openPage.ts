import { type Href, router } from 'expo-router';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';

export const openPage = (path: string): void => runGuarded(DOUBLE_TAP_MS, () => router.push(path as Href));
