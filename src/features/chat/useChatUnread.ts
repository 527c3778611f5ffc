import { selectUnreadTotal, useChatStore } from './chatStore';

/** Unread messages of all rooms. */
export const useChatUnread = (): number => useChatStore(selectUnreadTotal);
