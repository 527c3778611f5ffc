import { openScreen } from '@/frame/navigationGuard';

/** What the person has earned, and what else earns something. */
export const openContributions = () => openScreen('/social/contributions');
