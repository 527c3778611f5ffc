import type { Href } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { goBack } from '@/frame/goBack';
import { PREDICTION_SECTION_DEFAULT_ROUTE } from '@/frame/routes/predictionSections';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

export const leaveTrader = () => goBack(PREDICTION_SECTION_DEFAULT_ROUTE as Href);

export function TraderBackButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={t('prediction.traderDetail.actions.goBack', 'Go back')}
      hitSlop={6}
      onPress={onPress}
      style={traderBarStyles.button}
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
      <TraderBackButton onPress={leaveTrader} />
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
      <View style={styles.balance} />
    </View>
  );
}

const BUTTON_SIZE = responsiveSize(42);

/** The round buttons at the top of a trader's page. */
export const traderBarStyles = StyleSheet.create((theme) => ({
  button: {
    width: BUTTON_SIZE,
    height: BUTTON_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    borderWidth: 1,
    borderColor: theme.colors.glassBorder,
    backgroundColor: theme.semanticColors.surface.raised,
  },
}));

const styles = StyleSheet.create((theme) => ({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    paddingHorizontal: theme.spacing.lg,
    paddingVertical: theme.spacing.sm,
  },
  balance: { width: BUTTON_SIZE },
  texts: { flex: 1, minWidth: 0 },
}));
