import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';

/** What the top of the portfolio shows. The list fills it; the views below draw it. */
export type PnlHistoryRange = '1D' | '1W' | '1M' | '3M' | 'ALL';

export interface PnlPoint {
  time: number;
  /** Profit or loss in dollars. */
  value: number;
}

export interface PnlChartModel {
  points: readonly PnlPoint[];
  range: PnlHistoryRange;
  isLoading: boolean;
  /** Given when the curve could not be read. */
  onRetry?: () => void;
  onRangeChange: (range: PnlHistoryRange) => void;
}

/** "stale" is a figure from before a failed refresh, "partial" one without something whose worth nobody knows. */
export type PortfolioDataStatus = 'ready' | 'partial' | 'stale' | 'unavailable' | 'loading';

export interface ScoreboardProfile {
  displayName: string;
  avatarUri?: string;
  onAvatarPress: () => void;
  /** Missing until the app knows them. */
  stats?: Record<'followers' | 'following' | 'trades' | 'tails', number | null>;
  onStatsPress?: () => void;
}

/** Wallet tokens that can become cash. */
export interface ConvertSummary {
  count: number;
  totalUsd: number;
  /** False when one of them has no price. */
  isWhole?: boolean;
  onPress: () => void;
}

/** One thing that waits for the person. */
export interface NeedsYouAction {
  kind: 'deposit-arrived' | 'collect' | 'expiring' | 'reimport' | 'old-safe' | 'on-its-way';
  id: string;
  title: string;
  amount?: number;
  detail?: string;
  expiresIn?: string;
  /** Of money that is on its way. */
  movement?: Pick<MoneyOnItsWay, 'stage' | 'amount' | 'action'>;
  /** Without it there is nothing to do yet, and no button. */
  onPress?: () => void;
  onDismiss?: () => void;
}

export interface ScoreboardListHeaderValue {
  showTopBar: boolean;
  profile?: ScoreboardProfile;
  accountLabel: string;
  accountNeedsAttention: boolean;
  onAccountPress?: () => void;
  isBalanceHidden: boolean;
  onToggleBalance: () => void;
  totalValue: number;
  totalValueStatus: PortfolioDataStatus;
  delta?: number;
  deltaPercent?: number;
  deltaLabel: string;
  pnlChart?: PnlChartModel;
  cash: number;
  cashStatus: PortfolioDataStatus;
  inPlay?: number;
  onAddFunds?: () => void;
  onWithdraw?: () => void;
  onCashRetry?: () => void;
  convertSummary?: ConvertSummary;
  needsYou: readonly NeedsYouAction[];
}
