import { useEffect, useRef, useState } from 'react';
import { type GestureResponderEvent, Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { spokenState } from '@/ui/controls/spokenState';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import type { NumberKey } from './amountKeys';
import { KeyTouch } from './KeyTouch';
import { numberKeyboardStyles as styles } from './numberKeyboardStyles';

interface NumberKeyboardKeyProps {
  value: NumberKey;
  onPress: (key: NumberKey) => void;
  disabled?: boolean;
  compact?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** Between two deletions while the delete key is held. */
const REPEAT_INTERVAL = 90;

/**
 * One key of a number keyboard. Holding the delete key goes on deleting. A finger types by its touch, anything else by a
 * press.
 */
export function NumberKeyboardKey({
  value,
  onPress,
  disabled = false,
  compact = false,
  style,
  testID,
}: NumberKeyboardKeyProps) {
  const { colors } = useUnistyles().theme;
  const { t } = useTranslation();
  const [isPressed, setPressed] = useState(false);
  const [isHeld, setHeld] = useState(false);
  const isDelete = value === 'back';

  const latest = useRef(onPress);
  useEffect(() => {
    latest.current = onPress;
  });
  const repeats = isHeld && !disabled;
  useEffect(() => {
    if (!repeats) return;
    const timer = setInterval(() => latest.current('back'), REPEAT_INTERVAL);
    return () => clearInterval(timer);
  }, [repeats]);

  const type = () => onPress(value);
  /** The key hears of touches. A finger's press then comes after what it has typed. */
  const hearsTouches = useRef(false);
  /** The finger on it has deleted already. */
  const hasDeleted = useRef(false);
  const noteTouch = () => {
    hearsTouches.current = true;
    hasDeleted.current = false;
  };
  const typeByTouch = () => {
    if (!hasDeleted.current) type();
  };
  const press = ({ nativeEvent }: GestureResponderEvent) => {
    // A screen reader presses without a finger.
    if (!hearsTouches.current || !('changedTouches' in nativeEvent)) type();
  };

  const label = isDelete
    ? t('numberKeyboard.delete', 'Delete')
    : value === '.'
      ? t('numberKeyboard.point', 'Decimal point')
      : value;
  return (
    <KeyTouch onTouch={noteTouch} type={typeByTouch} disabled={disabled}>
      <Pressable
        {...spokenState({ disabled })}
        accessibilityRole="button"
        accessibilityLabel={label}
        disabled={disabled}
        onPress={press}
        onPressIn={() => setPressed(true)}
        onPressOut={() => {
          setPressed(false);
          setHeld(false);
        }}
        // A long press is no press any more, so it deletes the first character itself.
        onLongPress={
          isDelete
            ? () => {
                hasDeleted.current = true;
                type();
                setHeld(true);
              }
            : undefined
        }
        testID={testID}
        style={[
          styles.key,
          compact && styles.keyCompact,
          isPressed && !disabled && styles.keyPressed,
          disabled && styles.keyDisabled,
          style,
        ]}
      >
        {isDelete ? (
          <NativeIcon name="backspace-outline" size={responsiveSize(24)} color={colors.typography} />
        ) : (
          <Text style={styles.keyLabel}>{value}</Text>
        )}
      </Pressable>
    </KeyTouch>
  );
}

/** Holds a key's place where the keyboard has none. */
export function NumberKeyboardGap({ compact = false }: { compact?: boolean }) {
  return <View style={[styles.key, compact && styles.keyCompact]} />;
}
