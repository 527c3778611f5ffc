import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import * as v from 'valibot';
import { retryOnce } from '@/core/query/queryClient';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { readAccepted } from '@/core/sdk/readAnswer';
import type { RewardsService } from '@/core/sdk/rewards/RewardsService';
import { useSession } from '@/core/session/hooks';
import { t } from '@/ui/language';
import { TraderCashbackAnswer } from './cashbackOffer';
import { claimOnce } from './claimOnce';

export const traderCashbackQueryKey = ['rewards', 'trader-cashback'] as const;

const POLL_MS = 3000;
const CLAIMED_STATES = ['processing', 'claimed'];

type Cashbacks = Pick<RewardsService, 'getTraderCashback' | 'claimTraderCashback'>;

const readCashback = async (rewards: Cashbacks): Promise<TraderCashbackAnswer> =>
  v.parse(TraderCashbackAnswer, await rewards.getTraderCashback());

const claimCashback = (rewards: Cashbacks): Promise<TraderCashbackAnswer> =>
  claimOnce(
    async () => {
      const answer = v.parse(TraderCashbackAnswer, readAccepted(await rewards.claimTraderCashback()));
      // A claim may be accepted without a word on the offer.
      return answer.offer ? answer : await readCashback(rewards).catch(() => answer);
    },
    async () => {
      const current = await readCashback(rewards);
      return current.offer && CLAIMED_STATES.includes(current.offer.state) ? current : undefined;
    },
  );

/** The person's cashback, followed while it is on its way, and its claim. */
export function useTraderCashback() {
  const { sdk } = useNuvraSDK();
  const { isSignedIn } = useSession();
  const queryClient = useQueryClient();
  const canLoad = sdk !== null && isSignedIn;
  const ensureRewards = (): Cashbacks => {
    if (!sdk) throw new Error(t('cashback.notReady', 'Nuvra is still getting ready.'));
    return sdk.rewards;
  };

  const query = useQuery({
    queryKey: traderCashbackQueryKey,
    queryFn: async () => readCashback(ensureRewards()),
    enabled: canLoad,
    staleTime: 30_000,
    retry: retryOnce,
    refetchInterval: ({ state }) => (state.data?.offer?.state === 'processing' ? POLL_MS : false),
  });

  const claim = useMutation({
    mutationFn: async () => claimCashback(ensureRewards()),
    onSuccess(answer) {
      // Without an offer it would hide the one on screen until the next read.
      if (answer.offer) queryClient.setQueryData(traderCashbackQueryKey, answer);
    },
    onSettled: () => void queryClient.invalidateQueries({ queryKey: traderCashbackQueryKey }),
  });

  return { ...query, offer: query.data?.offer ?? null, claim, canLoad };
}
