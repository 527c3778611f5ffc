import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import * as v from 'valibot';
import { retryOnce } from '@/core/query/queryClient';
import type { UserService } from '@/core/sdk/account/UserService';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { readAccepted } from '@/core/sdk/readAnswer';
import { useSession } from '@/core/session/hooks';
import { t } from '@/ui/language';
import { claimOnce } from '../cashback/claimOnce';
import {
  ClaimedBonus,
  isClaimed,
  isOnItsWay,
  SurpriseBonuses,
  type SurpriseBonusRecord,
} from './bonusRecords';

export const surpriseBonusesQueryKey = ['rewards', 'surprise-bonuses'] as const;
const RETRY_MS = 10_000;

type Bonuses = Pick<UserService, 'getSurpriseBonuses' | 'claimSurpriseBonus'>;

const readBonuses = async (user: Bonuses): Promise<SurpriseBonusRecord[]> =>
  v.parse(SurpriseBonuses, await user.getSurpriseBonuses());

const claimBonus = (user: Bonuses, { id }: SurpriseBonusRecord): Promise<SurpriseBonusRecord> =>
  claimOnce(
    async () => v.parse(ClaimedBonus, readAccepted(await user.claimSurpriseBonus(id))),
    async () => (await readBonuses(user)).find((bonus) => bonus.id === id && isClaimed(bonus)),
  );

/** The bonuses that the backend holds for whoever is signed in, and their claim. */
export function useSurpriseBonuses() {
  const { sdk } = useNuvraSDK();
  const { isSignedIn } = useSession();
  const queryClient = useQueryClient();
  const ensureUser = (): Bonuses => {
    if (!sdk) throw new Error(t('you.surpriseBonus.notReady', 'Nuvra is still getting ready.'));
    return sdk.user;
  };
  const question = { queryKey: surpriseBonusesQueryKey, queryFn: async () => readBonuses(ensureUser()) };

  const query = useQuery({
    ...question,
    enabled: sdk !== null && isSignedIn,
    staleTime: 30_000,
    retry: retryOnce,
    // Without them the screen has nothing to say.
    refetchInterval: ({ state }) => ((state.data?.some(isOnItsWay) ?? true) ? RETRY_MS : false),
  });

  const claim = useMutation({
    mutationFn: async (bonus: SurpriseBonusRecord) => claimBonus(ensureUser(), bonus),
    onSuccess(claimed) {
      queryClient.setQueryData<SurpriseBonusRecord[]>(surpriseBonusesQueryKey, (bonuses) =>
        bonuses?.map((bonus) => (bonus.id === claimed.id ? claimed : bonus)),
      );
    },
    onSettled: () => void queryClient.invalidateQueries({ queryKey: surpriseBonusesQueryKey }),
  });

  return {
    query,
    claim,
    /** Asks the backend now, whatever is known already. */
    readNow: () => queryClient.fetchQuery({ ...question, staleTime: 0, retry: retryOnce }),
  };
}
