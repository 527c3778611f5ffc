import Svg, { Circle, Defs, G, Path, RadialGradient, Stop, Text as SvgText } from 'react-native-svg';
import { useUnistyles } from 'react-native-unistyles';
import { useTranslation } from '@/ui/language';
import { rimLights, WHEEL_ACCENT, WHEEL_GROUND, WHEEL_RADIUS, wheelSegments } from './wheelGeometry';

const CANVAS = {
  width: '100%',
  height: '100%',
  viewBox: `0 0 ${2 * WHEEL_RADIUS} ${2 * WHEEL_RADIUS}`,
} as const;
const LABEL_SIZE = 10;

/** The part that turns: segments, their labels, and a glow over them. */
export function WheelFace() {
  const { t } = useTranslation();
  const { fonts } = useUnistyles().theme;
  const winLabel = t('you.surpriseBonus.wheel.winLabel', 'BONUS');
  const loseLabel = t('you.surpriseBonus.wheel.loseLabel', 'NEXT TIME');
  return (
    <Svg {...CANVAS}>
      <Defs>
        <RadialGradient id="surprise-bonus-glow" cx="50%" cy="50%" r="50%">
          <Stop offset="0%" stopColor="#FFFFFF" stopOpacity={0.1} />
          <Stop offset="100%" stopColor="#000000" stopOpacity={0.2} />
        </RadialGradient>
      </Defs>
      {wheelSegments.map(({ segment, isWin, color, path, label }) => (
        <G key={segment}>
          <Path d={path} fill={color} stroke="#000000" strokeOpacity={0.2} strokeWidth={1} />
          <SvgText
            x={label.x}
            y={label.y + LABEL_SIZE / 3}
            transform={`rotate(${label.turn} ${label.x} ${label.y})`}
            textAnchor="middle"
            fontFamily={fonts.bold}
            fontSize={LABEL_SIZE}
            fontWeight="800"
            fill={isWin ? '#000000' : '#9CA3AF'}
            {...(isWin && { stroke: '#000000', strokeOpacity: 0.2, strokeWidth: 0.5 })}
          >
            {isWin ? winLabel : loseLabel}
          </SvgText>
        </G>
      ))}
      <Circle cx={WHEEL_RADIUS} cy={WHEEL_RADIUS} r={WHEEL_RADIUS} fill="url(#surprise-bonus-glow)" />
    </Svg>
  );
}

/** The lights around the rim, which stand still. */
export function WheelLights() {
  return (
    <Svg {...CANVAS}>
      {rimLights.map(({ light, x, y }) => (
        <Circle
          key={light}
          cx={x}
          cy={y}
          r={4}
          fill={light % 2 === 0 ? WHEEL_ACCENT : WHEEL_GROUND}
          stroke="#000000"
          strokeWidth={1}
        />
      ))}
    </Svg>
  );
}
