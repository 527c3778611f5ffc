import { type ReactNode, useDeferredValue } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { responsiveBreakpoints } from '@/ui/layout/responsiveLayout';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { AmountSlider, type AmountSliderProps } from './AmountSlider';
import { NUMBER_KEYS, readPastedAmount, typeAmountKey } from './amountKeys';
import {
  AccessoryItem,
  HeaderAction,
  type KeyboardAccessoryItem,
  type KeyboardHeaderAction,
  type KeyboardPreset,
  PresetButton,
} from './NumberKeyboardActions';
import { NumberKeyboardGap, NumberKeyboardKey } from './NumberKeyboardKey';
import { numberKeyboardStyles as styles } from './numberKeyboardStyles';
import { PresetRow } from './PresetRow';
import { usePhysicalKeys } from './physicalKeys';
import { type SwipeActionConfig, SwipeActionSlider } from './SwipeActionSlider';
import { useKeyboardSlide } from './useKeyboardSlide';

export { AmountSlider, NumberKeyboardKey };

/** The room a screen reserves for the keyboard, without and with a footer. */
export const NUMBER_KEYBOARD_HEIGHT = 328;
export const NUMBER_KEYBOARD_HEIGHT_WITH_FOOTER = 420;

export interface NumberKeyboardProps {
  /** The amount text, which the owner holds. */
  value?: string;
  /**
   * Receives the text after every accepted key, after a deletion and after a paste. An owner applies either this or
   * the two reports below, never both: they tell of the same key. Limits are the owner's, who simply does not take
   * the text over.
   */
  onChange?: (text: string) => void;
  /** Called after `onChange` with every accepted key: a digit or ".". */
  onKeyPress?: (key: string) => void;
  onDelete?: () => void;
  disabled?: boolean;
  /** Of presets and accessory items. */
  hapticFeedback?: boolean;
  /** False takes the "." away, for amounts in whole units. */
  allowsDecimals?: boolean;

  leftAction?: KeyboardHeaderAction;
  rightAction?: KeyboardHeaderAction;
  /** A button that puts the keyboard away. It takes the left place in the header when that is free. */
  showDismissControl?: boolean;
  onClose?: () => void;
  /** Called by the dismiss control when there is no `onClose`. */
  onDismiss?: () => void;

  /** Quick amounts, in a row above the keys or in a column beside them. */
  presets?: readonly KeyboardPreset[];
  presetLayout?: 'row' | 'column';
  presetContainerStyle?: StyleProp<ViewStyle>;
  presetButtonStyle?: StyleProp<ViewStyle>;
  presetTextStyle?: StyleProp<TextStyle>;
  /** Presets on frosted glass. */
  liquidGlass?: boolean;
  /** More buttons at the right of the keys. */
  accessoryItems?: readonly KeyboardAccessoryItem[];
  /** Draws an `AmountSlider` above the keys. */
  amountSlider?: AmountSliderProps;

  /** The slide that confirms, under the keys. */
  swipeAction?: SwipeActionConfig;
  /** A footer of the owner's own; wins over `swipeAction`. */
  footerContent?: ReactNode;
  footerActionContainerStyle?: StyleProp<ViewStyle>;

  /** For keyboards on a picture or a strong colour. */
  immersive?: boolean;
  keyStyle?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  /** "inline" is part of the screen's layout, "overlay" slides in over it. */
  dockMode?: 'inline' | 'overlay';
  visible?: boolean;
  /** Keeps the bottom inset free. */
  useSafeArea?: boolean;
}

