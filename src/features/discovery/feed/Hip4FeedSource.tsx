import { useEffect } from 'react';
import {
  backendHip4EventsQueryKey,
  useBackendAwareHip4Markets,
} from '@/core/hyperliquid/catalog/catalogQueries';
import type { Hip4Event } from '@/core/hyperliquid/catalog/hip4Event';
import { hip4EventToUnifiedEvent } from '@/core/hyperliquid/catalog/hip4UnifiedEvent';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { useFreshReads } from '@/core/query/useFreshReads';
import { mergeHip4DiscoveryEvents } from './hip4Discovery';
import type { Hip4Addition } from './useMarketFeed';

const POLL_MS = 120_000;

interface Hip4FeedSourceProps {
  isActive: boolean;
  onChange(addition: Hip4Addition): void;
}

/** Draws nothing: it brings Hyperliquid's events to a feed that stands already. */
export function Hip4FeedSource({ isActive, onChange }: Hip4FeedSourceProps) {
  const { data: catalog } = useBackendAwareHip4Markets({ enabled: isActive });
  useFreshReads([backendHip4EventsQueryKey()], isActive, POLL_MS);
  useEffect(() => {
    if (!catalog) return;
    onChange({
      addTo: (events, feed) => mergeHip4DiscoveryEvents(events, catalog, { ...feed, toUnifiedEvent }),
    });
  }, [catalog, onChange]);
  return null;
}

const unifiedEvents = new WeakMap<Hip4Event, UnifiedEvent>();

/** The same object every time, so that a card is not drawn again when another page arrives. */
function toUnifiedEvent(event: Hip4Event): UnifiedEvent {
  const known = unifiedEvents.get(event) ?? hip4EventToUnifiedEvent(event);
  unifiedEvents.set(event, known);
  return known;
}
