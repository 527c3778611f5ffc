import appIcon from '@assets/images/icon.png';
import { Image, type ImageStyle, type StyleProp, View, type ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { isDarkTheme, SemanticColors } from '@/ui/theme/theme';
import { NuvraMark } from './NuvraMark';

/** Boxes in points. */
export const LOGO_SIZES = {
  xs: { width: 30, height: 22 },
  sm: { width: 60, height: 33 },
  md: { width: 80, height: 44 },
  lg: { width: 160, height: 58 },
  xl: { width: 220, height: 80 },
  xxl: { width: 280, height: 102 },
} as const;

export type LogoSize = keyof typeof LOGO_SIZES | number;

/** The word and the mark stand side by side on a grid of 74 by 32 units. */
const GRID = { width: 74, height: 32, word: { width: 46, height: 28 }, mark: { width: 28, height: 32 } };

export function getLogoSize(size: LogoSize): { width: number; height: number } {
  if (typeof size !== 'number') return LOGO_SIZES[size];
  return { width: size, height: (size * GRID.height) / GRID.width };
}

export interface NuvraLogoProps {
  /** A named box, or a width in points. */
  size?: LogoSize;
  /** Word and mark, or the app's icon alone. */
  variant?: 'full' | 'icon';
  /** The ground it stands on; "auto" follows the app. */
  theme?: 'auto' | 'light' | 'dark';
  style?: StyleProp<ViewStyle>;
  imageStyle?: StyleProp<ImageStyle>;
  accessibilityLabel?: string;
  testID?: string;
  onLoad?: () => void;
  onError?: () => void;
}

/** The brand's logo. */
export function NuvraLogo({
  size = 'md',
  variant = 'full',
  theme: ground = 'auto',
  style,
  imageStyle,
  accessibilityLabel = 'Nuvra',
  testID = 'nuvra-logo',
  onLoad,
  onError,
}: NuvraLogoProps) {
  const { theme } = useUnistyles();
  const box = getLogoSize(size);
  const unit = Math.min(box.width, (box.height * GRID.width) / GRID.height) / GRID.width;
  const isDark = ground === 'auto' ? isDarkTheme(theme) : ground === 'dark';
  const tint =
    ground === 'auto' ? theme.colors.typography : SemanticColors[isDark ? 'dark' : 'light'].text.primary;
  return (
    <View
      accessible
      role="img"
      aria-label={accessibilityLabel}
      style={[nuvraLogoStyleSheet.container, box, style]}
      testID={testID}
    >
      {variant === 'icon' ? (
        <Image
          source={appIcon}
          resizeMode="contain"
          style={[box, imageStyle]}
          onLoad={onLoad}
          onError={onError}
        />
      ) : (
        <View style={nuvraLogoStyleSheet.lockup} aria-hidden onLayout={onLoad}>
          <View style={imageStyle as StyleProp<ViewStyle>}>
            <Wordmark unit={unit} color={tint} />
          </View>
          <NuvraMark
            size={GRID.mark.width * unit}
            height={GRID.mark.height * unit}
            viewBox="6 3 50 57.15"
            color={isDark ? theme.colors.brandLime : tint}
          />
        </View>
      )}
    </View>
  );
}

/** The name in strokes of the mark's own kind. */
function Wordmark({ unit, color }: { unit: number; color: string }) {
  const { width, height } = GRID.word;
  return (
    <Svg width={width * unit} height={height * unit} viewBox={`0 0 ${width} ${height}`} fill="none">
      <Path
        d={[
          'M2 18.6V10M2 12.9a2.9 2.9 0 0 1 5.8 0V18.6',
          'M11.9 10V15.7a2.9 2.9 0 0 0 5.8 0V10M17.7 15.7V18.6',
          'M21.5 10L24.9 18.6L28.3 10',
          'M32.1 18.6V10M32.1 12.9a2.9 2.9 0 0 1 2.9-2.9',
          'M43.9 12.9a2.9 2.9 0 0 0-5.8 0V15.7a2.9 2.9 0 0 0 5.8 0M43.9 10V18.6',
        ].join('')}
        stroke={color}
        strokeWidth={2.3}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}

export const nuvraLogoStyleSheet = StyleSheet.create({
  container: { alignItems: 'center', justifyContent: 'center' },
  lockup: { flexDirection: 'row', alignItems: 'center' },
});
