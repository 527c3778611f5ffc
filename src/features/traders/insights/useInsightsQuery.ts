import { type QueryKey, useQuery } from '@tanstack/react-query';
import type { GenericSchema } from 'valibot';
import * as v from 'valibot';
import type { TraderInsightsClient } from '@/core/predictions/insights/TraderInsightsClient';
import { useTraderInsightsClient } from '../highlights/TraderInsightsProvider';
import { readWalletAddress } from './walletAddress';

const MINUTE_MS = 60_000;

/** For how many milliseconds an answer is fresh, and kept once nobody uses it. */
export const KEEP = {
  alerts: { staleTime: 2 * MINUTE_MS, gcTime: 10 * MINUTE_MS },
  lists: { staleTime: 3 * MINUTE_MS, gcTime: 10 * MINUTE_MS },
  records: { staleTime: 5 * MINUTE_MS, gcTime: 15 * MINUTE_MS },
} as const;

interface InsightsQuery<Answer> {
  queryKey: QueryKey;
  schema: GenericSchema<unknown, Answer>;
  ask(client: TraderInsightsClient): Promise<unknown>;
  keep: (typeof KEEP)[keyof typeof KEEP];
  enabled?: boolean;
}

/** One read of the traders' analytics. Outside the provider it rests. */
export function useInsightsQuery<Answer>({
  queryKey,
  schema,
  ask,
  keep,
  enabled = true,
}: InsightsQuery<Answer>) {
  const client = useTraderInsightsClient();
  return useQuery({
    queryKey,
    async queryFn() {
      if (!client) throw new Error('TraderInsightsClient not ready');
      return v.parse(schema, await ask(client));
    },
    enabled: enabled && client !== null,
    ...keep,
  });
}

interface TraderQuery<Answer> extends Omit<InsightsQuery<Answer>, 'ask' | 'enabled'> {
  address: string | null | undefined;
  ask(client: TraderInsightsClient, address: string): Promise<unknown>;
}

/** The same about one wallet. Anything but a wallet address asks nothing. */
export const useTraderQuery = <Answer>({ address, ask, ...query }: TraderQuery<Answer>) =>
  useInsightsQuery({
    ...query,
    ask: (client) => ask(client, address ?? ''),
    enabled: readWalletAddress(address) !== undefined,
  });
