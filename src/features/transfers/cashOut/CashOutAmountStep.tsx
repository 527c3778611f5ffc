import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatSpendableUsd } from '@/core/figures';
import { SegmentedControl } from '@/ui/controls/segments/SegmentedControl';
import { AnimatedAmountDisplay } from '@/ui/inputs/AnimatedAmountDisplay';
import { MoneyForm, MoneyFormButton, MoneyFormText } from '@/ui/inputs/MoneyForm';
import { NumberKeyboard } from '@/ui/keyboard/NumberKeyboard';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { useMissingBalanceText } from '../kit/useMissingBalanceText';
import { formatCashOutAmount, formatCashOutLimits, formatCashOutUsdCompact } from './cashOutFormatters';
import { CASH_OUT_SOURCE } from './cashOutModel';
import { tooLittle } from './failures';
import { PayoutDetails } from './PayoutDetails';
import type { CashOutFlow } from './useCashOutFlow';

/** Below this height the amount and the actions move closer together. */
const ROOMY_HEIGHT = 850;

/** How much, from where, and in which currency. */
export function CashOutAmountStep({ flow }: { flow: CashOutFlow }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isCompact = useAppDimensions().height < ROOMY_HEIGHT;
  const { entry, activity, error, isPayoutReady, payoutLoading, limits } = flow;
  const { amount, source, available, status } = entry;
  const missingBalance = useMissingBalanceText(entry.hasBalanceFailed);
  const isReviewing = activity === 'reviewing';
  const { minimumUsd, maximumUsd } = limits;
  const complaints: Partial<Record<typeof status, string>> = {
    insufficient: t('cashOut.tooMuch', 'That is more than you have available.'),
    'below-minimum': tooLittle(minimumUsd),
    'above-maximum': t('cashOut.overLimit', 'You can cash out {{amount}} a day.', {
      amount: formatCashOutUsdCompact(maximumUsd),
    }),
  };
  // Under the amount, since the keypad can hide whatever stands lower.
  const complaint = (available !== undefined && complaints[status]) || error;
  return (
    <MoneyForm style={styles.root} testID="cashout.amount">
      <MoneyFormText style={styles.root} contentContainerStyle={styles.content}>
        <View style={[styles.hero, isCompact && styles.compactHero]}>
          <AnimatedAmountDisplay
            amount={`$${amount || '0'}`}
            compact={isCompact}
            color={amount ? undefined : colors.secondaryText}
          />
          <Text
            variant="bodySmall"
            color={complaint ? 'error' : 'secondary'}
            align="center"
            aria-live="polite"
            testID="cashout.amount.hint"
          >
            {complaint || formatCashOutLimits(minimumUsd, maximumUsd)}
          </Text>
        </View>
        <SegmentedControl
          options={[
            {
              value: CASH_OUT_SOURCE.CASH,
              label: t('cashOut.source.cash', 'Cash'),
              testID: 'cashout.source.cash',
            },
            {
              value: CASH_OUT_SOURCE.USDC,
              label: t('cashOut.source.usdc', 'USDC'),
              testID: 'cashout.source.usdc',
            },
          ]}
          value={source}
          onValueChange={entry.chooseSource}
          accessibilityLabel={t('cashOut.source.label', 'Cash out from')}
        />
        <View style={styles.balance}>
          <Text variant="bodySmall" color="secondary" style={styles.balanceText} testID="cashout.available">
            {available === undefined
              ? missingBalance
              : t('cashOut.available', '{{amount}} available', {
                  amount:
                    source === CASH_OUT_SOURCE.CASH
                      ? formatSpendableUsd(available)
                      : formatCashOutAmount(available, source),
                })}
          </Text>
          <MotionPressable
            accessibilityRole="button"
            disabled={!available || isReviewing}
            onPress={entry.enterMax}
            style={styles.max}
            testID="cashout.max"
          >
            <Text variant="bodySmall" fontWeight="semiBold">
              {t('common.max', 'Max')}
            </Text>
          </MotionPressable>
        </View>
        <PayoutDetails flow={flow} />
      </MoneyFormText>
      <NumberKeyboard
        value={amount}
        disabled={isReviewing}
        onChange={entry.enterAmount}
        containerStyle={styles.keyboard}
        footerContent={
          <MoneyFormButton
            size="full"
            disabled={status !== 'ok' || !isPayoutReady}
            loading={isReviewing || payoutLoading}
            onPress={() => void flow.review()}
            testID="cashout.review"
          >
            {t('cashOut.review', 'Review')}
          </MoneyFormButton>
        }
      />
    </MoneyForm>
  );
}

const styles = StyleSheet.create((theme) => ({
  root: { flex: 1 },
  content: { flexGrow: 1, paddingHorizontal: theme.layout.pageGutter, paddingBottom: theme.spacing.md },
  keyboard: { paddingHorizontal: theme.layout.pageGutter },
  hero: { alignItems: 'center', gap: theme.spacing.sm, paddingVertical: 28 },
  compactHero: { gap: theme.spacing.xs, paddingVertical: theme.spacing.md },
  balance: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: theme.spacing.md,
  },
  balanceText: { flex: 1, minWidth: 0 },
  max: {
    minHeight: theme.layout.controlMinHeight,
    justifyContent: 'center',
    paddingHorizontal: theme.spacing.sm,
  },
}));
