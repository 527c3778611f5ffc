import { useRef } from 'react';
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
  const observe = (events: readonly RankedEvent[], visiblePercent: number) => {
    for (const event of events) {
      const tracking = getEngagementTracking(event);
      if (tracking) buffer.observeVisibility({ ...tracking, visiblePercent });
    }
  };

  return {
    /** Takes the events on screen, as often as they may have changed. */
    observeVisible(events: readonly RankedEvent[]) {
      // Nobody sees the cards of a feed behind another.
      const next = isActive ? events : [];
      observe(
        visible.current.filter((event) => !next.includes(event)),
        0,
      );
      observe(next, 100);
      visible.current = next;
    },
    report(action: PredictionEngagementAction, event: RankedEvent) {
      const tracking = getEngagementTracking(event);
      if (tracking) buffer.track(action, tracking);
    },
  };
}
