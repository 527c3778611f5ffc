import { onSignedOut } from '@/core/signOut';
import { clearPortfolioCache } from './portfolioSnapshot';
import { clearPriceCache } from './priceSnapshot';
import { clearDiscoveryCache, clearLeaderboardCache } from './readCaches';

// Loaded with the app, because an earlier run may have left something for a screen that this run never opens.
onSignedOut('kept reads', async () => {
  clearLeaderboardCache();
  clearDiscoveryCache();
  await Promise.all([clearPriceCache(), clearPortfolioCache()]);
});
