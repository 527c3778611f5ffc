import type { SetupReason } from '@/core/trading/setup/setupState';
import { useTranslation } from '@/ui/language';
import { PlatformSetupRow } from './PlatformSetupRow';
import { getPlatformName } from './platformName';

/** Whether somebody can trade on a venue, and the way to get there. */
export interface VenueReadiness {
  /** "needs_setup" while trading is not turned on. */
  state: string;
  setupReason: SetupReason | null;
  isEnabling: boolean;
  onEnable: () => void;
}

/** Offers to turn on trading to somebody for whom it is off. */
export function TradingSetupBanner({ polymarket }: { polymarket: VenueReadiness }) {
  const { t } = useTranslation();
  const { state, setupReason, isEnabling, onEnable } = polymarket;
  if (state !== 'needs_setup') return null;
  return (
    <PlatformSetupRow
      platformLabel={getPlatformName('polymarket', t)}
      reason={setupReason}
      isEnabling={isEnabling}
      onPress={onEnable}
    />
  );
}
