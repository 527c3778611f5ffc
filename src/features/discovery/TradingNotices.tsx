import { TradingSetupBanner, type VenueReadiness } from './list/TradingSetupBanner';
import { UsdcePrompt } from './UsdcePrompt';

interface TradingNoticesProps {
  polymarket: VenueReadiness;
  /** Dollars of the older kind that can be converted, in base units. */
  legacyRaw: bigint;
  onConvert: () => void;
}

/** What keeps somebody from trading with all their money. Loaded for the few who are concerned. */
export function TradingNotices({ polymarket, legacyRaw, onConvert }: TradingNoticesProps) {
  return (
    <>
      {legacyRaw > 0n && <UsdcePrompt amountRaw={legacyRaw} onPress={onConvert} />}
      <TradingSetupBanner polymarket={polymarket} />
    </>
  );
}
