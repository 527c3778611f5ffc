import { useEffect, useRef } from 'react';
import { trackSocialCatalystViewed } from '@/core/analytics';
import type { SocialCatalyst } from '@/core/social/records/catalystRecords';

/** What the module shows. */
export type CatalystState = 'ready' | 'empty' | 'error';

/** Reports each different view once, and again when the module comes back. Without a state there is no module. */
export function useCatalystViewReport(
  state: CatalystState | null,
  catalyst: SocialCatalyst | undefined,
): void {
  const lastKey = useRef<string | null>(null);
  const direction = catalyst?.directionalContext.kind ?? 'unavailable';
  const freshness = catalyst?.freshness.state ?? 'unavailable';
  const counterSignalCoverage = catalyst?.counterSignals.status ?? 'none';
  const key = state && [state, catalyst?.id ?? 'none', direction, freshness, counterSignalCoverage].join(':');
  useEffect(() => {
    if (key === lastKey.current) return;
    lastKey.current = key;
    if (state) void trackSocialCatalystViewed({ state, direction, freshness, counterSignalCoverage });
  }, [key, state, direction, freshness, counterSignalCoverage]);
}
