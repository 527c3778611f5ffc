import polymarketLogo from '@assets/images/chains/polymarket.png';
import appIcon from '@assets/images/icon.png';
import { Image, type ImageSourcePropType, View } from 'react-native';

interface LogoProps {
  size: number;
}

/** The name stands beside it. */
export const PolymarketLogo = ({ size }: LogoProps) => <Logo source={polymarketLogo} size={size} />;

export const NuvraLogoMark = ({ size }: LogoProps) => <Logo source={appIcon} size={size} label="Nuvra" />;

function Logo({ source, size, label }: LogoProps & { source: ImageSourcePropType; label?: string }) {
  return (
    <View
      accessible={label !== undefined}
      accessibilityRole={label ? 'image' : undefined}
      accessibilityLabel={label}
      aria-hidden={label === undefined}
      accessibilityIgnoresInvertColors
      style={{ width: size, height: size, borderRadius: Math.round(size * 0.26), overflow: 'hidden' }}
    >
      <Image source={source} resizeMode="cover" style={filling} />
    </View>
  );
}

const filling = { width: '100%', height: '100%' } as const;
