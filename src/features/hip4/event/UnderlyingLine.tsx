import { useUnistyles } from 'react-native-unistyles';
import type { Hip4PriceMarket } from '../prices/priceMarket';
import { Hip4LiveLine } from './liveLine/Hip4LiveLine';
import { useHip4LiveLineData } from './liveLine/useHip4LiveLineData';

/** What the event asks the price of, live, against its target or the edges of its ranges. */
export function UnderlyingLine({ market, isActive }: { market: Hip4PriceMarket; isActive: boolean }) {
  const { colors } = useUnistyles().theme;
  const { underlying, kind, targets } = market;
  const data = useHip4LiveLineData({
    enabled: isActive,
    underlyingSymbol: underlying,
    targetPrice: targets[0],
  });
  return (
    <Hip4LiveLine
      data={data}
      accentColor={colors.blue}
      rangeTargets={kind === 'range' ? targets : undefined}
    />
  );
}
