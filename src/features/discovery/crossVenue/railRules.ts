import { t } from '@/ui/language';
import type { CrossVenueCluster } from './clusterRecords';

export type RailState = 'loading' | 'error' | 'content' | 'empty';

/** What the rail shows. A failed refresh hides older matches: their rules may have changed. */
export function getRailState({
  data,
  isError,
}: {
  data: { data: readonly unknown[] } | undefined;
  isError: boolean;
}): RailState {
  if (isError) return 'error';
  if (!data) return 'loading';
  return data.data.length > 0 ? 'content' : 'empty';
}

/** In a few words: how close the two events are, and whether their contracts agree. */
export function summarizeCluster({
  relation,
  marketLinks,
}: Pick<CrossVenueCluster, 'relation' | 'marketLinks'>): string {
  const has = (kind: string) => marketLinks.some(({ contractRelation }) => contractRelation === kind);
  const areSame =
    marketLinks.length > 0 && marketLinks.every(({ contractRelation }) => contractRelation === 'equivalent');
  const rules = areSame
    ? t('prediction.crossVenue.rail.rules.same', 'same rules')
    : has('aligned_different_rules')
      ? t('prediction.crossVenue.rail.rules.other', 'rules differ')
      : t('prediction.crossVenue.rail.rules.unsure', 'rules may differ');
  const event =
    relation === 'same_event'
      ? t('prediction.crossVenue.sameEvent', 'Same event')
      : t('prediction.crossVenue.relatedEvent', 'Related event');
  return `${event} · ${rules}`;
}
