import { useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tradeBarStyles as styles } from './tradeBarStyles';

interface TradeDetailsToggleProps {
  expanded: boolean;
  onPress: () => void;
  disabled?: boolean;
  testID?: string;
}

export function TradeDetailsToggle({ expanded, onPress, disabled, testID }: TradeDetailsToggleProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityState={{ expanded }}
      disabled={disabled}
      onPress={onPress}
      testID={testID}
      style={styles.link}
    >
      <Text variant="bodySmall" color="secondary">
        {t('upOrDown.trade.details', 'Details')}
      </Text>
      <NativeIcon name={expanded ? 'chevron-up' : 'chevron-down'} size={16} color={colors.secondaryText} />
    </MotionPressable>
  );
}
