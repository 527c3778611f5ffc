import { type Href, router } from 'expo-router';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';

/** What the person has earned, and what else earns something. */
export const openContributions = () =>
  runGuarded(DOUBLE_TAP_MS, () => router.push('/social/contributions' as Href));
