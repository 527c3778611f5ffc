import { useMutation, useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { queryClient, repeatableMutation } from '@/core/query';
import { noteOwner } from '@/core/session/owner';
import {
  createScopeBoundPredictionProfileSaver,
  DEFAULT_PREDICTION_PROFILE,
  getPredictionPersonalizationScope,
  type PredictionPersonalizationProfile,
} from './personalizationModel';
import { usePredictionPersonalizationStore } from './personalizationStore';
import { preferencesQuery, toProfile } from './preferencesQuery';
import { getCurrentScope, getKnownRevision, saveInterests } from './saveInterests';

/** The version of the topics that people choose from. */
const PREDICTION_TAXONOMY_VERSION = 1;

interface PredictionPersonalizationInput {
  enabled: boolean;
  userId: string | undefined;
  isAuthenticated: boolean;
  taxonomyVersion: string | number;
}

interface PredictionPersonalization {
  /** Whose interests these are: "user:…" or "guest". */
  scope: string;
  /** The best that is known now; good for feeds. */
  profile: PredictionPersonalizationProfile;
  /** What is known for certain; nothing until the account's record has been read. Only this may be changed. */
  savedProfile: PredictionPersonalizationProfile | undefined;
  profileRevision: number;
  isResolved: boolean;
  isLoading: boolean;
  isError: boolean;
  isSaving: boolean;
  /** `presentedScope` is whose interests were asked for. Fails when somebody else is there by now. */
  saveProfile(
    profile: PredictionPersonalizationProfile,
    presentedScope?: string,
  ): Promise<PredictionPersonalizationProfile>;
  refresh(): Promise<unknown>;
}

/** The interests of whoever is here: an account's are the backend's, a guest's stay on the device. */
export function usePredictionPersonalization({
  enabled,
  userId,
  isAuthenticated,
  taxonomyVersion,
}: PredictionPersonalizationInput): PredictionPersonalization {
  const scope = getPredictionPersonalizationScope(isAuthenticated ? userId : undefined);
  const hasAccount = scope !== 'guest';
  const record = useQuery({ ...preferencesQuery(scope), enabled: enabled && hasAccount });
  const stored = usePredictionPersonalizationStore(({ profiles }) => profiles[scope]);
  const save = useMutation({ ...repeatableMutation, mutationFn: saveInterests });

  const { data } = record;
  useEffect(() => {
    if (data) usePredictionPersonalizationStore.getState().updateProfile(scope, toProfile(data));
  }, [scope, data]);

  const send = async (profile: PredictionPersonalizationProfile) => {
    if (!hasAccount) return profile;
    const owner = noteOwner();
    const revision = await getKnownRevision(scope);
    const answer = await owner.settle(save.mutateAsync({ profile, taxonomyVersion, revision, owner }));
    queryClient.setQueryData(preferencesQuery(scope).queryKey, answer);
    return toProfile(answer);
  };
  const known = data && toProfile(data);
  // Offline nothing is asked at all: nobody should wait for that either.
  const hasFailed = record.isError;
  return {
    scope,
    profile: known ?? stored ?? DEFAULT_PREDICTION_PROFILE,
    savedProfile: hasAccount ? known : (stored ?? DEFAULT_PREDICTION_PROFILE),
    profileRevision: data?.revision ?? 0,
    isResolved: !enabled || !hasAccount || record.isSuccess || hasFailed,
    isLoading: record.isLoading,
    isError: hasFailed,
    isSaving: save.isPending,
    async saveProfile(profile, presentedScope = scope) {
      const saveTheirs = createScopeBoundPredictionProfileSaver({
        presentedScope,
        getCurrentScope,
        save: send,
      });
      const saved = await saveTheirs(profile);
      usePredictionPersonalizationStore.getState().updateProfile(scope, saved);
      void queryClient.invalidateQueries({ queryKey: ['prediction', 'forYou', scope] });
      return saved;
    },
    refresh: () => record.refetch(),
  };
}

/** The same for whoever is signed in. */
export function usePredictionPersonalizationSync({ enabled }: { enabled: boolean }) {
  const { user, isAuthenticated } = useAuth();
  return usePredictionPersonalization({
    enabled,
    userId: user ? String(user.id) : undefined,
    isAuthenticated,
    taxonomyVersion: PREDICTION_TAXONOMY_VERSION,
  });
}
