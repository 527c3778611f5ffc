import { useEffect, useRef } from 'react';
import { trackSocialDigestViewed } from '@/core/analytics';
import type { SocialDigestDelivery } from '@/core/social/records/digestRecords';
import { useMarkSocialDigestOpened } from '../digestQueries';

/** Tells the backend, once, that the person has opened their digest, and analytics what they saw. */
export function useDeliveryReports(deliveryId: string, delivery: SocialDigestDelivery | undefined): void {
  const { mutate: markOpened } = useMarkSocialDigestOpened();
  const openedId = useRef<string | null>(null);
  const isUnopened = delivery?.status === 'sent' && !delivery.openedAt;
  useEffect(() => {
    if (!isUnopened || openedId.current === deliveryId) return;
    openedId.current = deliveryId;
    markOpened(deliveryId);
  }, [deliveryId, isUnopened, markOpened]);

  const viewedId = useRef<string | null>(null);
  useEffect(() => {
    if (!delivery || viewedId.current === delivery.id) return;
    viewedId.current = delivery.id;
    const { items, partial, status } = delivery;
    void trackSocialDigestViewed({
      state: items.length > 0 ? 'loaded' : 'empty',
      itemCount: items.length,
      partial,
      status,
    });
  }, [delivery]);
}
