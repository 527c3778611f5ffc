import { useQuery } from '@tanstack/react-query';
import { useAuth } from '@/core/auth/AuthProvider';
import { MenuRow } from '@/features/settings/kit/MenuRow';
import { CompactSection } from '@/ui/display/CompactSection';
import { InfoRow } from './InfoRow';
import { MenuRows } from './MenuRows';
import { loadUnifiedAccountRows } from './unifiedAccountRows';

/** The figures behind what the app offers to trade with on Hyperliquid. */
export function UnifiedAccountDebug() {
  const address = useAuth().walletInfo?.bnbAddress ?? '';
  const { data, error, isFetching, refetch } = useQuery({
    queryKey: ['developer-menu', 'unified-account-debug', address],
    queryFn: () => loadUnifiedAccountRows(address),
    enabled: address !== '',
  });
  const rows = !address
    ? [{ label: 'Status', value: 'No wallet' }]
    : error
      ? [{ label: 'Error', value: error instanceof Error ? error.message : String(error) }]
      : (data ?? [{ label: 'Status', value: isFetching ? 'Loading…' : '—' }]);
  return (
    <CompactSection
      title="Unified Account Debug"
      caption={address ? `${address.slice(0, 8)}…${address.slice(-6)}` : 'No wallet'}
      testID="developer.account"
    >
      {rows.map((row) => (
        <InfoRow key={row.label} {...row} />
      ))}
      <MenuRows>
        <MenuRow
          label={isFetching ? 'Refreshing…' : 'Refresh'}
          icon="refresh"
          disabled={!address}
          onPress={() => void refetch()}
          testID="developer.account.refresh"
        />
      </MenuRows>
    </CompactSection>
  );
}
