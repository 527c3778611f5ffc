import { insideScreen } from '@/shell/routes/insideScreen';

export default insideScreen(() => import('@/features/chat/ChatRoomScreen'), 'ChatRoomScreen');
