import { lateScreen } from '@/shell/lateScreen';

export default lateScreen(() => import('@/features/chat/ChatRoomScreen'), 'ChatRoomScreen');
