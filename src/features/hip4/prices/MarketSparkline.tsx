import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useTranslation } from '@/ui/language';
import type { MarketSparklinePoint } from './priceMarket';
import { buildMarketSparklinePath } from './sparklinePath';

interface MarketSparklineProps {
  points: readonly MarketSparklinePoint[];
  color: string;
  label?: string;
  testID?: string;
}

const WIDTH = 72;
const HEIGHT = 24;
/** Half of a thick line lies outside its path. */
const VIEW_BOX = `-1 -1 ${WIDTH + 2} ${HEIGHT + 2}`;

/** The way of a price, small enough for a row. It draws nothing without a way to show. */
export function MarketSparkline({ points, color, label, testID }: MarketSparklineProps) {
  const { t } = useTranslation();
  const path = buildMarketSparklinePath(points, WIDTH, HEIGHT);
  if (!path) return null;
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={label ?? t('hip4.prices.history', 'Price history')}
      testID={testID}
    >
      <Svg width={WIDTH} height={HEIGHT} viewBox={VIEW_BOX}>
        <Path
          d={path}
          stroke={color}
          strokeWidth={1.75}
          strokeLinecap="round"
          strokeLinejoin="round"
          fill="none"
        />
      </Svg>
    </View>
  );
}
