import type { ReactNode } from 'react';
import { Pressable, type PressableProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GlassSurface } from '@/ui/controls/glass/GlassSurface';
import { isDarkTheme } from '@/ui/theme/theme';

interface EdgeSurfaceProps extends Omit<PressableProps, 'style' | 'children'> {
  intensity: number;
  /** Its size and its corners. */
  style: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A button of the edge menu: glass in the dark theme, plain in the light one. */
export function EdgeSurface({ intensity, style, contentStyle, children, ...button }: EdgeSurfaceProps) {
  const { theme } = useUnistyles();
  const pressable = (
    <Pressable accessibilityRole="button" {...button} style={[styles.content, contentStyle]}>
      {({ pressed }) => (
        <>
          {children}
          {pressed && <View style={styles.pressed} />}
        </>
      )}
    </Pressable>
  );
  if (!isDarkTheme(theme)) {
    return (
      <View hitSlop={button.hitSlop} style={[styles.rim, styles.light, style]}>
        {pressable}
      </View>
    );
  }
  return (
    <GlassSurface
      isInteractive
      intensity={intensity}
      tintColor={theme.colors.glassSurfaceStrong}
      fallbackColor={theme.colors.cardBackground}
      reduceTransparencyFallbackColor={theme.colors.surface2}
      hitSlop={button.hitSlop}
      style={[styles.rim, style]}
    >
      {pressable}
    </GlassSurface>
  );
}

const styles = StyleSheet.create((theme) => ({
  rim: { overflow: 'hidden', borderWidth: 1, borderColor: theme.colors.glassBorder },
  light: { backgroundColor: theme.colors.container, ...theme.depth.raised },
  content: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  pressed: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    backgroundColor: theme.colors.border,
    pointerEvents: 'none',
  },
}));
