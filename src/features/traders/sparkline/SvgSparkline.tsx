import { memo, useId } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import Svg, { Circle, Defs, LinearGradient, Path, Stop } from 'react-native-svg';
import { buildSvgSparklinePaths, SPARKLINE, type SvgSparklineInput } from './svgSparkline';

interface SvgSparklineProps extends SvgSparklineInput {
  color: string;
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
  /** Of the area under the line, at its top. */
  fillOpacity?: number;
  strokeWidth?: number;
  /** Marks the last value. */
  showDot?: boolean;
}

/** A small, still line for cards in long lists: plain paths, without the chart engine. It fills what `style` gives it. */
export const SvgSparkline = memo(function SvgSparkline({
  series,
  color,
  style,
  accessibilityLabel,
  fillOpacity = 0.24,
  strokeWidth = 2.5,
  showDot = false,
  width = SPARKLINE.width,
  height = SPARKLINE.height,
  maxPoints = SPARKLINE.maxPoints,
  padding = SPARKLINE.padding,
}: SvgSparklineProps) {
  // Ids count for the whole page, and a card's neighbours have sparklines, too.
  const gradientId = `svg-sparkline-fill-${useId().replace(/[^\w-]/g, '')}`;
  const { linePath, fillPath, lastPoint } = buildSvgSparklinePaths({
    series,
    width,
    height,
    maxPoints,
    padding,
  });
  if (!linePath) return null;
  return (
    <View
      accessible={accessibilityLabel !== undefined}
      accessibilityRole={accessibilityLabel === undefined ? undefined : 'image'}
      accessibilityLabel={accessibilityLabel}
      style={[{ width, height }, style]}
    >
      <Svg width="100%" height="100%" viewBox={`0 0 ${width} ${height}`} preserveAspectRatio="none">
        <Defs>
          <LinearGradient
            id={gradientId}
            gradientUnits="userSpaceOnUse"
            x1={0}
            y1={padding.top}
            x2={0}
            y2={height - padding.bottom}
          >
            <Stop offset="0" stopColor={color} stopOpacity={fillOpacity} />
            <Stop offset="0.58" stopColor={color} stopOpacity={fillOpacity * 0.32} />
            <Stop offset="1" stopColor={color} stopOpacity={0} />
          </LinearGradient>
        </Defs>
        <Path d={fillPath} fill={`url(#${gradientId})`} stroke="none" />
        <Path
          d={linePath}
          fill="none"
          stroke={color}
          strokeWidth={strokeWidth}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
        {showDot && lastPoint && (
          <>
            <Circle cx={lastPoint.x} cy={lastPoint.y} r={5.5} fill={color} fillOpacity={0.22} />
            <Circle cx={lastPoint.x} cy={lastPoint.y} r={3} fill={color} />
          </>
        )}
      </Svg>
    </View>
  );
});
