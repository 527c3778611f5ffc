import { type Href, router } from 'expo-router';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';

/** Opens the conversation with the support team. */
export const openSupport = () => runGuarded(DOUBLE_TAP_MS, () => router.push('/support' as Href));
