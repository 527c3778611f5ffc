import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatUsdce } from '@/features/transfers/usdce/legacyUsdce';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';

/** Tells somebody that part of their money is in a dollar that can't trade yet. */
export function UsdcePrompt({ amountRaw, onPress }: { amountRaw: bigint; onPress: () => void }) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="card"
      accessibilityRole="button"
      accessibilityLabel={t(
        'prediction.usdce.convertLegacyA11y',
        'Convert your older USDC.e to trading cash',
      )}
      onPress={onPress}
      style={styles.card}
      testID="prediction.usdce.prompt"
    >
      <View style={styles.badge}>
        <NativeIcon
          name="swap-horizontal"
          sf="arrow.left.arrow.right"
          size={sizes.iconMd}
          color={colors.primary}
        />
      </View>
      <View style={styles.texts}>
        <Text variant="bodySmall" fontWeight="bold">
          {t('prediction.usdce.convertTitle', 'Make all your cash tradeable')}
        </Text>
        <Text variant="caption" color="secondary" numberOfLines={2}>
          {t(
            'prediction.usdce.convertSubtitle',
            '{{amount}} USDC.e can’t trade yet. Convert it to use it in markets.',
            {
              amount: formatUsdce(amountRaw),
            },
          )}
        </Text>
      </View>
      <NativeIcon
        name="chevron-forward"
        sf="chevron.right"
        size={sizes.iconSm}
        color={colors.secondaryText}
      />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    padding: theme.spacing.md,
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    backgroundColor: withAlpha(theme.colors.primary, 0.06),
  },
  badge: {
    width: responsiveSize(40),
    height: responsiveSize(40),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: withAlpha(theme.colors.primary, 0.08),
  },
  texts: { flex: 1 },
}));
