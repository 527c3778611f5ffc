import { BlurView, type BlurViewProps } from 'expo-blur';
import { GlassContainer, GlassView, type GlassViewProps, isLiquidGlassAvailable } from 'expo-glass-effect';
import { type StyleProp, View, type ViewProps, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getBlurTint, isDarkTheme } from '@/ui/theme/theme';
import { useNativeGlassEnabled, useReduceTransparencyEnabled } from './glassAvailability';

export { useNativeGlassEnabled, useReduceTransparencyEnabled };

interface GlassMaterial {
  /** Of the platform's own glass. */
  glassEffectStyle?: 'regular' | 'clear';
  tintColor?: string;
  isInteractive?: boolean;
  colorScheme?: GlassViewProps['colorScheme'];
  /** The solid colour where there is neither glass nor blur, and the colour under a blur. */
  fallbackColor?: string;
}

interface GlassBlur {
  /** Strength of the blur. */
  intensity?: number;
  tint?: BlurViewProps['tint'];
  /** Android blurs nothing unless a method is named. */
  androidBlurMethod?: BlurViewProps['blurMethod'];
  /** The solid colour for people who asked the system for less transparency. */
  reduceTransparencyFallbackColor?: string;
}

export interface GlassSurfaceProps extends ViewProps, GlassMaterial, GlassBlur {}

/** A frosted panel: the platform's glass, a blur, or a solid panel, whichever the device and its owner allow. */
export function GlassSurface({
  intensity = 42,
  tint,
  tintColor,
  glassEffectStyle = 'regular',
  isInteractive = false,
  colorScheme,
  fallbackColor,
  androidBlurMethod = 'none',
  reduceTransparencyFallbackColor,
  style,
  ...rest
}: GlassSurfaceProps) {
  const { theme } = useUnistyles();
  const isTransparencyReduced = useReduceTransparencyEnabled();
  const isDark = isDarkTheme(theme);
  const solid = fallbackColor ?? (isDark ? theme.colors.cardBackground : theme.colors.glassSurface);

  if (isTransparencyReduced) {
    const backgroundColor = reduceTransparencyFallbackColor ?? theme.colors.container;
    return <View {...rest} style={[{ backgroundColor }, style]} />;
  }
  if (isLiquidGlassAvailable()) {
    return (
      <GlassView
        {...rest}
        glassEffectStyle={glassEffectStyle}
        tintColor={tintColor ?? theme.colors.glassEffectTint}
        isInteractive={isInteractive}
        colorScheme={colorScheme ?? (isDark ? 'dark' : 'light')}
        style={[styles.clipped, style]}
      />
    );
  }
  if (androidBlurMethod === 'none') {
    return <View {...rest} style={[{ backgroundColor: solid }, style]} />;
  }
  return (
    <BlurView
      {...rest}
      intensity={intensity}
      tint={tint ?? getBlurTint(theme)}
      blurMethod={androidBlurMethod}
      style={[styles.clipped, { backgroundColor: solid }, style]}
    />
  );
}

interface GlassGroupProps extends ViewProps {
  /** Members closer than this flow into each other, where the platform's glass can. */
  spacing?: number;
}

export function GlassGroup({ spacing, ...rest }: GlassGroupProps) {
  const isGlassAvailable = useNativeGlassEnabled();
  return isGlassAvailable ? <GlassContainer {...rest} spacing={spacing} /> : <View {...rest} />;
}

interface GlassLensProps extends Omit<ViewProps, 'style'>, GlassMaterial, GlassBlur {
  style?: StyleProp<AnimatedStyle<StyleProp<ViewStyle>>>;
}

/** A glass panel whose style may hold animated values. Without the platform's glass it is clear, or its `fallbackColor`. */
export function GlassLens({
  glassEffectStyle = 'clear',
  isInteractive = true,
  tintColor,
  colorScheme,
  fallbackColor = 'transparent',
  intensity: _intensity,
  tint: _tint,
  androidBlurMethod: _method,
  reduceTransparencyFallbackColor: _solid,
  style,
  ...rest
}: GlassLensProps) {
  const { theme } = useUnistyles();
  const isGlassAvailable = useNativeGlassEnabled();
  if (!isGlassAvailable) {
    return <Animated.View {...rest} style={[{ backgroundColor: fallbackColor }, style]} />;
  }
  return (
    <AnimatedGlassView
      {...rest}
      glassEffectStyle={glassEffectStyle}
      isInteractive={isInteractive}
      tintColor={tintColor ?? theme.colors.glassEffectTint}
      colorScheme={colorScheme ?? (isDarkTheme(theme) ? 'dark' : 'light')}
      style={style}
    />
  );
}

const AnimatedGlassView = Animated.createAnimatedComponent(GlassView);

const styles = StyleSheet.create({ clipped: { overflow: 'hidden' } });
