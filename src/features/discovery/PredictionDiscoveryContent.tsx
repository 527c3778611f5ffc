import { useAuth } from '@/core/auth/AuthProvider';
import { parseLegacyUsdceRaw, useUnsettledConversion } from '@/features/transfers/usdce/legacyUsdce';
import { openUsdceConversion } from '@/features/transfers/usdce/openUsdceConversion';
import { openEvent } from '@/frame/routes/openMarket';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { late, useOptionalLate } from '@/ui/late';
import { CrossVenueRailPlace } from './crossVenue/CrossVenueRailPlace';
import { DiscoveryFeed, type DiscoveryFeedProps } from './DiscoveryFeed';
import { selectPlatform, usePredictionFiltersStore } from './list/filters/filtersStore';
import type { PolymarketSetup } from './PolymarketSetupSource';

const lateNotices = late(() => import('./TradingNotices'), 'TradingNotices');
const lateReminder = late(() => import('./FirstPredictionReminder'), 'FirstPredictionReminder');

interface PredictionDiscoveryContentProps
  extends Pick<
    DiscoveryFeedProps,
    | 'isActive'
    | 'requestedTab'
    | 'contentTopInset'
    | 'contentBottomInset'
    | 'viewportBottomInset'
    | 'onFirstLayout'
  > {
  /** Whether the person can trade on Polymarket, and what their wallet there holds. */
  polySetup: PolymarketSetup;
  /** Their first prediction is on the house, and they know of it. */
  hasFreePrediction?: boolean;
}

/** Made once: a feed that gets the same rail is not drawn again for it. */
const RAIL = <CrossVenueRailPlace />;

/** The body of the markets tab. */
export function PredictionDiscoveryContent({
  polySetup,
  hasFreePrediction = false,
  ...feed
}: PredictionDiscoveryContentProps) {
  const { state, setupReason, isEnabling, enableTrading } = polySetup;
  const { user, isGuestMode } = useAuth();
  const isOtherVenue = usePredictionFiltersStore(selectPlatform) === 'hyperliquid';
  const unsettledRaw = useUnsettledConversion(({ balanceRaw }) => balanceRaw);
  const legacyRaw = parseLegacyUsdceRaw(polySetup.polymarketBalanceBreakdown?.usdceRaw);

  const onEnable = () => {
    if (setupReason === 'wallet_session_required' || setupReason === 'readiness_unavailable') {
      void enableTrading();
    } else void presentSheet(SHEET_IDS.TRADING_SETUP, { platforms: ['polymarket'] });
  };
  const polymarket = { state, setupReason, isEnabling, onEnable };
  const convertibleRaw = isOtherVenue || legacyRaw === unsettledRaw ? 0n : legacyRaw;
  const hasNotices = !isGuestMode && (state === 'needs_setup' || convertibleRaw > 0n);
  const Notices = useOptionalLate(lateNotices, hasNotices);
  const Reminder = useOptionalLate(lateReminder, hasFreePrediction);
  return (
    <DiscoveryFeed
      {...feed}
      trading={{ polymarket }}
      notices={
        <>
          {hasFreePrediction && Reminder && <Reminder userId={String(user?.id ?? '')} />}
          {hasNotices && Notices && (
            <Notices
              polymarket={polymarket}
              legacyRaw={convertibleRaw}
              onConvert={() => openUsdceConversion(legacyRaw)}
            />
          )}
        </>
      }
      showTradersTab={false}
      topAccessory={RAIL}
      onEventPress={openEvent}
    />
  );
}