/** The app's own keyboard for amounts. It owns no amount: it reports keys, and its owner passes the text back in. */
export function NumberKeyboard({
  value = '',
  onChange,
  onKeyPress,
  onDelete,
  disabled = false,
  hapticFeedback = true,
  allowsDecimals = true,
  leftAction,
  rightAction,
  showDismissControl = false,
  onClose,
  onDismiss,
  presets = [],
  presetLayout = 'row',
  presetContainerStyle,
  presetButtonStyle,
  presetTextStyle,
  liquidGlass = false,
  accessoryItems = [],
  amountSlider,
  swipeAction,
  footerContent,
  footerActionContainerStyle,
  immersive = false,
  keyStyle,
  containerStyle,
  dockMode = 'inline',
  visible = true,
  useSafeArea = false,
}: NumberKeyboardProps) {
  const { t } = useTranslation();
  const isOverlay = dockMode === 'overlay';
  const slide = useKeyboardSlide(isOverlay, visible);
  const compact = useAppDimensions().height < responsiveBreakpoints.compactHeight;
  const bottomInset = useBottomSafeArea();
  // Twelve buttons would hold up the screen that opens with them: their places come first.
  const hasKeys = useDeferredValue(true, false);

  const pressKey = (key: string) => {
    if (disabled) return;
    if (key === 'back' || key === 'delete') {
      onChange?.(value.slice(0, -1));
      onDelete?.();
      return;
    }
    if (key === '.' && !allowsDecimals) return;
    const next = typeAmountKey(value, key);
    if (next === undefined) return;
    onChange?.(next);
    onKeyPress?.(key);
  };
  usePhysicalKeys({
    isListening: visible && !disabled,
    onKey: pressKey,
    onPaste: (text) => {
      const amount = readPastedAmount(text);
      if (amount !== undefined && (allowsDecimals || !amount.includes('.'))) onChange?.(amount);
    },
  });
  const withTap = (action: (() => void) | undefined) => () => {
    if (hapticFeedback) haptics.tap();
    action?.();
  };

  if (slide.isAway) return null;

  const look = { disabled, compact, immersive };
  const dismiss = onClose ?? onDismiss;
  const dismissAction: KeyboardHeaderAction | undefined =
    showDismissControl && dismiss
      ? { label: t('numberKeyboard.done', 'Done'), icon: 'chevron-down', variant: 'ghost', onPress: dismiss }
      : undefined;
  const left = leftAction ?? dismissAction;
  const right = rightAction ?? (leftAction ? dismissAction : undefined);
  const isColumn = presetLayout === 'column';
  const presetButtons = presets.map((preset) => (
    <PresetButton
      key={preset.label}
      {...look}
      preset={preset}
      isInColumn={isColumn}
      liquidGlass={liquidGlass}
      onPress={withTap(preset.onPress)}
      style={presetButtonStyle}
      textStyle={presetTextStyle}
    />
  ));
  const footer =
    footerContent ?? (swipeAction && <SwipeActionSlider action={swipeAction} useSafeArea={false} />);

  return (
    <Animated.View
      testID="number-keyboard"
      onLayout={isOverlay ? slide.onLayout : undefined}
      style={[
        styles.container,
        isOverlay && styles.overlay,
        useSafeArea && bottomInset > 0 && { paddingBottom: bottomInset },
        containerStyle,
        isOverlay && slide.style,
        { pointerEvents: visible ? 'auto' : 'none' },
      ]}
    >
      {(left || right) && (
        <View style={styles.header}>
          <HeaderAction {...look} action={left} slot="left" />
          <HeaderAction {...look} action={right} slot="right" />
        </View>
      )}
      {!isColumn && presets.length > 0 && <PresetRow style={presetContainerStyle}>{presetButtons}</PresetRow>}
      {amountSlider && <AmountSlider {...amountSlider} disabled={disabled || amountSlider.disabled} />}
      <View style={styles.body}>
        <View style={styles.grid}>
          {keyRows.map((row) => (
            <View key={row[0]} style={styles.gridRow}>
              {row.map((key) =>
                !hasKeys || (key === '.' && !allowsDecimals) ? (
                  <NumberKeyboardGap key={key} compact={compact} />
                ) : (
                  <NumberKeyboardKey
                    key={key}
                    value={key}
                    disabled={disabled}
                    compact={compact}
                    onPress={pressKey}
                    style={keyStyle}
                    testID={`number-keyboard.${key}`}
                  />
                ),
              )}
            </View>
          ))}
        </View>
        {(accessoryItems.length > 0 || (isColumn && presets.length > 0)) && (
          <View style={styles.side}>
            {isColumn && presets.length > 0 && (
              <View style={[styles.presetColumn, presetContainerStyle]}>{presetButtons}</View>
            )}
            {accessoryItems.map((item) => (
              <AccessoryItem key={item.key} {...look} item={item} onPress={withTap(item.onPress)} />
            ))}
          </View>
        )}
      </View>
      {footer ? <View style={[styles.footer, footerActionContainerStyle]}>{footer}</View> : null}
    </Animated.View>
  );
}

const keyRows = [0, 3, 6, 9].map((start) => NUMBER_KEYS.slice(start, start + 3));
