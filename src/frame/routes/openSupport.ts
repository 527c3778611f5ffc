import { openScreen } from '@/frame/navigationGuard';

/** Opens the conversation with the support team. */
export const openSupport = () => openScreen('/support');
