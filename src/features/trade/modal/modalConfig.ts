import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { ButtonProps } from '@/ui/controls/Button';
import type { MarkSource } from '@/ui/display/assetMarks';
import type { NumberKeyboardProps } from '@/ui/keyboard/NumberKeyboard';
import type { SwipeActionConfig } from '@/ui/keyboard/SwipeActionSlider';

/** Colours in here are real values (`useUnistyles().theme.colors`), icons are Ionicons names. */

export type InputActionTone = 'success' | 'danger' | 'warning' | 'info' | 'neutral';

/** An image, or an icon where there is none. */
export interface InputActionMedia {
  imageSource?: MarkSource;
  imageUri?: string;
  icon?: string;
}

export interface InputActionAsset extends InputActionMedia {
  /** A small line above the title. */
  label?: string;
  subtitle?: string;
  accentColor?: string;
  /** The chain key, for a badge on the image. */
  chainId?: string;
  chainAccessibilityLabel?: string;
  rightAccessory?: ReactNode;
}

interface InputActionPlacingHeader extends InputActionMedia {
  /** Takes the place of the image. */
  media?: ReactNode;
  accentColor?: string;
  eyebrow?: string;
  primary?: string;
}

export interface InputActionToken extends InputActionMedia {
  label: string;
  onPress?: () => void;
  accessibilityLabel?: string;
}

export interface InputActionAmount {
  value?: string;
  placeholder?: string;
  prefix?: string;
  suffix?: string;
  accentColor?: string;
  /** The keypad types into it: a caret follows it. */
  active?: boolean;
  supportingText?: string;
  /** Stands in for `supportingText` while the keypad is shown. */
  keyboardSupportingText?: string;
  /** Default 1; 0 for as many as it needs. */
  supportingLines?: number;
  token?: InputActionToken;
  sideAccessory?: ReactNode;
  onPress?: () => void;
  /** This and the four below are not drawn in the placing layout. */
  label?: string;
  estimateValue?: string;
  estimatePrefix?: string;
  availableValue?: string;
  availableLabel?: string;
}

export interface InputActionField {
  key: string;
  label: string;
  value: string;
  unit?: string;
  supportingText?: string;
  active?: boolean;
  disabled?: boolean;
  onPress?: () => void;
  accentColor?: string;
  testID?: string;
}

interface InputActionControlOption {
  value: string;
  label?: string;
  disabled?: boolean;
  accentColor?: string;
}

export type InputActionControlVariant = 'action' | 'mode' | 'outcome' | 'pill';

/** A choice of one among a few: the side, buy or sell, the order type. */
export interface InputActionControl {
  key: string;
  options: readonly InputActionControlOption[];
  value: string;
  /** Without it, the key and the options tell. */
  variant?: InputActionControlVariant;
  disabled?: boolean;
  accentColor?: string;
  onValueChange?: (value: string) => void;
  accessibilityLabel?: string;
}

export interface InputActionNotice {
  key: string;
  tone?: InputActionTone;
  icon?: string;
  title?: string;
  message?: ReactNode;
}

export interface InputActionMetric extends InputActionMedia {
  key: string;
  label: string;
  value: ReactNode;
  subtitle?: ReactNode;
  tone?: InputActionTone;
  accentColor?: string;
  /** An ornament, not data. */
  sparkline?: 'up' | 'down';
}

export interface InputActionInfoRow {
  key: string;
  label: string;
  value: ReactNode;
  tone?: InputActionTone;
  icon?: string;
  accentColor?: string;
  onPress?: () => void;
  accessibilityLabel?: string;
}

/** A key reports both `onChange` and `onKeyPress`: apply only one of them. */
export interface InputActionKeyboard extends Omit<NumberKeyboardProps, 'dockMode'> {
  /** Given, the owner decides whether the keypad is shown. Otherwise the modal does, from `defaultVisible` on. */
  visible?: boolean;
  defaultVisible?: boolean;
  /** "Done" puts the keypad away, and a press on the amount or a field brings it back. */
  collapsible?: boolean;
  onVisibleChange?: (visible: boolean) => void;
  /** The modal draws the presets, also while the keypad is away. */
  inlinePresets?: boolean;
  belowKeyboard?: ReactNode;
}

export interface InputActionFooterAction {
  label: string;
  onPress: () => void;
  disabled?: boolean;
  loading?: boolean;
  variant?: ButtonProps['variant'];
  size?: ButtonProps['size'];
}

export interface InputActionSwipeAction extends SwipeActionConfig {
  /** A press leads back to an input, and the keypad comes back for it. */
  showsKeypad?: boolean;
}

/** All that a trade modal shows. What is left out is not drawn. */
export interface InputActionModalConfig {
  title?: string;
  /** Stands in the title's place in the layout for orders. */
  titleControl?: ReactNode;
  /** A second line; without it the asset's own is shown. */
  subtitle?: string;
  asset?: InputActionAsset;
  /** Takes the place of the built-in header. */
  header?: ReactNode;
  headerRight?: ReactNode;
  /** The layout for orders: a centred title and amount, and `placingHeader` under the title. */
  placing?: boolean;
  placingHeader?: InputActionPlacingHeader;
  /** Added to the gap above the header. */
  headerOffset?: number;
  /** Without it there is no close button. */
  onClose?: () => void;

  amount?: InputActionAmount;
  fields?: readonly InputActionField[];
  controls?: readonly InputActionControl[];
  notices?: readonly InputActionNotice[];
  previewMetrics?: readonly InputActionMetric[];
  infoRows?: readonly InputActionInfoRow[];
  /** Rows of the owner's own, after the info rows. */
  children?: ReactNode;
  keyboard?: InputActionKeyboard;

  /** The footer is the first there is of `footerContent`, `swipeAction` and `footerAction`. */
  footerContent?: ReactNode;
  swipeAction?: InputActionSwipeAction;
  footerAction?: InputActionFooterAction;
  footerLeading?: ReactNode;
  /** "content" lays `footerContent` from edge to edge. */
  footerVariant?: 'content';

  scrollContentStyle?: StyleProp<ViewStyle>;
  footerStyle?: StyleProp<ViewStyle>;
  testID?: string;
}
