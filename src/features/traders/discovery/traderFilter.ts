import type { TraderFilters } from '../filter/signalsFilter';
import type { EmergingWinnersFilter } from '../insights/traderIntelligence';
import type { WalletPerformance } from '../performance/walletPerformance';

/** What a list of traders is narrowed to, with rates as fractions. */
export interface TraderDiscoveryFilter
  extends Omit<TraderFilters, 'traderView' | 'traderLabel' | 'traderCategory'> {
  /** "all", "hot_hands", "emerging" or "current_pnl". */
  view: string;
  /** "winner", "neutral" or "loser". */
  label?: string;
  category?: string;
}

const toFraction = (percent?: number): number | undefined => (percent ? percent / 100 : undefined);

/** What somebody has applied in the filter sheet, as the list takes it. */
export function toTraderDiscoveryProps({
  traderView = 'all',
  traderLabel,
  traderCategory,
  minWinRate,
  minRoi,
  ...others
}: TraderFilters): TraderDiscoveryFilter {
  return {
    ...others,
    view: traderView,
    label: traderLabel,
    category: traderCategory,
    minWinRate: toFraction(minWinRate),
    minRoi: toFraction(minRoi),
  };
}

/** The most that one request for scored traders, or for the records of wallets, may name. */
export const MOST_TRADERS = 100;

/** "Hot hands" have traded enough to be steady, "emerging" traders not for long. */
const MOST_TRADES: Readonly<Partial<Record<string, number>>> = { hot_hands: 200, emerging: 50 };

/** The request for traders with a scoring. It knows all of the filter but the label, the return and the positions. */
export const toWinnersFilter = (filter: TraderDiscoveryFilter): EmergingWinnersFilter => ({
  limit: MOST_TRADERS,
  maxTrades: MOST_TRADES[filter.view],
  category: filter.category,
  minWinRate: filter.minWinRate,
  // The sheet's "a trade" in dollars.
  minEvPerTrade: filter.minAvgWin,
  growthType: filter.growthType,
  depositTier: filter.depositTier,
  minMultiplier: filter.minMultiplier,
  minSharpe: filter.minSharpe,
  activeWithin: filter.activeWithin,
  minStreak: filter.minStreak,
  // A strategy may set these as well, and "no" would overrule it.
  profitableOnly: filter.profitableOnly || undefined,
  excludeBots: filter.excludeBots || undefined,
  preset: filter.preset,
});

/** Whether the filter asks for what only the scoring of traders can answer. */
function needsScoring(filter: TraderDiscoveryFilter): boolean {
  const {
    limit: _limit,
    maxTrades,
    category: _category,
    minWinRate: _minWinRate,
    ...scoring
  } = toWinnersFilter(filter);
  return maxTrades !== undefined || Object.values(scoring).some((value) => value !== undefined);
}

/**
 * Where the traders come from: all wallets by their results, those with a scoring, or the board of what open positions
 * stand at. That board can't be narrowed, so a narrowed one is made of the scored traders.
 */
export function chooseTraderSource(filter: TraderDiscoveryFilter): 'wallets' | 'scored' | 'open-profit' {
  const { view, category, minWinRate } = filter;
  if (needsScoring(filter)) return 'scored';
  if (view !== 'current_pnl') return 'wallets';
  return category !== undefined || minWinRate !== undefined ? 'scored' : 'open-profit';
}

/** "all" is no label: the backend would refuse it. */
export const labelIn = ({ label }: TraderDiscoveryFilter): string | undefined =>
  label === 'all' ? undefined : label;

const reaches = (value: number | undefined, least: number | undefined) =>
  least === undefined || (value !== undefined && value >= least);

/** The part of the filter that no request for scored traders knows. What is unknown of a wallet does not pass. */
export function passesRecordFilter(
  wallet: WalletPerformance | undefined,
  filter: TraderDiscoveryFilter,
): boolean {
  const label = labelIn(filter);
  const { minRoi, minActivePositions } = filter;
  return (
    (label === undefined || wallet?.label === label) &&
    reaches(wallet?.roi, minRoi && minRoi * 100) &&
    reaches(wallet?.intelligence?.summary?.activePositionsCount, minActivePositions)
  );
}

export const hasRecordFilter = (filter: TraderDiscoveryFilter): boolean =>
  !passesRecordFilter(undefined, filter);
