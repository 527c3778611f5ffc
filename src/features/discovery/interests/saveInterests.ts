import { useAuthStore } from '@/core/auth/authStore';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import type { PredictionPreferences } from '@/core/predictions/trading/feed';
import { queryClient } from '@/core/query';
import { isRecord } from '@/core/records';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import {
  buildPredictionPreferenceUpdate,
  getPredictionPersonalizationScope,
  type PredictionPersonalizationProfile,
} from './personalizationModel';
import { preferencesQuery } from './preferencesQuery';

interface InterestsSave {
  profile: PredictionPersonalizationProfile;
  taxonomyVersion: string | number;
  /** What the change is based on. */
  revision: number;
  /** Who asked for it. All tries are theirs, or are not made. */
  owner: WorkOwner;
}

/**
 * Writes somebody's interests to their account. What another device saved meanwhile is overwritten: the person has
 * just chosen.
 */
export async function saveInterests({
  profile,
  taxonomyVersion,
  revision,
  owner,
}: InterestsSave): Promise<PredictionPreferences> {
  const client = getPredictionsClient();
  const send = (expected: number) => {
    owner.assertCurrent();
    const update = buildPredictionPreferenceUpdate({ revision: expected, taxonomyVersion, profile });
    return owner.settle(client.updatePredictionPreferences(update));
  };
  try {
    return await send(revision);
  } catch (error) {
    owner.assertCurrent();
    if (!isRevisionConflict(error)) throw error;
    const newer = await owner.settle(client.getPredictionPreferences());
    return await send(newer.revision);
  }
}

const conflicts: ReadonlySet<unknown> = new Set([
  'PREDICTION_PREFERENCES_REVISION_CONFLICT',
  'PREFERENCE_REVISION_CONFLICT',
]);

const isRevisionConflict = (error: unknown): boolean =>
  isRecord(error) && isRecord(error.error) && conflicts.has(error.error.code);

/** Whose interests a save would change now. Read afresh: somebody may have signed in since the last drawing. */
export function getCurrentScope(): string {
  const { user, profileSubject } = useAuthStore.getState();
  const isTheirs = user !== null && profileSubject === noteOwner().subject;
  return getPredictionPersonalizationScope(isTheirs ? String(user.id) : null);
}

class InterestsUnreadError extends Error {
  override name = 'InterestsUnreadError';
  constructor() {
    super('The interests of this account have not been read yet');
  }
}

/**
 * The revision that a change is based on. Before the account's record was read once, nobody can know what a save would
 * overwrite: it is read now, and the person chooses again with it in view.
 */
export async function getKnownRevision(scope: string): Promise<number> {
  const query = preferencesQuery(scope);
  const known = queryClient.getQueryData(query.queryKey);
  if (known) return known.revision;
  await queryClient.fetchQuery(query);
  throw new InterestsUnreadError();
}
