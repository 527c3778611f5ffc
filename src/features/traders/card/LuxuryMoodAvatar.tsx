import { useId } from 'react';
import { View } from 'react-native';
import Svg, { Circle, Defs, LinearGradient, Path, Stop } from 'react-native-svg';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { getWalletAvatarPalette } from './walletCard';

const SIZE = responsiveSize(44);

/** On a ground of 48 by 48: up for those who win, down for those who lose. */
const MOUTHS: Readonly<Partial<Record<string, string>>> = {
  winner: 'M 16 28 Q 24 36 32 28',
  loser: 'M 17 33 Q 24 26 31 33',
};

/** A face for a wallet, which has no picture of its own. It is decoration: the badge says the same in words. */
export function LuxuryMoodAvatar({ label }: { label: string | undefined }) {
  // Ids count for the whole page, and a card's neighbours have faces, too.
  const gradientId = `mood-avatar-${useId().replace(/[^\w-]/g, '')}`;
  const { id, outerA, outerB, face, stroke, feature, blush } = getWalletAvatarPalette(label);
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants">
      <Svg width={SIZE} height={SIZE} viewBox="0 0 48 48">
        <Defs>
          <LinearGradient id={gradientId} x1="0" y1="0" x2="1" y2="1">
            <Stop offset="0" stopColor={outerA} />
            <Stop offset="1" stopColor={outerB} />
          </LinearGradient>
        </Defs>
        <Circle cx={24} cy={24} r={24} fill={`url(#${gradientId})`} />
        <Circle cx={24} cy={24} r={18.5} fill={face} stroke={stroke} strokeWidth={1} />
        <Circle cx={13.5} cy={27} r={2.5} fill={blush} fillOpacity={0.7} />
        <Circle cx={34.5} cy={27} r={2.5} fill={blush} fillOpacity={0.7} />
        <Circle cx={18} cy={21} r={2} fill={feature} />
        <Circle cx={30} cy={21} r={2} fill={feature} />
        <Path
          d={MOUTHS[id] ?? 'M 17 30.5 L 31 30.5'}
          fill="none"
          stroke={feature}
          strokeWidth={2.2}
          strokeLinecap="round"
        />
      </Svg>
    </View>
  );
}
