import Svg, { Circle, Path } from 'react-native-svg';
import { darkTheme } from '@/ui/theme/theme';

/** Its ground is dark in both themes. */
const { brandLime, brandCanvas } = darkTheme.colors;

/** The picture of the reward: a coin with the dollar's sign. */
export function CashbackArtwork({ size }: { size: number }) {
  return (
    <Svg width={size} height={size} viewBox="5 5 55 55" aria-hidden>
      <Circle cx={35} cy={35} r={22} fill={brandLime} opacity={0.35} />
      <Circle cx={30} cy={30} r={22} fill={brandLime} />
      <Circle cx={30} cy={30} r={17} fill="none" stroke={brandCanvas} strokeWidth={1.5} opacity={0.5} />
      <Path
        d="M30 18.5v23M36 24.5c-1.2-1.9-3.3-2.8-6-2.8-3.4 0-5.8 1.6-5.8 4.1 0 5.9 12 2.5 12 8.6 0 2.6-2.5 4.2-6.2 4.2-3 0-5.4-1.1-6.6-3.1"
        fill="none"
        stroke={brandCanvas}
        strokeWidth={3}
        strokeLinecap="round"
      />
    </Svg>
  );
}
