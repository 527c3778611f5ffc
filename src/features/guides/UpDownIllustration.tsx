import Svg, { Circle, Line, Path, Rect } from 'react-native-svg';
import { useUnistyles } from 'react-native-unistyles';

/** A price that wanders about the line it has to beat, and ends above it. */
export function UpDownIllustration() {
  const { colors } = useUnistyles().theme;
  const stroke = { fill: 'none', strokeWidth: 3, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;
  return (
    <Svg width="100%" height="100%" viewBox="0 0 300 180">
      <Rect width={300} height={86} rx={20} fill={colors.up} opacity={0.12} />
      <Rect y={94} width={300} height={86} rx={20} fill={colors.down} opacity={0.12} />
      <Line
        x1={20}
        x2={280}
        y1={90}
        y2={90}
        stroke={colors.secondaryText}
        strokeWidth={1.5}
        strokeDasharray="4 6"
      />
      <Path
        d="M20 90C38 90 42 62 58 64S80 130 102 128S126 84 144 90S164 108 178 84S204 44 222 43"
        stroke={colors.typography}
        {...stroke}
      />
      <Circle cx={20} cy={90} r={4} fill={colors.typography} />
      <Circle cx={222} cy={43} r={13} fill={colors.up} opacity={0.25} />
      <Circle cx={222} cy={43} r={6} fill={colors.up} />
      <Path d="M268 56V30M257 41l11-11 11 11" stroke={colors.up} {...stroke} />
      <Path d="M268 124v26M257 139l11 11 11-11" stroke={colors.down} {...stroke} />
    </Svg>
  );
}
