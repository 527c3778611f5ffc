import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { AnimatedAmountDisplay } from '@/ui/inputs/AnimatedAmountDisplay';
import { PresetRow } from '@/ui/keyboard/PresetRow';
import { useTranslation } from '@/ui/language';
import { useResponsiveLayout } from '@/ui/layout/responsiveLayout';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { BuyFlowAmountProps } from '../../buy/buyFlowTypes';
import { getAmountHint } from './amountHint';
import { useRampMoney } from './useRampMoney';

interface AmountAreaProps
  extends Pick<
    BuyFlowAmountProps,
    | 'amount'
    | 'fiatCurrency'
    | 'quickAmounts'
    | 'onQuickAmountPress'
    | 'minimumAmount'
    | 'maximumAmount'
    | 'promoBadge'
  > {
  /** What the money is for. */
  context?: ReactNode;
}

/** The amount in large figures, what is said about it, and amounts to choose. */
export function AmountArea({
  amount,
  fiatCurrency,
  quickAmounts,
  onQuickAmountPress,
  promoBadge,
  context,
  ...limits
}: AmountAreaProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { isCompact, isShort } = useResponsiveLayout();
  const money = useRampMoney(fiatCurrency.code);
  const hint = getAmountHint(amount, limits, money, t);
  return (
    <View style={styles.area}>
      {context}
      <View style={styles.amount} testID="buy.amount">
        <AnimatedAmountDisplay
          amount={`${fiatCurrency.symbol}${amount}`}
          size="console"
          compact={isCompact || isShort}
          color={amount === '0' ? colors.secondaryText : undefined}
        />
        {hint && (
          <Text
            variant="caption"
            color={hint.isProblem ? 'error' : 'secondary'}
            align="center"
            accessibilityLiveRegion={hint.isProblem ? 'polite' : undefined}
            testID="buy.amount-hint"
          >
            {hint.text}
          </Text>
        )}
        {promoBadge ? (
          <View style={styles.badge}>
            <NativeIcon name="sparkles" size={responsiveSize(13)} color={colors.primary} />
            <Text variant="small" fontWeight="semiBold">
              {promoBadge}
            </Text>
          </View>
        ) : null}
      </View>
      {quickAmounts.length > 0 && (
        <PresetRow>
          {quickAmounts.map((quick) => (
            <MotionPressable
              key={quick}
              feedback="compact"
              accessibilityRole="button"
              accessibilityLabel={money(quick)}
              accessibilityState={{ selected: Number(amount) === quick }}
              onPress={() => {
                haptics.tap();
                onQuickAmountPress(quick);
              }}
              style={[styles.quickAmount, Number(amount) === quick && styles.chosenAmount]}
              testID={`buy.quick-amount.${quick}`}
            >
              <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={1}>
                {money(quick)}
              </Text>
            </MotionPressable>
          ))}
        </PresetRow>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  area: { gap: theme.spacing.md },
  amount: { alignItems: 'center', gap: theme.spacing.xs },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.xs,
    paddingHorizontal: theme.spacing.sm,
    paddingVertical: 2,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.selected,
  },
  quickAmount: {
    flexGrow: 1,
    minHeight: responsiveSize(40),
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: theme.spacing.sm,
    borderRadius: theme.radius.full,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  chosenAmount: { borderColor: theme.colors.primary, backgroundColor: theme.semanticColors.surface.selected },
}));
