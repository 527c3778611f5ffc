import type { ReactNode } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { GlassSurface } from '@/ui/controls/glass/GlassSurface';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { numberKeyboardStyles as styles } from './numberKeyboardStyles';

export interface KeyboardHeaderAction {
  label?: string;
  /** A MaterialCommunityIcons name. */
  icon?: string;
  variant?: 'ghost' | 'softPrimary';
  onPress: () => void;
}

export interface KeyboardPreset {
  /** Also tells the presets of a row apart. */
  label: string;
  /** Without it the preset is disabled. */
  onPress?: () => void;
  disabled?: boolean;
}

export interface KeyboardAccessoryItem {
  key: string;
  content: ReactNode;
  onPress?: () => void;
  disabled?: boolean;
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
}

/** What all the keyboard's extra buttons share. */
interface KeyboardLook {
  disabled: boolean;
  compact: boolean;
  immersive: boolean;
}

export function HeaderAction({
  action,
  slot,
  disabled,
  compact,
  immersive,
}: KeyboardLook & { action?: KeyboardHeaderAction; slot: 'left' | 'right' }) {
  const { colors } = useUnistyles().theme;
  // An empty slot keeps its width, so that the row stays balanced.
  if (!action) return <View style={[styles.headerSlot, compact && styles.headerSlotCompact]} />;
  const { label, icon, variant, onPress } = action;
  const isSoftPrimary = variant === 'softPrimary' && icon !== undefined;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label || icon || `${slot} action`}
      disabled={disabled}
      onPress={onPress}
      style={[
        styles.headerButton,
        label && icon ? styles.headerButtonWide : undefined,
        compact && styles.headerButtonCompact,
        variant === 'ghost' && styles.headerGhost,
        variant === 'softPrimary' && styles.headerSoftPrimary,
        immersive && styles.immersive,
      ]}
    >
      {icon && (
        <NativeIcon
          family="MaterialCommunityIcons"
          name={icon}
          size={responsiveSize(label ? 17 : 20)}
          color={variant === 'softPrimary' ? colors.primary : colors.secondaryText}
        />
      )}
      {label ? (
        <Text variant="bodySmall" fontWeight="semiBold" color={isSoftPrimary ? 'primary' : 'secondary'}>
          {label}
        </Text>
      ) : null}
    </MotionPressable>
  );
}

export function PresetButton({
  preset,
  isInColumn,
  liquidGlass,
  disabled,
  compact,
  immersive,
  onPress,
  style,
  textStyle,
}: KeyboardLook & {
  preset: KeyboardPreset;
  isInColumn: boolean;
  liquidGlass: boolean;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={preset.label}
      disabled={disabled || preset.disabled === true || !preset.onPress}
      onPress={onPress}
      style={[
        styles.presetButton,
        isInColumn ? styles.presetInColumn : styles.presetInRow,
        compact && styles.presetCompact,
        immersive && styles.immersive,
        liquidGlass && styles.presetGlass,
        style,
      ]}
    >
      {liquidGlass && (
        <GlassSurface
          intensity={44}
          tintColor={colors.glassSurface}
          fallbackColor={colors.glassSurface}
          reduceTransparencyFallbackColor={colors.container}
          isInteractive
          style={styles.presetGlassGround}
        />
      )}
      <Text
        variant="bodySmall"
        fontWeight="semiBold"
        color={immersive ? 'primary' : 'neon'}
        numberOfLines={1}
        style={textStyle}
      >
        {preset.label}
      </Text>
    </MotionPressable>
  );
}

export function AccessoryItem({
  item,
  disabled,
  compact,
  immersive,
  onPress,
}: KeyboardLook & { item: KeyboardAccessoryItem; onPress: () => void }) {
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={item.accessibilityLabel}
      disabled={disabled || item.disabled === true || !item.onPress}
      onPress={onPress}
      style={[
        styles.accessory,
        compact && styles.accessoryCompact,
        immersive && styles.immersive,
        item.style,
      ]}
    >
      <View style={item.contentStyle}>{item.content}</View>
    </MotionPressable>
  );
}
