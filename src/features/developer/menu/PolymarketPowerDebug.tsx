import { useAuth } from '@/core/auth/AuthProvider';
import {
  usePolymarketApiKeys,
  usePolymarketCurrentRebates,
  usePolymarketNotificationsQuery,
  usePolymarketRelayerTransactions,
  usePolymarketRewardEarnings,
  usePolymarketRewardPercentages,
  usePolymarketUserRewardMarkets,
} from '@/core/markets/rewards/rewardQueries';
import { MenuRow } from '@/features/settings/kit/MenuRow';
import { CompactSection } from '@/ui/display/CompactSection';
import { countResponseItems } from './countResponseItems';
import { InfoRow } from './InfoRow';
import { MenuRows } from './MenuRows';

/** How much Polymarket knows of the person's account. Only counts: some of these lists hold secrets. */
export function PolymarketPowerDebug() {
  const enabled = useAuth().isAuthenticated;
  const reads = {
    Notifications: usePolymarketNotificationsQuery({ enabled }),
    'Current rebates': usePolymarketCurrentRebates({}, { enabled }),
    'Reward earnings': usePolymarketRewardEarnings({}, { enabled }),
    'Reward percentages': usePolymarketRewardPercentages({ enabled }),
    'Markets with rewards': usePolymarketUserRewardMarkets({}, { enabled }),
    'Relayer transactions': usePolymarketRelayerTransactions({ enabled }),
    'API keys': usePolymarketApiKeys({ enabled }),
  };
  const all = Object.values(reads);
  const isFetching = all.some((read) => read.isFetching);
  return (
    <CompactSection
      title="Polymarket Power Data"
      caption={enabled ? 'Items in each answer' : 'Sign in to read it'}
      testID="developer.power"
    >
      {enabled && (
        <>
          {Object.entries(reads).map(([label, { data, isError, isLoading }]) => (
            <InfoRow
              key={label}
              label={label}
              value={isError ? 'Failed' : isLoading ? 'Loading…' : String(countResponseItems(data) ?? '—')}
            />
          ))}
          <MenuRows>
            <MenuRow
              label={isFetching ? 'Refreshing…' : 'Refresh'}
              icon="refresh"
              onPress={() => {
                for (const { refetch } of all) void refetch();
              }}
              testID="developer.power.refresh"
            />
          </MenuRows>
        </>
      )}
    </CompactSection>
  );
}
