/*
 * Serves /chat/ followed by any room id, the route's roomId parameter.
 */
import { ownScreen } from '@/shell/routes/ownScreen';

export default ownScreen(() => import('@/features/chat/ChatRoomScreen'), 'ChatRoomScreen');
