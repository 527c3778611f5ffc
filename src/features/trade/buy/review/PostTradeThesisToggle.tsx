import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { AnimatedSwitch } from '@/ui/controls/AnimatedSwitch';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface PostTradeThesisToggleProps {
  enabled: boolean;
  disabled: boolean;
  onToggle: () => void;
}

export function PostTradeThesisToggle({ enabled, disabled, onToggle }: PostTradeThesisToggleProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const label = t('trade.buy.shareThesis', 'Share thesis after trade');
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="switch"
      accessibilityLabel={label}
      accessibilityHint={t(
        'trade.buy.shareThesisHint',
        'Opens the public thesis composer after a successful order submission',
      )}
      accessibilityState={{ checked: enabled }}
      disabled={disabled}
      onPress={onToggle}
      style={styles.row}
      testID="prediction.buy.shareThesis"
    >
      <NativeIcon
        name="chatbox-outline"
        size={responsiveSize(16)}
        color={enabled ? colors.primary : colors.secondaryText}
      />
      <Text variant="caption" style={styles.label}>
        {label}
      </Text>
      <View style={styles.inert}>
        <AnimatedSwitch
          value={enabled}
          width={responsiveSize(36)}
          height={responsiveSize(20)}
          thumbSize={responsiveSize(16)}
          onColor={colors.primary}
          offColor={colors.surface3}
        />
      </View>
    </MotionPressable>
  );
}

const styles = StyleSheet.create(({ spacing, layout }) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: responsiveSize(38),
    paddingHorizontal: layout.cardPadding,
  },
  label: { flex: 1 },
  inert: { pointerEvents: 'none' },
}));
