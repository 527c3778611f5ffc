import { type StyleProp, View, type ViewStyle } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { useUnistyles } from 'react-native-unistyles';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import type { RampProviderId } from '../catalog/rampTypes';

const INK = '#151515';

interface RampProviderMarkProps {
  provider: RampProviderId;
  size?: number;
  style?: StyleProp<ViewStyle>;
}

/** A provider's mark, drawn without the network. One that has none leaves its place empty. */
export function RampProviderMark({ provider, size = 28, style }: RampProviderMarkProps) {
  const side = responsiveSize(size);
  const Mark = MARKS[provider];
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[{ width: side, height: side, pointerEvents: 'none' }, style]}
    >
      {provider === 'moonpay' && <MoonPayMark size={size} color={INK} />}
      {Mark && <Mark size={side} />}
    </View>
  );
}

interface MoonPayMarkProps {
  size?: number;
  /** Default: the text colour. */
  color?: string;
  style?: StyleProp<ViewStyle>;
}

/** A large disc, and a small one at its upper right. */
export function MoonPayMark({ size = 30, color, style }: MoonPayMarkProps) {
  const { colors } = useUnistyles().theme;
  const height = responsiveSize(size);
  const disc = (share: number) => ({
    position: 'absolute' as const,
    width: share * height,
    height: share * height,
    borderRadius: (share * height) / 2,
    backgroundColor: color ?? colors.typography,
  });
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel="MoonPay"
      style={[{ width: 1.06 * height, height, pointerEvents: 'none' }, style]}
    >
      <View style={[disc(0.81), { left: 0, bottom: 0 }]} />
      <View style={[disc(0.3), { right: 0, top: 0 }]} />
    </View>
  );
}

interface MarkProps {
  /** In points as drawn. */
  size: number;
}

export function OnrampMark({ size }: MarkProps) {
  return (
    <Svg width={size} height={size} viewBox="0 0 32 32">
      <Path
        fill={INK}
        fillRule="evenodd"
        d="M16 2a14 14 0 1 0 0 28a14 14 0 1 0 0-28zM16 8l7 7h-4.5v8h-5v-8H9z"
      />
    </Svg>
  );
}

export function CoinbaseMark({ size }: MarkProps) {
  return (
    <Svg width={size} height={size} viewBox="0 0 40 40">
      <Path fill="#0052FF" d="M20 2a18 18 0 1 0 17.75 21H28.5a9 9 0 1 1 0-6h9.25A18 18 0 0 0 20 2z" />
    </Svg>
  );
}

export function TransakMark({ size }: MarkProps) {
  return (
    <Svg width={size} height={size} viewBox="0 0 256 256">
      <Circle cx={128} cy={128} r={128} fill="#1461DB" />
      <Path fill="#FFFFFF" d="M64 72h128v38h-45v82h-38v-82H64z" />
    </Svg>
  );
}

const MARKS: Partial<Record<RampProviderId, typeof OnrampMark>> = {
  coinbase: CoinbaseMark,
  transak: TransakMark,
  onramp: OnrampMark,
};

/** The others are known by their published logo only. */
export const hasProviderMark = (provider: RampProviderId): boolean =>
  provider === 'moonpay' || provider in MARKS;
