import { useDeferredValue } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GlassSurface } from '@/ui/controls/glass/GlassSurface';
import { haptics } from '@/ui/haptics';
import { PresetRow } from '@/ui/keyboard/PresetRow';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { InputActionField, InputActionKeyboard } from './modalConfig';

interface ModalFieldsProps {
  fields: readonly InputActionField[];
  stacked: boolean;
  /** Without a keypad, only a field with an action of its own can be pressed. */
  showKeypad?: () => void;
}

/** What else the keypad can type into, such as a limit price. */
export function ModalFields({ fields, stacked, showKeypad }: ModalFieldsProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={[styles.tiles, stacked && styles.stacked]}>
      {fields.map(
        ({ key, label, value, unit, supportingText, active, disabled, onPress, accentColor, testID }) => (
          <MotionPressable
            key={key}
            feedback="row"
            accessibilityRole="button"
            accessibilityState={{ selected: active }}
            disabled={disabled || !(onPress || showKeypad)}
            onPress={() => {
              onPress?.();
              showKeypad?.();
            }}
            style={[
              styles.field,
              !stacked && styles.share,
              fields.length === 1 && !stacked && styles.onlyField,
              active && { borderColor: accentColor ?? colors.primary },
            ]}
            testID={testID}
          >
            <View style={styles.shrink}>
              <Text variant="caption">{label}</Text>
              {supportingText ? (
                <Text variant="small" color="tertiary" numberOfLines={1}>
                  {supportingText}
                </Text>
              ) : null}
            </View>
            <View style={styles.value}>
              <Text
                variant="body"
                fontWeight="bold"
                numberOfLines={1}
                adjustsFontSizeToFit
                aria-live={active ? 'polite' : 'off'}
                style={styles.figures}
              >
                {value}
              </Text>
              {unit ? <Text variant="caption">{unit}</Text> : null}
            </View>
          </MotionPressable>
        ),
      )}
    </View>
  );
}

/** Quick amounts, right above the keypad. None has a border of its own: it would look chosen. */
export function InlinePresets({ keyboard }: { keyboard: InputActionKeyboard }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const max = t('trade.presets.max', 'Max').toLowerCase();
  // As with the keypad's keys, their places come first.
  const hasButtons = useDeferredValue(true, false);
  return (
    <PresetRow style={[styles.presets, keyboard.presetContainerStyle]}>
      {keyboard.presets?.map(({ label, disabled, onPress }) => {
        const isMax = ['max', max].includes(label.toLowerCase());
        const text = (
          <Text variant="bodySmall" fontWeight="bold" color={isMax ? 'neon' : 'primary'} numberOfLines={1}>
            {label}
          </Text>
        );
        if (!hasButtons) {
          return (
            <View key={label} style={[styles.preset, keyboard.presetButtonStyle]}>
              {text}
            </View>
          );
        }
        return (
          <MotionPressable
            key={label}
            accessibilityRole="button"
            disabled={keyboard.disabled || disabled || !onPress}
            hitSlop={{ top: 4, bottom: 4 }}
            onPress={() => {
              haptics.tap();
              onPress?.();
            }}
            style={[styles.preset, keyboard.presetButtonStyle]}
            testID={`input-action.preset.${label.toLowerCase()}`}
          >
            <GlassSurface intensity={34} fallbackColor={`${colors.typography}08`} style={styles.ground} />
            {text}
          </MotionPressable>
        );
      })}
    </PresetRow>
  );
}

const styles = StyleSheet.create(({ spacing, radius, layout, colors, semanticColors: { surface } }) => ({
  tiles: { flexDirection: 'row', gap: spacing.sm },
  stacked: { flexDirection: 'column' },
  share: { flex: 1 },
  shrink: { flexShrink: 1 },
  field: {
    minHeight: layout.controlMinHeight,
    paddingHorizontal: layout.cardPadding,
    paddingVertical: spacing.xs,
    borderRadius: layout.fieldRadius,
    borderCurve: 'continuous',
    borderWidth: 1.5,
    borderColor: 'transparent',
    backgroundColor: surface.group,
  },
  onlyField: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: spacing.md },
  value: { flexDirection: 'row', alignItems: 'baseline', gap: spacing.sm },
  figures: { flexShrink: 1, ...tabularFigures },
  presets: { paddingHorizontal: layout.pageGutter, paddingTop: spacing.xs },
  preset: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: responsiveSize(38),
    paddingHorizontal: spacing.sm,
    borderRadius: radius.full,
    borderWidth: 1,
    borderColor: colors.glassBorder,
    overflow: 'hidden',
  },
  ground: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, pointerEvents: 'none' },
}));
