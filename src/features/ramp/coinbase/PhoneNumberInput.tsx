import { useEffect, useRef, useState } from 'react';
import { TextInput, type TextInputInstance, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import { Text } from '@/ui/text/Text';
import { getFontFamily } from '@/ui/text/typography';
import {
  DEFAULT_PHONE_COUNTRIES,
  getCountryFlag,
  groupNationalDigits,
  type PhoneCountry,
  readNationalDigits,
} from './phoneNumber';

interface PhoneNumberInputProps {
  country: PhoneCountry;
  /** The number without the country's code. */
  digits: string;
  onChange: (country: PhoneCountry, digits: string) => void;
  /** With a single one there is nothing to choose. */
  countries?: readonly PhoneCountry[];
  label: string;
  error?: boolean;
  editable?: boolean;
  autoFocus?: boolean;
  onSubmit?: () => void;
  testID?: string;
}

/** A phone number, with its country's code before it. */
export function PhoneNumberInput({
  country,
  digits,
  onChange,
  countries = DEFAULT_PHONE_COUNTRIES,
  label,
  error = false,
  editable = true,
  autoFocus = false,
  onSubmit,
  testID,
}: PhoneNumberInputProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const field = useRef<TextInputInstance>(null);
  const [isFocused, setFocused] = useState(false);
  const [isListOpen, setListOpen] = useState(false);
  const grown = useGrowth(isFocused);
  const canChoose = editable && countries.length > 1;

  const choose = (chosen: PhoneCountry) => {
    setListOpen(false);
    onChange(chosen, digits.slice(0, chosen.nationalNumberLength ?? 15));
    requestAnimationFrame(() => field.current?.focus());
  };
  const code = (
    <>
      <Text variant="body">{getCountryFlag(country.iso2)}</Text>
      <Text variant="body" fontWeight="semiBold">
        {country.dialCode}
      </Text>
    </>
  );
  return (
    <View style={styles.all}>
      <Text variant="caption" fontWeight="medium">
        {label}
      </Text>
      <Animated.View style={[styles.field, isFocused && styles.focused, error && styles.wrong, grown]}>
        {canChoose ? (
          <MotionPressable
            accessibilityRole="button"
            accessibilityLabel={t('phone.country', 'Country code {{code}}, {{country}}', {
              code: country.dialCode,
              country: country.name,
            })}
            accessibilityState={{ expanded: isListOpen }}
            onPress={() => setListOpen(!isListOpen)}
            style={styles.country}
            testID={testID && `${testID}.country`}
          >
            {code}
            <NativeIcon
              name={isListOpen ? 'chevron-up' : 'chevron-down'}
              size={theme.sizes.iconSm}
              color={theme.colors.secondaryText}
            />
          </MotionPressable>
        ) : (
          <View style={styles.country}>{code}</View>
        )}
        <View style={styles.divider} />
        <TextInput
          ref={field}
          value={groupNationalDigits(digits, country)}
          onChangeText={(text) => onChange(country, readNationalDigits(text, country))}
          placeholder={country.placeholder}
          placeholderTextColor={theme.colors.secondaryText}
          keyboardType="phone-pad"
          autoComplete="tel"
          textContentType="telephoneNumber"
          editable={editable}
          autoFocus={autoFocus}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          onSubmitEditing={onSubmit}
          aria-label={label}
          style={styles.number}
          testID={testID}
        />
      </Animated.View>
      {isListOpen && (
        <View style={styles.list}>
          {countries.map((one) => (
            <MotionPressable
              key={one.iso2}
              accessibilityRole="radio"
              accessibilityState={{ checked: one.iso2 === country.iso2 }}
              onPress={() => choose(one)}
              style={styles.row}
              testID={testID && `${testID}.country.${one.iso2}`}
            >
              <Text variant="body">{getCountryFlag(one.iso2)}</Text>
              <Text variant="bodySmall" style={styles.name}>
                {one.name}
              </Text>
              <Text variant="bodySmall" color="secondary">
                {one.dialCode}
              </Text>
              {one.iso2 === country.iso2 && (
                <NativeIcon name="checkmark" size={theme.sizes.iconMd} color={theme.colors.primary} />
              )}
            </MotionPressable>
          ))}
        </View>
      )}
    </View>
  );
}

/** The field stands out a little while it has the focus. */
function useGrowth(isFocused: boolean) {
  const isStill = useReducedMotionPreference();
  const scale = useSharedValue(1);
  useEffect(() => {
    const size = isFocused && !isStill ? 1.01 : 1;
    scale.set(isStill ? size : withSpring(size, { damping: 18, stiffness: 180 }));
  }, [isFocused, isStill, scale]);
  return useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
}

const styles = StyleSheet.create((theme) => ({
  all: { gap: theme.spacing.sm },
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: theme.sizes.inputHeight,
    borderRadius: theme.layout.fieldRadius,
    borderWidth: 1,
    borderColor: theme.semanticColors.separator.strong,
    backgroundColor: theme.semanticColors.surface.interactive,
    transitionProperty: ['borderColor', 'backgroundColor'],
    transitionDuration: 180,
  },
  focused: { borderColor: theme.colors.primary },
  wrong: { borderColor: theme.colors.error, backgroundColor: theme.colors.dangerSoft },
  country: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.xs,
    minHeight: theme.sizes.inputHeight,
    paddingHorizontal: theme.spacing.md,
  },
  divider: { width: 1, height: 24, backgroundColor: theme.semanticColors.separator.strong },
  number: {
    flex: 1,
    minWidth: 0,
    minHeight: theme.sizes.inputHeight,
    paddingHorizontal: theme.spacing.md,
    color: theme.colors.typography,
    fontFamily: getFontFamily(),
    fontSize: theme.typography.lg,
    _web: { outlineStyle: 'none' },
  },
  list: { borderRadius: theme.layout.fieldRadius, backgroundColor: theme.semanticColors.surface.group },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: theme.layout.controlMinHeight,
    paddingHorizontal: theme.spacing.md,
  },
  name: { flex: 1 },
}));
