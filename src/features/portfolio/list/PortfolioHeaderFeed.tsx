import { type ReactNode, useEffect, useEffectEvent, useMemo, useState } from 'react';
import { usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { useAuth } from '@/core/auth/AuthProvider';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import type { Read } from '@/core/query/readState';
import { useFreshReads } from '@/core/query/useFreshReads';
import { socialQueryKeys } from '@/core/social/socialQueryKeys';
import { useSocialMe } from '@/core/social/useSocialMe';
import { getLinkedAccountDisplayLabel } from '@/core/trading/linked/linkedAccountStatus';
import { MANAGED_ACCOUNT_ID, useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { openAccountFilter } from '@/features/positions/accountFilter/accountFilterSheet';
import { usePositionsPriceStore } from '@/features/positions/prices/positionPrices';
import { useAccountPress } from '@/frame/menus/useAccountPress';
import { openSocialProfile } from '@/frame/routes/socialRoutes';
import { type Translate, useTranslation } from '@/ui/language';
import { getHeroDelta, getPnlPeriodText, toPnlHistoryAccount } from '../data/pnlHistory';
import { getPortfolioDataStatus } from '../data/portfolioDataStatus';
import { getPortfolioTotals } from '../data/portfolioTotals';
import { bringUpToDate, getProfitSince } from '../data/profitSince';
import {
  PORTFOLIO_PNL_HISTORY_QUERY_KEY,
  useKeptPnlPoints,
  usePortfolioPnlHistory,
} from '../data/usePnlHistory';
import type { PortfolioCashReading } from '../data/usePortfolioCash';
import { useSettledMoney } from '../data/useSettledMoney';
import type { PnlHistoryRange, ScoreboardListHeaderValue } from '../header/headerRecords';
import { ScoreboardListHeaderProvider } from '../header/ScoreboardListHeaderProvider';
import type { PortfolioScope } from './usePortfolioScope';

interface PortfolioHeaderFeedProps
  extends Pick<
    ScoreboardListHeaderValue,
    'showTopBar' | 'onAddFunds' | 'onWithdraw' | 'convertSummary' | 'needsYou' | 'isBalanceHidden'
  > {
  scope: PortfolioScope;
  isActive: boolean;
  cash: PortfolioCashReading;
  positions: readonly PredictionPosition[];
  /** Those that the positions come from. */
  reads: readonly Read[];
  readPositions: () => Promise<unknown>;
  children: ReactNode;
}

type LinkedAccounts = ReturnType<typeof useLinkedAccounts>;

/** What the portfolio shows, in a few words. */
export function getPortfolioLabel(
  { selection, linked }: PortfolioScope,
  accounts: LinkedAccounts['accounts'],
  t: Translate,
): string {
  if (linked) return getLinkedAccountDisplayLabel(linked, accounts, t);
  return selection === MANAGED_ACCOUNT_ID ? 'Nuvra' : t('accountFilter.all', 'All accounts');
}

/**
 * Gives the figures over the list to whatever is in it. They follow the live prices, so they are gathered here: the
 * list below is not drawn again with them.
 */
export function PortfolioHeaderFeed({
  scope,
  isActive,
  cash,
  positions,
  reads,
  readPositions,
  children,
  ...given
}: PortfolioHeaderFeedProps) {
  const { t } = useTranslation();
  const { user } = useAuth();
  const { accounts, signerAvailability } = useLinkedAccounts();
  const onAvatarPress = useAccountPress();
  const me = useSocialMe({ enabled: isActive && user !== null }).data?.profile;
  useFreshReads([socialQueryKeys.me, [PORTFOLIO_PNL_HISTORY_QUERY_KEY]], isActive);
  const [range, setRange] = useState<PnlHistoryRange>('1W');
  const shown = { range, account: toPnlHistoryAccount(scope.selection) };
  // Nobody tells it of one venue alone.
  const hasCurve = scope.hasPolymarket;
  const history = usePortfolioPnlHistory({ ...shown, enabled: isActive && hasCurve });
  const lastRead = hasCurve ? history.data : undefined;
  const keptPoints = useKeptPnlPoints(shown);
  // A trade or a payout has changed what was gained. The figures over the list must not tell of before it.
  const held = positions.map(({ id, size, status }) => `${id}:${size}:${status}`).join();
  const readAgain = useEffectEvent(() => {
    if (lastRead) void history.refetch();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is held is the reason, not an input
  useEffect(readAgain, [held]);
  const money = useSettledMoney(`${scope.selection}:${scope.hasPolymarket}`, {
    cash,
    positions,
    reads,
    isActive,
    readPositions,
  });
  // Not in the store's selectors: they run several times for each price, and some people hold a thousand positions.
  const prices = usePositionsPriceStore((store) => store.prices);
  const status = getPortfolioDataStatus(reads);
  const totals = useMemo(() => getPortfolioTotals({ ...money, prices, status }), [money, prices, status]);
  const profitSince = useMemo(
    () => (lastRead ? getProfitSince(lastRead, positions, prices) : 0),
    [lastRead, positions, prices],
  );
  const curve = lastRead && bringUpToDate(lastRead, profitSince);
  const value: ScoreboardListHeaderValue = {
    ...given,
    ...totals,
    ...getHeroDelta({ history: curve, range, fallback: { deltaLabel: getPnlPeriodText(range, t) } }, t),
    profile: user
      ? {
          displayName: user.userName?.trim() || 'Nuvra',
          avatarUri: user.avatar || undefined,
          onAvatarPress,
          ...(me && {
            stats: {
              followers: me.followerCount,
              following: me.followingCount,
              trades: me.stats.publicTrades,
              tails: me.stats.tailCount,
            },
            onStatsPress: () => openSocialProfile(me.id),
          }),
        }
      : undefined,
    accountLabel: getPortfolioLabel(scope, accounts, t),
    accountNeedsAttention: scope.linked !== null && signerAvailability[scope.linked.accountId] === false,
    onAccountPress: () =>
      void openAccountFilter({ cashBySelection: cash.cashBySelection }).catch(() => undefined),
    onToggleBalance: () => usePortfolioStore.getState().toggleBalanceVisibility(),
    pnlChart: hasCurve
      ? {
          points: curve?.points ?? (history.isError ? [] : keptPoints),
          range,
          isLoading: history.isLoading,
          onRetry: history.isError ? () => void history.refetch() : undefined,
          onRangeChange: setRange,
        }
      : undefined,
    cash: cash.cash,
    cashStatus: cash.status,
    onCashRetry: () => void cash.refetch(),
  };
  return <ScoreboardListHeaderProvider value={value}>{children}</ScoreboardListHeaderProvider>;
}
