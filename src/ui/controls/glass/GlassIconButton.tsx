import { ActivityIndicator, type Insets, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { type IconFamily, NativeIcon } from '@/ui/controls/NativeIcon';
import { spokenState } from '@/ui/controls/spokenState';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { FeedbackPressable, usePressFeedback } from '@/ui/motion/pressFeedback';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';
import { GlassSurface } from './GlassSurface';

export interface GlassIconButtonProps {
  icon?: string;
  sf?: string;
  family?: IconFamily;
  /** Without it the button is disabled. */
  onPress?: () => void;
  accessibilityLabel?: string;
  size?: number;
  iconSize?: number;
  iconColor?: string;
  active?: boolean;
  disabled?: boolean;
  loading?: boolean;
  badgeLabel?: string | number;
  badgeDot?: boolean;
  style?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
  testID?: string;
  hitSlop?: Insets;
}

/** A round icon button on glass, for headers and toolbars. */
export function GlassIconButton({
  icon,
  sf,
  family,
  onPress,
  accessibilityLabel,
  size = 40,
  iconSize = 20,
  iconColor,
  active = false,
  disabled = false,
  loading = false,
  badgeLabel,
  badgeDot = false,
  style,
  contentStyle,
  testID,
  hitSlop = { top: 10, bottom: 10, left: 8, right: 8 },
}: GlassIconButtonProps) {
  const { theme } = useUnistyles();
  const { colors } = theme;
  const isDisabled = disabled || loading || !onPress;
  const stateColor = isDisabled ? colors.tertiaryText : active ? colors.primary : colors.secondaryText;
  const badge = badgeText(badgeLabel);
  const press = usePressFeedback({ disabled: isDisabled });

  return (
    <GlassSurface
      testID={testID}
      intensity={54}
      tintColor={colors.glassSurface}
      fallbackColor={colors.glassSurfaceStrong}
      reduceTransparencyFallbackColor={colors.container}
      isInteractive={!isDisabled}
      // A clipping view only passes on the touches beside it that it expects itself.
      hitSlop={hitSlop}
      style={[
        styles.rim,
        styles.circle(responsiveSize(size)),
        active && styles.activeRim,
        isDisabled && styles.disabled,
        style,
      ]}
    >
      <FeedbackPressable
        {...press.handlers}
        {...spokenState({ disabled: isDisabled, selected: active, busy: loading })}
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        disabled={isDisabled}
        onPress={onPress}
        hitSlop={hitSlop}
        style={[styles.content, contentStyle, press.style]}
      >
        {loading ? (
          <ActivityIndicator size="small" color={colors.primary} />
        ) : (
          <NativeIcon
            sf={sf}
            name={icon}
            family={family}
            size={responsiveSize(iconSize)}
            weight={active ? 'semibold' : 'regular'}
            color={iconColor ?? stateColor}
          />
        )}
      </FeedbackPressable>
      {(badgeDot || badge !== '') && (
        <View style={[styles.badge, badgeDot && styles.dot]}>
          {badge !== '' && (
            <Text variant="small" color="white" fontWeight="bold" lineHeight={13} allowFontScaling={false}>
              {badge}
            </Text>
          )}
        </View>
      )}
    </GlassSurface>
  );
}

/** Counts above nine do not fit a badge. */
function badgeText(label: string | number | undefined): string {
  if (typeof label === 'number') return label > 9 ? '9+' : String(label);
  return label ?? '';
}

const styles = StyleSheet.create((theme) => ({
  rim: { borderWidth: 1, borderColor: theme.colors.glassBorder, overflow: 'hidden' },
  circle: (diameter: number) => ({ width: diameter, height: diameter, borderRadius: diameter / 2 }),
  activeRim: { borderColor: withAlpha(theme.colors.primary, 0x30 / 255) },
  disabled: { borderColor: theme.colors.glassBorder, backgroundColor: theme.colors.glassInset },
  content: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  badge: {
    position: 'absolute',
    pointerEvents: 'none',
    top: responsiveSize(4),
    right: responsiveSize(4),
    height: responsiveSize(15),
    minWidth: responsiveSize(15),
    paddingHorizontal: responsiveSize(3),
    borderRadius: responsiveSize(8),
    borderWidth: 1,
    borderColor: theme.colors.glassHighlight,
    backgroundColor: theme.colors.down,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dot: {
    width: responsiveSize(9),
    height: responsiveSize(9),
    minWidth: responsiveSize(9),
    paddingHorizontal: 0,
    borderRadius: responsiveSize(5),
    backgroundColor: theme.colors.primary,
  },
}));
