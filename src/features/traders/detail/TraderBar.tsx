import type { Href } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { PREDICTION_SECTION_DEFAULT_ROUTE } from '@/features/market/routes/predictionSections';
import { goBack } from '@/frame/goBack';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

export const leaveTrader = () => goBack(PREDICTION_SECTION_DEFAULT_ROUTE as Href);

export function BackButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={t('prediction.traderDetail.actions.goBack', 'Go back')}
      onPress={onPress}
      style={styles.button}
      testID="prediction.trader.back"
    >
      <NativeIcon name="chevron-back" size={responsiveSize(24)} color={colors.typography} />
    </MotionPressable>
  );
}

/** The way back, and what the page is, where there is no trader to name. */
export function TraderBar({ title, subtitle }: { title: string; subtitle?: string }) {
  return (
    <View style={styles.bar}>
      <BackButton onPress={leaveTrader} />
      <View style={styles.texts}>
        <Text variant="h3" fontWeight="bold" align="center" accessibilityRole="header">
          {title}
        </Text>
        {subtitle !== undefined && (
          <Text variant="small" color="secondary" align="center" numberOfLines={1}>
            {subtitle}
          </Text>
        )}
      </View>
      <View style={styles.button} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    paddingHorizontal: theme.spacing.md,
    paddingVertical: theme.spacing.sm,
  },
  button: {
    width: theme.layout.controlMinHeight,
    height: theme.layout.controlMinHeight,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flex: 1, minWidth: 0 },
}));
