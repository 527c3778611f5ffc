import type { ViewToken } from '@shopify/flash-list';
import { useEffect, useRef } from 'react';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import type { RankedEvent } from '../feed/forYouFeed';
import { normalizeTracking, type PredictionEngagementAction } from './engagementEvents';
import type { EngagementSender } from './PredictionEngagementBuffer';
import { usePredictionEngagementBuffer } from './usePredictionEngagementBuffer';

/** Only events of a fresh personal feed carry what a report needs. */
export const getEngagementTracking = ({ id, __forYouTracking: tracking }: RankedEvent) =>
  tracking && normalizeTracking({ ...tracking, unifiedEventId: id });

const send: EngagementSender = (events) => getPredictionsClient().reportPredictionEngagement({ events });

/** Tells the personal feed which of its events were seen and what came of them. */
export function useFeedEngagement({ scope, isActive }: { scope: string; isActive: boolean }) {
  const buffer = usePredictionEngagementBuffer({
    authenticated: scope !== 'guest',
    scope,
    sender: send,
  });
  const visible = useRef<readonly RankedEvent[]>([]);
  const observe = (event: RankedEvent, visiblePercent: number) => {
    const tracking = getEngagementTracking(event);
    if (tracking) buffer.observeVisibility({ ...tracking, visiblePercent });
  };

  // Nobody sees the cards of a feed behind another.
  useEffect(() => {
    for (const event of visible.current) {
      const tracking = getEngagementTracking(event);
      if (tracking) buffer.observeVisibility({ ...tracking, visiblePercent: isActive ? 100 : 0 });
    }
  }, [buffer, isActive]);

  return {
    observeChanges(changed: readonly Pick<ViewToken<RankedEvent>, 'item' | 'isViewable'>[]) {
      for (const { item, isViewable } of changed) observe(item, isViewable && isActive ? 100 : 0);
      const gone = new Set(changed.map(({ item }) => item.id));
      visible.current = [
        ...visible.current.filter(({ id }) => !gone.has(id)),
        ...changed.flatMap(({ item, isViewable }) => (isViewable ? [item] : [])),
      ];
    },
    report(action: PredictionEngagementAction, event: RankedEvent) {
      const tracking = getEngagementTracking(event);
      if (tracking) buffer.track(action, tracking);
    },
  };
}
