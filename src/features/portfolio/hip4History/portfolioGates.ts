/** The managed account alone trades on Hyperliquid; a linked one hides that, unless the screen was opened for it. */
export const shouldIncludeHip4Portfolio = ({
  initialPlatform,
  portfolioSelection,
}: {
  initialPlatform?: string;
  portfolioSelection: string;
}): boolean =>
  initialPlatform === 'hyperliquid' || portfolioSelection === 'all' || portfolioSelection === 'mpc';

export const shouldFetchPredictionOrders = ({
  isScreenActive,
  activeTab,
}: {
  isScreenActive: boolean;
  activeTab: string;
}): boolean => isScreenActive && (activeTab === 'positions' || activeTab === 'orders');
