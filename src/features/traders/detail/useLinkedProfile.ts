import * as v from 'valibot';
import { maybe } from '@/core/schemas';
import { useSocialProfile } from '@/core/social/useSocialProfile';
import { openRecord } from '../insights/traderRecords';
import { KEEP, useTraderQuery } from '../insights/useInsightsQuery';

/** Null for a wallet that nobody of the app owns. Missing when that is not known. */
const TraderProfile = openRecord({
  nuvraProfileId: maybe(v.nullable(v.string())),
});

/** The public profile in this app of whoever owns a wallet. */
export function useLinkedProfile(address: string | undefined) {
  const query = useTraderQuery({
    address,
    queryKey: ['trader-insights', 'profile', address],
    schema: TraderProfile,
    ask: (client, wallet) => client.getTraderProfile(wallet),
    keep: KEEP.records,
  });
  const { data } = query;
  const profileId = data?.nuvraProfileId ?? undefined;
  const { data: profile } = useSocialProfile(profileId);
  return { query, profileId, profile, hasNoProfile: data?.nuvraProfileId === null };
}
