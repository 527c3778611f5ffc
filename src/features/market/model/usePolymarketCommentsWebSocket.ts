import { useEffect, useEffectEvent } from 'react';
import type { CommentEntityType } from '@/core/realtime/marketChannel/commentKeys';
import { subscribeToPolymarketCommentsWs } from '@/core/realtime/marketChannel/polymarketWs';
import type { UnknownRecord } from '@/core/records';

interface CommentsOptions {
  entityId?: string | number | null;
  entityType?: CommentEntityType;
  enabled?: boolean;
  onComment?(message: UnknownRecord): void;
}

/** Hears new comments on one event or market. */
export function usePolymarketCommentsWebSocket({
  entityId,
  entityType = 'Event',
  enabled = true,
  onComment,
}: CommentsOptions): void {
  const tellLatest = useEffectEvent((message: UnknownRecord) => onComment?.(message));
  useEffect(() => {
    if (!enabled || entityId == null) return;
    return subscribeToPolymarketCommentsWs(
      [entityId],
      (kind, message) => {
        if (kind === 'comment') tellLatest(message);
      },
      entityType,
    );
  }, [enabled, entityId, entityType]);
}
