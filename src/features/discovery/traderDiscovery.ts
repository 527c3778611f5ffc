import type { ComponentType } from 'react';

/** What somebody narrowed the list of traders to. Rates are in percent, as they are chosen. */
export interface TraderFilters {
  traderView?: string;
  traderLabel?: string;
  minWinRate?: number;
  minRoi?: number;
  traderCategory?: string;
  minAvgWin?: number;
  minActivePositions?: number;
  growthType?: string;
  depositTier?: string;
  minMultiplier?: number;
  minSharpe?: number;
  activeWithin?: string;
  minStreak?: number;
  profitableOnly?: boolean;
  excludeBots?: boolean;
  preset?: string;
}

export interface TraderDiscoveryProps
  extends Omit<TraderFilters, 'traderView' | 'traderLabel' | 'traderCategory'> {
  view: string;
  label?: string;
  category?: string;
}

const toFraction = (percent?: number): number | undefined => (percent ? percent / 100 : undefined);

/** The same as the list takes it, with rates as fractions. */
export function toTraderDiscoveryProps({
  traderView = 'all',
  traderLabel,
  traderCategory,
  minWinRate,
  minRoi,
  ...others
}: TraderFilters): TraderDiscoveryProps {
  return {
    ...others,
    view: traderView,
    label: traderLabel,
    category: traderCategory,
    minWinRate: toFraction(minWinRate),
    minRoi: toFraction(minRoi),
  };
}

/** The list of traders worth following. Until it exists, its tab is not offered. */
export const TraderDiscovery: ComponentType<TraderDiscoveryProps> | undefined = undefined;
