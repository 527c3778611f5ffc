import { serverNow } from '@/core/serverClock';
import { t } from '@/ui/language';

export interface AssistantArtifactFreshness {
  /** Nothing can be bought by data that has to be refreshed. */
  state: 'live' | 'snapshot' | 'refresh_required';
  label: string;
  /** Null when nobody knows how old the data is. */
  ageMs: number | null;
}

const MINUTE_MS = 60_000;
const OLDEST_MS = 5 * MINUTE_MS;

export function getAssistantArtifactFreshness(
  observedAt: string,
  now: number = serverNow(),
): AssistantArtifactFreshness {
  const observed = Date.parse(observedAt);
  // A server's clock may be ahead of the phone's.
  const ageMs = Number.isFinite(observed) ? Math.max(now - observed, 0) : null;
  if (ageMs === null || ageMs > OLDEST_MS) {
    return { state: 'refresh_required', label: t('assistant.card.stale', 'Refresh required'), ageMs };
  }
  if (ageMs <= MINUTE_MS) return { state: 'live', label: t('assistant.card.live', 'Live'), ageMs };
  const minutes = Math.floor(ageMs / MINUTE_MS);
  return {
    state: 'snapshot',
    label: t('assistant.card.snapshot', 'Snapshot · {{minutes}}m ago', { minutes }),
    ageMs,
  };
}
