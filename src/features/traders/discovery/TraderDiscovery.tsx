import { type ReactElement, useState } from 'react';
import { uniqueBy } from '@/core/assets/selector/selectorList';
import { getListEnd } from '@/core/query/readState';
import { openTraderRecord } from '@/frame/routes/socialRoutes';
import { useNextPages } from '@/ui/lists/useNextPages';
import { EmergingWinnerCardSkeleton } from '../card/EmergingWinnerCard';
import { useEmergingWinners } from '../insights/traderIntelligence';
import { rankHotHands, useCurrentPnlLeaderboard } from '../insights/traderQueries';
import { useWalletPerformanceList } from '../performance/useWalletPerformance';
import type { WalletPerformance } from '../performance/walletPerformance';
import { AdaptedList } from './AdaptedList';
import { openWalletRecord } from './openWalletRecord';
import { TraderDiscoveryCard } from './TraderDiscoveryCard';
import { TraderRows } from './TraderRows';
import { TradersLookupHeader, type TradersLookupHeaderProps } from './TradersLookupHeader';
import {
  chooseTraderSource,
  hasRecordFilter,
  labelIn,
  MOST_TRADERS,
  passesRecordFilter,
  type TraderDiscoveryFilter,
  toWinnersFilter,
} from './traderFilter';
import { useWalletRecords } from './useWalletRecords';
import { knownOf } from './walletSummaries';

export interface TraderDiscoveryProps
  extends TraderDiscoveryFilter,
    Omit<TradersLookupHeaderProps, 'title' | 'typed'> {}

interface SourceProps {
  filter: TraderDiscoveryFilter;
  header: ReactElement;
}

/** Public wallets to browse, narrowed by what somebody has applied in the filter sheet. */
export function TraderDiscovery({
  onFilterPress,
  isFilterActive,
  filterCount,
  ...filter
}: TraderDiscoveryProps) {
  // Each source has a list of its own, and so another header.
  const typed = useState('');
  const header = (
    <TradersLookupHeader
      onFilterPress={onFilterPress}
      isFilterActive={isFilterActive}
      filterCount={filterCount}
      typed={typed}
    />
  );
  const Source = SOURCES[chooseTraderSource(filter)];
  return <Source filter={filter} header={header} />;
}

/** All wallets by what they made, page by page. */
function Wallets({ filter, header }: SourceProps) {
  const { category, minWinRate, minRoi } = filter;
  const list = useWalletPerformanceList({ label: labelIn(filter), category, minWinRate, minRoi, limit: 20 });
  // Pages overlap when somebody rises while they are read.
  const found = uniqueBy(list.data?.pages.flatMap(({ data }) => data) ?? [], addressOf);
  const wallets = found.filter((wallet) => passesRecordFilter(wallet, filter));
  const loadMore = useNextPages(list, wallets.length);
  return (
    <AdaptedList
      wallets={wallets}
      isLoading={list.isLoading}
      hasFailed={!list.data}
      isRefetching={list.isRefetching}
      onRefresh={() => void list.refetch()}
      onEndReached={loadMore}
      end={getListEnd(list)}
      onWalletPress={openWalletRecord}
      ListHeaderComponent={header}
    />
  );
}

/** Those whose open positions stand best. */
function OpenProfit({ filter, header }: SourceProps) {
  const board = useCurrentPnlLeaderboard(MOST_TRADERS);
  const entries = board.data?.wallets ?? [];
  const records = useWalletRecords(entries.map(({ address }) => address));
  const wallets = entries
    .map((entry) => records.get(entry.address) ?? knownOf(entry))
    .filter((wallet) => passesRecordFilter(wallet, filter));
  return (
    <AdaptedList
      wallets={wallets}
      isLoading={board.isLoading || records.isLoading}
      hasFailed={!board.data || (records.hasFailed && hasRecordFilter(filter))}
      isRefetching={board.isRefetching}
      onRefresh={() => void Promise.all([board.refetch(), records.refetch()])}
      onWalletPress={({ walletAddress }) => openTraderRecord(walletAddress)}
      ListHeaderComponent={header}
    />
  );
}

/** Those with a scoring. */
function Scored({ filter, header }: SourceProps) {
  const winners = useEmergingWinners(toWinnersFilter(filter));
  const found = winners.data?.traders ?? [];
  const records = useWalletRecords(found.map(({ walletAddress }) => walletAddress));
  const traders = (filter.view === 'hot_hands' ? rankHotHands(found, found.length) : found).filter(
    ({ walletAddress }) => passesRecordFilter(records.get(walletAddress), filter),
  );
  const isByOpenProfit = filter.view === 'current_pnl';
  const list = {
    isLoading: winners.isLoading || records.isLoading,
    hasFailed: !winners.data || (records.hasFailed && (isByOpenProfit || hasRecordFilter(filter))),
    isRefetching: winners.isRefetching,
    onRefresh: () => void Promise.all([winners.refetch(), records.refetch()]),
    ListHeaderComponent: header,
  };
  if (isByOpenProfit) {
    const wallets = traders.flatMap(({ walletAddress }) => records.get(walletAddress) ?? []);
    return (
      <AdaptedList
        {...list}
        wallets={wallets.sort((one, other) => openProfitOf(other) - openProfitOf(one))}
        onWalletPress={openWalletRecord}
      />
    );
  }
  return (
    <TraderRows
      {...list}
      skeleton={<EmergingWinnerCardSkeleton />}
      rows={traders.map((trader) => ({
        key: trader.walletAddress,
        card: <TraderDiscoveryCard item={trader} prefetchedSummary={records.get(trader.walletAddress)} />,
      }))}
    />
  );
}

const SOURCES = { wallets: Wallets, 'open-profit': OpenProfit, scored: Scored };

const addressOf = ({ walletAddress }: WalletPerformance) => walletAddress.toLowerCase();

const openProfitOf = ({ intelligence }: WalletPerformance) =>
  intelligence?.summary?.totalUnrealizedPnl ?? Number.NEGATIVE_INFINITY;
