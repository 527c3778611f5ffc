import { type GestureResponderEvent, type StyleProp, type TextStyle, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { useHasLargeText } from '@/ui/layout/largeText';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

interface MetricItemProps {
  label: string;
  value: string;
  valueStyle?: StyleProp<TextStyle>;
  /** Explains the figure. Without it there is no button for that. */
  onInfoPress?: () => void;
  testID?: string;
}

/** For controls on a card that can be pressed itself. */
export const keepFromCard = (press: GestureResponderEvent): void => press.stopPropagation();

/** One figure of a trader's card. */
export function MetricItem({ label, value, valueStyle, onInfoPress, testID }: MetricItemProps) {
  const hasLargeText = useHasLargeText();
  return (
    <View style={[styles.item, hasLargeText && styles.half]} testID={testID}>
      <View style={styles.label}>
        <Text variant="small" color="secondary" numberOfLines={1} style={styles.name}>
          {label}
        </Text>
        {onInfoPress && <InfoButton name={label} onPress={onInfoPress} />}
      </View>
      <Text variant="caption" fontWeight="semiBold" numberOfLines={1} style={[tabularFigures, valueStyle]}>
        {value}
      </Text>
    </View>
  );
}

/** The same on the card of a wallet. */
export { MetricItem as MetricItemWithInfo };

export function InfoButton({ name, onPress }: { name: string; onPress: () => void }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="compact"
      role="button"
      aria-label={t('trader.metric.explain', 'What {{name}} means', { name })}
      hitSlop={8}
      onPressIn={keepFromCard}
      onPress={(press) => {
        keepFromCard(press);
        onPress();
      }}
    >
      <NativeIcon name="information-circle-outline" size={10} color={colors.secondaryText} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  item: { flex: 1, minWidth: 0, gap: theme.spacing.xs / 2 },
  half: { flexBasis: '45%' },
  label: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  name: { flexShrink: 1 },
}));
