import { useQuery } from '@tanstack/react-query';
import { useAuth } from '@/core/auth/AuthProvider';
import { queryClient } from '@/core/query';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import type { WelcomeAccount, WelcomeMarket } from '@/core/sdk/predictions/firstPrediction';
import { useMayBeOffered } from '@/core/sdk/predictions/firstPredictionEntry';

interface OfferedMarkets {
  account: WelcomeAccount;
  markets: readonly WelcomeMarket[];
  budgetUsd: string | undefined;
  /** An earlier attempt bought nothing, and its money is still there. */
  hasCredit: boolean;
}

const NEWS_WHILE_EMPTY_MS = 20_000;

/** What the person can choose from; null when there is no offer for them. */
export function useFirstPredictionMarkets(readOnly: boolean) {
  const { sdk } = useNuvraSDK();
  const { user } = useAuth();
  const mayBeOffered = useMayBeOffered();
  const queryKey = ['first-prediction-markets', String(user?.id ?? ''), readOnly] as const;
  const query = useQuery({
    queryKey,
    queryFn: () => (sdk ? readMarkets(sdk, readOnly) : null),
    enabled: sdk !== null && mayBeOffered,
    staleTime: 0,
    refetchInterval: ({ state }) => state.data?.markets.length === 0 && NEWS_WHILE_EMPTY_MS,
  });
  return {
    ...query,
    /** Forgets the answer and asks anew. */
    forget: () => void queryClient.resetQueries({ queryKey }),
  };
}

async function readMarkets(sdk: NuvraSDK, readOnly: boolean): Promise<OfferedMarkets | null> {
  const { polymarketTrading: service } = sdk;
  if (readOnly) {
    const { account, markets } = await service.getFirstPredictionPreviewMarkets();
    return { account, markets, budgetUsd: markets[0]?.outcomes[0].budgetUsd, hasCredit: false };
  }
  const offer = await service.getFirstPredictionMarkets();
  if (!offer.eligible) return null;
  const { account, markets, terms, remainingCreditUsd = '0' } = offer;
  return { account, markets, budgetUsd: terms.budgetUsd, hasCredit: Number(remainingCreditUsd) > 0 };
}
