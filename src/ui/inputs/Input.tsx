import { getStringAsync, setStringAsync } from 'expo-clipboard';
import { type ComponentRef, type ComponentType, type ReactNode, type Ref, useState } from 'react';
import {
  ActivityIndicator,
  Image,
  type StyleProp,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { getFontFamily } from '@/ui/text/typography';
import { withAlpha } from '@/ui/theme/withAlpha';
import { InputAction, MaxAction } from './InputAction';
import { InputMessage } from './InputMessage';
import { type InputSize, type InputVariant, inputBox } from './inputBox';
import {
  cleanInput,
  cutAfterCleaning,
  findInputFault,
  type InputRule,
  type InputType,
  keepOpenComma,
} from './inputRules';

type IconComponent = ComponentType<{ name: string; size: number; color: string }>;

export interface InputProps extends Omit<TextInputProps, 'style' | 'onChangeText'> {
  ref?: Ref<ComponentRef<typeof TextInput>>;
  type?: InputType;
  variant?: InputVariant;
  size?: InputSize;
  error?: boolean;
  success?: boolean;
  disabled?: boolean;
  loading?: boolean;
  onChangeText?: (text: string) => void;
  /** Decimals that an amount may have. */
  decimals?: number;

  label?: string;
  labelStyle?: StyleProp<TextStyle>;
  helperText?: string;
  helperTextStyle?: StyleProp<TextStyle>;
  errorMessage?: string;
  successMessage?: string;

  validation?: readonly InputRule[];
  validateOnBlur?: boolean;
  validateOnChange?: boolean;

  showClearButton?: boolean;
  showPasswordToggle?: boolean;
  showCopyButton?: boolean;
  showPasteButton?: boolean;
  showQRButton?: boolean;
  showMaxButton?: boolean;
  onClear?: () => void;
  onCopy?: () => void;
  onPaste?: () => void;
  onQRScan?: () => void;
  onMax?: () => void;

  balance?: string;
  showBalance?: boolean;
  tokenSymbol?: string;
  tokenIcon?: string;
  usdValue?: string;

  LeftIcon?: IconComponent;
  RightIcon?: IconComponent;
  leftIconName?: string;
  rightIconName?: string;
  rightAccessory?: ReactNode;

  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
}

const fontSizes = { small: 15, medium: 17, large: 20 };

/** What the system needs to know about each kind of text. */
const nativeSettings: Record<InputType, TextInputProps> = {
  text: {},
  email: {
    keyboardType: 'email-address',
    autoCapitalize: 'none',
    autoCorrect: false,
    autoComplete: 'email',
  },
  number: { keyboardType: 'numeric' },
  amount: { keyboardType: 'numeric' },
  address: { autoCapitalize: 'none', autoCorrect: false },
  pin: { keyboardType: 'numeric' },
  otp: { keyboardType: 'numeric', autoComplete: 'one-time-code' },
  password: { autoCapitalize: 'none', autoCorrect: false },
};

/** The app's text field, for plain text, amounts, addresses, codes and passwords. */
export function Input({
  ref,
  type = 'text',
  variant = 'default',
  size = 'medium',
  error = false,
  success = false,
  disabled = false,
  loading = false,
  editable = !disabled,
  value,
  onChangeText,
  placeholderTextColor,
  maxLength,
  decimals = 18,
  label,
  labelStyle,
  helperText,
  helperTextStyle,
  errorMessage,
  successMessage,
  validation = [],
  validateOnBlur = true,
  validateOnChange = false,
  showClearButton = true,
  showPasswordToggle = type === 'password',
  showCopyButton = false,
  showPasteButton = false,
  showQRButton = false,
  showMaxButton = false,
  onClear,
  onCopy,
  onPaste,
  onQRScan,
  onMax,
  balance,
  showBalance = false,
  tokenSymbol,
  tokenIcon,
  usdValue,
  LeftIcon,
  RightIcon,
  leftIconName,
  rightIconName,
  rightAccessory,
  containerStyle,
  inputStyle,
  onFocus,
  onBlur,
  accessibilityLabel = label,
  ...native
}: InputProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const [ownText, setOwnText] = useState('');
  const [openText, setOpenText] = useState<string>();
  const [isFocused, setFocused] = useState(false);
  const [isRevealed, setRevealed] = useState(false);
  const [fault, setFault] = useState<string>();
  const text = value ?? ownText;
  const isFaulty = error || fault !== undefined;
  const isAmount = type === 'amount';

  const clean = (typed: string) => cleanInput(type, typed, { decimals, maxLength });
  // Whoever holds the value may have set another one since.
  const shownText = openText !== undefined && clean(openText) === text ? openText : text;

  const change = (typed: string) => {
    const cleaned = clean(typed);
    setOwnText(cleaned);
    setOpenText(isAmount ? keepOpenComma(typed) : undefined);
    if (validateOnChange) setFault(findInputFault(cleaned, validation));
    onChangeText?.(cleaned);
  };
  const paste = async () => {
    // A refused clipboard leaves the field as it is.
    const pasted = await getStringAsync().catch(() => undefined);
    if (pasted !== undefined) change(pasted);
  };
  const copy = async () => {
    const isCopied = await setStringAsync(text).catch(() => false);
    if (isCopied) onCopy?.();
  };
  const fillMax = () => {
    if (onMax) onMax();
    // The app writes thousands with a comma, whatever the device does.
    else if (balance !== undefined) change(balance.replaceAll(',', ''));
  };

  const hasLeft = LeftIcon !== undefined || leftIconName !== undefined;
  const hasRightIcon = (RightIcon !== undefined || rightIconName !== undefined) && !tokenSymbol;
  const hasRight =
    [showMaxButton, showPasteButton, showQRButton, showClearButton, showPasswordToggle, showCopyButton].some(
      Boolean,
    ) || Boolean(RightIcon || rightIconName || rightAccessory || tokenSymbol);
  const hasToken = isAmount && tokenIcon !== undefined;
  const side = responsiveSize(12);

  return (
    <View style={[styles.container, containerStyle]}>
      {label !== undefined && (
        <Text variant="caption" fontWeight="medium" style={[styles.label, labelStyle]}>
          {label}
        </Text>
      )}
      <View
        style={[
          styles.box,
          inputBox({ variant, size, isFocused, isFaulty, isSuccess: success }, theme),
          hasLeft && { paddingLeft: side },
          hasRight && { paddingRight: side },
          disabled && styles.disabled,
        ]}
      >
        {hasLeft && (
          <View style={styles.leftIcon}>
            <FieldIcon Icon={LeftIcon} name={leftIconName} />
          </View>
        )}
        {hasToken && (
          <View style={styles.token}>
            <Image source={{ uri: tokenIcon }} style={styles.tokenIcon} aria-hidden />
            <Text fontWeight="medium" fontSize={14}>
              {tokenSymbol}
            </Text>
          </View>
        )}
        <TextInput
          ref={ref}
          {...nativeSettings[type]}
          value={shownText}
          onChangeText={change}
          editable={editable && !loading}
          secureTextEntry={type === 'password' && !isRevealed}
          placeholderTextColor={placeholderTextColor ?? theme.colors.secondaryText}
          maxLength={cutAfterCleaning.has(type) ? undefined : maxLength}
          aria-label={accessibilityLabel}
          aria-disabled={disabled}
          style={[
            styles.text,
            { fontSize: fontSizes[size], fontFamily: getFontFamily() },
            hasToken && styles.afterToken,
            inputStyle,
          ]}
          onFocus={(event) => {
            setFocused(true);
            onFocus?.(event);
          }}
          onBlur={(event) => {
            setFocused(false);
            setOpenText(undefined);
            if (validateOnBlur) setFault(findInputFault(text, validation));
            onBlur?.(event);
          }}
          {...native}
        />
        {hasRight && (
          <View style={styles.actions}>
            {rightAccessory}
            {showClearButton && text !== '' && !disabled && (
              <InputAction
                icon="close-circle"
                label={t('input.clear', 'Clear')}
                onPress={() => {
                  change('');
                  onClear?.();
                }}
              />
            )}
            {showPasswordToggle && (
              <InputAction
                icon={isRevealed ? 'eye-off' : 'eye'}
                label={isRevealed ? t('input.hide', 'Hide') : t('input.show', 'Show')}
                onPress={() => setRevealed(!isRevealed)}
              />
            )}
            {showCopyButton && (
              <InputAction icon="copy-outline" label={t('input.copy', 'Copy')} onPress={copy} />
            )}
            {showPasteButton && (
              <InputAction
                icon="content-paste"
                family="MaterialIcons"
                label={t('input.paste', 'Paste')}
                isStrong
                // What cannot be typed into cannot be pasted or scanned into either.
                disabled={disabled}
                onPress={onPaste ?? paste}
              />
            )}
            {showQRButton && (
              <InputAction
                icon="qr-code-scanner"
                family="MaterialIcons"
                label={t('input.scan', 'Scan QR code')}
                isStrong
                disabled={disabled}
                onPress={() => onQRScan?.()}
              />
            )}
            {showMaxButton && isAmount && <MaxAction disabled={disabled} onPress={fillMax} />}
            {hasRightIcon && <FieldIcon Icon={RightIcon} name={rightIconName} />}
          </View>
        )}
        {loading && (
          <View style={styles.loading}>
            <ActivityIndicator size="small" color={theme.colors.primary} />
          </View>
        )}
      </View>
      <InputMessage
        text={fault || errorMessage || successMessage || helperText}
        tone={isFaulty ? 'error' : success ? 'success' : 'secondary'}
        textStyle={helperTextStyle}
        balance={isAmount && showBalance ? balance : undefined}
        tokenSymbol={tokenSymbol}
        usdValue={usdValue}
      />
    </View>
  );
}

function FieldIcon({ Icon, name }: { Icon?: IconComponent; name?: string }) {
  const { colors } = useUnistyles().theme;
  if (Icon) return <Icon name={name ?? 'default'} size={20} color={colors.secondaryText} />;
  return <NativeIcon name={name} size={20} color={colors.secondaryText} />;
}

const styles = StyleSheet.create((theme) => ({
  container: { width: '100%' },
  label: { marginBottom: responsiveSize(6), color: theme.colors.secondaryText },
  box: { flexDirection: 'row', alignItems: 'center', overflow: 'hidden', borderCurve: 'continuous' },
  disabled: { opacity: 0.5 },
  leftIcon: { marginRight: 8 },
  token: { flexDirection: 'row', alignItems: 'center', gap: 6, marginRight: 8 },
  tokenIcon: { width: 24, height: 24, borderRadius: 12 },
  text: {
    flex: 1,
    minWidth: 0,
    paddingVertical: theme.spacing.md,
    color: theme.colors.typography,
    // The box shows the focus.
    _web: { outlineStyle: 'none' },
  },
  afterToken: { paddingLeft: 0 },
  actions: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: responsiveSize(8),
    marginLeft: responsiveSize(8),
  },
  loading: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    alignItems: 'center',
    justifyContent: 'center',
    // The field's own ground, thin enough to read through. The theme's `transparent` is a dark scrim.
    backgroundColor: withAlpha(theme.semanticColors.surface.interactive, 0.5),
  },
}));
