import { useId, useState } from 'react';
import { View } from 'react-native';
import Svg, { Circle, Defs, LinearGradient, Path, Stop } from 'react-native-svg';
import type { PnlPoint } from './headerRecords';
import { buildPnlPaths } from './pnlPaths';

export const PNL_CHART_HEIGHT = 72;

interface PnlSparklineProps {
  points: readonly PnlPoint[];
  color: string;
  accessibilityLabel: string;
}

/** The profit curve, as wide as there is room. */
export function PnlSparkline({ points, color, accessibilityLabel }: PnlSparklineProps) {
  const [width, setWidth] = useState(0);
  // Two portfolios can be open at once, and ids count for the whole page.
  const gradientId = `pnlArea${useId().replace(/\W/g, '')}`;
  const paths = buildPnlPaths(points, width, PNL_CHART_HEIGHT);
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={accessibilityLabel}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={{ height: PNL_CHART_HEIGHT }}
      testID="portfolio.value-hero.sparkline"
    >
      {paths && (
        <Svg width={width} height={PNL_CHART_HEIGHT}>
          <Defs>
            <LinearGradient id={gradientId} x1="0" y1="0" x2="0" y2="1">
              <Stop offset="0" stopColor={color} stopOpacity={0.16} />
              <Stop offset="1" stopColor={color} stopOpacity={0} />
            </LinearGradient>
          </Defs>
          <Path d={paths.area} fill={`url(#${gradientId})`} />
          <Path
            d={paths.line}
            fill="none"
            stroke={color}
            strokeWidth={2}
            strokeLinejoin="round"
            strokeLinecap="round"
          />
          <Circle cx={paths.end.x} cy={paths.end.y} r={3.5} fill={color} />
        </Svg>
      )}
    </View>
  );
}
