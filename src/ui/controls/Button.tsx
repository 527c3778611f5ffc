import { Children, type ReactNode } from 'react';
import {
  ActivityIndicator,
  type PressableProps,
  type StyleProp,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { haptics } from '@/ui/haptics';
import { FeedbackPressable, usePressFeedback } from '@/ui/motion/pressFeedback';
import { Text } from '@/ui/text/Text';
import {
  BUTTON_SIZES,
  type ButtonSize,
  type ButtonVariant,
  buttonStyleSheet,
  getButtonColors,
  getButtonGradientColors,
  getButtonTextStyle,
} from './buttonStyles';
import { type IconFamily, NativeIcon } from './NativeIcon';
import { spokenState } from './spokenState';

export { buttonStyleSheet, getButtonColors, getButtonGradientColors, getButtonTextStyle };

export interface ButtonIcon {
  name: string;
  family?: IconFamily;
  size?: number;
  color?: string;
}

export interface ButtonProps extends Omit<PressableProps, 'children' | 'style' | 'disabled'> {
  variant?: ButtonVariant;
  size?: ButtonSize;
  /** The label. Anything but text is placed as it is; without children the icon stands alone and needs a spoken label. */
  children?: ReactNode;
  disabled?: boolean;
  /** The action is running: a spinner stands before the label and presses are not taken. */
  loading?: boolean;
  /** Soft fill with the accent as the label's colour, for the quieter one of two paired actions. */
  tinted?: boolean;
  /** Sets a button off from its ground by a soft shadow or a fine line; dense rows pass false. */
  elevated?: boolean;
  textColor?: string;
  textStyle?: StyleProp<TextStyle>;
  boldText?: boolean;
  leftIcon?: ButtonIcon;
  rightIcon?: ButtonIcon;
  hapticFeedback?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The kit's button for every action with a label. */
export function Button({
  variant = 'primary',
  size = 'medium',
  children,
  disabled = false,
  loading = false,
  tinted = false,
  elevated = true,
  textColor,
  textStyle,
  boldText = false,
  leftIcon,
  rightIcon,
  hapticFeedback = false,
  style,
  onPress,
  onPressIn,
  onPressOut,
  accessibilityRole = 'button',
  accessibilityState,
  ...rest
}: ButtonProps) {
  const { theme } = useUnistyles();
  const blocked = disabled || loading;
  const press = usePressFeedback({ disabled: blocked, onPressIn, onPressOut });
  const measures = BUTTON_SIZES[size];
  const labelColor =
    (!disabled && textColor) || getButtonColors(variant, theme, { tinted, disabled }).foreground;
  const [fill] = getButtonGradientColors(variant, theme, disabled, tinted);
  const raised = elevated && !disabled && !tinted && raisedVariants.has(variant);

  const icon = (side: ButtonIcon | undefined) =>
    side && (
      <View style={buttonStyleSheet.icon}>
        <NativeIcon
          name={side.name}
          family={side.family}
          size={side.size ?? measures.iconSize}
          color={side.color ?? labelColor}
        />
      </View>
    );

  return (
    <FeedbackPressable
      {...rest}
      {...spokenState({ ...accessibilityState, disabled: blocked, busy: loading }, undefined, {
        accessibilityRole,
      })}
      accessibilityRole={accessibilityRole}
      disabled={blocked}
      onPress={(event) => {
        if (hapticFeedback) haptics.press();
        onPress?.(event);
      }}
      {...press.handlers}
      style={[
        buttonStyleSheet.container,
        styles.sized(measures.height, measures.padding),
        size === 'full' && styles.full,
        variant === 'quote' && buttonStyleSheet.quote,
        raised && [styles.raised, { backgroundColor: fill }],
        elevated && outlinedVariants.has(variant) && styles.outlined,
        style,
        press.style,
      ]}
    >
      <View style={[buttonStyleSheet.gradient, { backgroundColor: fill }]} />
      {loading ? <ActivityIndicator size={measures.iconSize} color={labelColor} /> : icon(leftIcon)}
      {isText(children) ? (
        <Text
          style={[
            buttonStyleSheet.label,
            getButtonTextStyle(variant, size, theme, tinted, disabled),
            boldText && { fontFamily: theme.fonts.bold },
            variant === 'quote' && buttonStyleSheet.quoteLabel,
            { color: labelColor },
            textStyle,
          ]}
        >
          {children}
        </Text>
      ) : (
        children
      )}
      {icon(rightIcon)}
    </FeedbackPressable>
  );
}

const raisedVariants = new Set<ButtonVariant>(['primary', 'success', 'danger']);
/** Their fills lie close to the page's colours, so a fine line marks their edge. */
const outlinedVariants = new Set<ButtonVariant>(['secondary', 'quote']);

function isText(children: ReactNode): boolean {
  const parts = Children.toArray(children);
  return parts.length > 0 && parts.every((part) => typeof part === 'string' || typeof part === 'number');
}

const styles = StyleSheet.create((theme) => ({
  /** A least height, so that a label in the system's largest type still fits. */
  sized: (height: number, padding: number) => ({
    minHeight: height,
    paddingHorizontal: padding,
    paddingVertical: theme.spacing.sm,
  }),
  full: { alignSelf: 'stretch' },
  outlined: { borderWidth: theme.border.width, borderColor: theme.border.color },
  raised: {
    shadowColor: theme.colors.shadow,
    ...theme.depth.raised,
  },
}));
