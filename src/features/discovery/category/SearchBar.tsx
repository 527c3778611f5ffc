import { type Ref, useImperativeHandle } from 'react';
import { Pressable, TextInput, View } from 'react-native';
import Animated, { useAnimatedStyle, useDerivedValue, useSharedValue } from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { searchBarStyles as pill } from '@/ui/inputs/PickerSearchBar';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { centerFor, getCenteringShifts, type SearchBarCentering } from './searchBarRules';
import { type SearchFieldHandlers, useSearchField } from './useSearchField';

interface SearchBarProps extends SearchFieldHandlers {
  placeholder: string;
  /** Icon and text rest in the middle, and slide to the leading edge with the focus. */
  centerWhenUnfocused?: boolean;
  centering?: SearchBarCentering;
  ref?: Ref<{ cancel: () => void }>;
  testID: string;
}

/** A search field that keeps its own text, with a clear control and a cancel action. */
export function SearchBar({
  placeholder,
  centerWhenUnfocused = true,
  centering,
  ref,
  testID,
  ...handlers
}: SearchBarProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const { input, query, isFocused, motion, edit, clear, cancel, focus, blur } = useSearchField(handlers);
  useImperativeHandle(ref, () => ({ cancel }));
  const { focusProgress, clearScale, clearOpacity, textOpacity } = motion;
  const width = useSharedValue(0);
  const textWidth = useSharedValue(0);
  const shifts = useDerivedValue(() =>
    getCenteringShifts(
      centerWhenUnfocused ? focusProgress.get() : 1,
      width.get(),
      centering ?? centerFor(textWidth.get()),
    ),
  );
  const iconMotion = useAnimatedStyle(() => ({ transform: [{ translateX: shifts.get().icon }] }));
  const textMotion = useAnimatedStyle(() => ({
    opacity: textOpacity.get(),
    transform: [{ translateX: shifts.get().text }],
  }));
  const clearMotion = useAnimatedStyle(() => ({
    opacity: clearOpacity.get(),
    transform: [{ scale: clearScale.get() }],
  }));
  const isEmpty = query === '';
  return (
    <View style={styles.bar} onLayout={({ nativeEvent }) => width.set(nativeEvent.layout.width)}>
      {/* A centred input leaves the leading part of the pill uncovered. */}
      <Pressable
        accessible={false}
        tabIndex={-1}
        onPress={() => input.current?.focus()}
        style={[pill.container, styles.field, isFocused && pill.focused]}
      >
        <Animated.View style={iconMotion}>
          <NativeIcon
            name="search"
            size={sizes.iconMd}
            color={colors.secondaryText}
            style={pill.searchIcon}
          />
        </Animated.View>
        {/* A field cannot tell how long its text is. */}
        <Text
          aria-hidden
          numberOfLines={1}
          onLayout={({ nativeEvent }) => textWidth.set(nativeEvent.layout.width)}
          style={styles.measure}
        >
          {placeholder}
        </Text>
        <Animated.View style={[FILL, textMotion]}>
          <TextInput
            ref={input}
            role="searchbox"
            aria-label={placeholder}
            placeholder={placeholder}
            placeholderTextColor={colors.secondaryText}
            value={query}
            onChangeText={edit}
            onFocus={focus}
            onBlur={blur}
            returnKeyType="search"
            autoCorrect={false}
            autoCapitalize="none"
            autoComplete="off"
            style={[pill.input, styles.input]}
            testID={testID}
          />
        </Animated.View>
        {/* Stays to fade out, but is out of reach without text. */}
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={t('prediction.discovery.empty.clearSearch', 'Clear search')}
          aria-hidden={isEmpty}
          disabled={isEmpty}
          onPress={clear}
          style={pill.clearButton}
          testID={`${testID}.clear`}
        >
          <Animated.View style={clearMotion}>
            <NativeIcon name="close-circle" size={sizes.iconMd} color={colors.secondaryText} />
          </Animated.View>
        </MotionPressable>
      </Pressable>
      {(isFocused || !isEmpty) && (
        <MotionPressable
          accessibilityRole="button"
          onPress={cancel}
          style={styles.cancel}
          testID={`${testID}.cancel`}
        >
          <Text variant="bodySmall" fontWeight="semiBold">
            {t('common.cancel', 'Cancel')}
          </Text>
        </MotionPressable>
      )}
    </View>
  );
}

const FILL = { flex: 1, alignSelf: 'stretch' } as const;

const styles = StyleSheet.create((theme) => ({
  bar: { flex: 1, flexDirection: 'row' },
  field: { flex: 1, width: 'auto', overflow: 'hidden' },
  input: { lineHeight: 18 },
  measure: { position: 'absolute', opacity: 0, fontSize: 14, fontFamily: theme.fonts.primary },
  cancel: { justifyContent: 'center', paddingLeft: theme.spacing.md },
}));
