import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

interface StepperProps {
  label: string;
  value: string;
  onDecrease: () => void;
  onIncrease: () => void;
  testID: string;
  disabled?: boolean;
}

/** A time that is moved earlier or later. */
export function Stepper({ label, value, onDecrease, onIncrease, testID, disabled = false }: StepperProps) {
  const { t } = useTranslation();
  return (
    <View style={styles.row} testID={testID}>
      <View style={styles.texts}>
        <Text variant="bodySmall" fontWeight="bold">
          {label}
        </Text>
        <Text variant="h1" fontWeight="bold" aria-live="polite" style={styles.value}>
          {value}
        </Text>
      </View>
      <StepButton
        icon="remove"
        label={t('digest.stepper.earlier', 'Earlier {{label}}', { label })}
        onPress={onDecrease}
        disabled={disabled}
        testID={`${testID}.decrease`}
      />
      <StepButton
        icon="add"
        label={t('digest.stepper.later', 'Later {{label}}', { label })}
        onPress={onIncrease}
        disabled={disabled}
        testID={`${testID}.increase`}
      />
    </View>
  );
}

interface StepButtonProps {
  icon: string;
  label: string;
  onPress: () => void;
  disabled: boolean;
  testID: string;
}

function StepButton({ icon, label, onPress, disabled, testID }: StepButtonProps) {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={() => {
        haptics.select();
        onPress();
      }}
      style={styles.button}
      testID={testID}
    >
      <NativeIcon name={icon} size={sizes.iconMd} color={colors.typography} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  texts: { flex: 1, minWidth: 0, gap: theme.spacing.xs },
  value: tabularFigures,
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    width: theme.layout.controlMinHeight,
    height: theme.layout.controlMinHeight,
    borderRadius: theme.radius.lg,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
}));
