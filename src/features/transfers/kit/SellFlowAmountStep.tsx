import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { compareDecimalStrings } from '@/core/chains/decimalAmounts';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { Button } from '@/ui/controls/Button';
import { AnimatedAmountDisplay } from '@/ui/inputs/AnimatedAmountDisplay';
import { sanitizeAmountInput } from '@/ui/inputs/amountText';
import { MoneyForm, MoneyFormButton, MoneyFormText } from '@/ui/inputs/MoneyForm';
import { NumberKeyboard } from '@/ui/keyboard/NumberKeyboard';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface SellFlowAmountStepProps extends Pick<SheetControls, 'scrollRef'> {
  symbol: string;
  /** Stands before the amount, in place of the symbol behind it: "$". */
  currencySign?: string;
  decimals: number;
  /** As typed: digits with at most one point. Empty at first. */
  amount: string;
  onChangeAmount: (amount: string) => void;
  /** The most that can be sold, exact to the last digit: "Max" enters this text. Empty while it is unknown. */
  maxAmount: string;
  /** The same for the eye, with whatever belongs to it: "0.3 POL available". */
  balanceText?: string;
  /** Under the amount: what it is worth, or what arrives. */
  estimate?: string;
  /** Why this amount can't be sold; stands in the estimate's place. */
  error?: string;
  /** Under the balance: what is kept back for gas, for example. */
  children?: ReactNode;
  continueLabel: string;
  onContinue: () => void;
  /** Besides what this step finds out by itself: no amount, or more than there is. */
  canContinue?: boolean;
  /** How more can be made available. It takes the button's place where the amount asks for that. */
  wayOn?: { label: string; open: () => void };
  isContinuing?: boolean;
  testID?: string;
}

/** The first step of a sale: how much. */
export function SellFlowAmountStep({
  symbol,
  currencySign = '',
  decimals,
  amount,
  onChangeAmount,
  maxAmount,
  balanceText,
  estimate,
  error,
  children,
  continueLabel,
  onContinue,
  canContinue = true,
  wayOn,
  isContinuing = false,
  testID = 'sell.amount',
  scrollRef,
}: SellFlowAmountStepProps) {
  const { t } = useTranslation();
  const entered = amount.replace(/\.$/, '');
  const isTooMuch = compareDecimalStrings(entered, maxAmount) === 1;
  const isShort = isTooMuch || compareDecimalStrings(maxAmount, '0') === 0;
  const isSellable = compareDecimalStrings(entered, '0') === 1 && !isTooMuch;
  const complaint = isTooMuch ? t('transfers.sell.tooMuch', 'That is more than you have available.') : error;
  const styles = sellFlowAmountStepStyles;
  return (
    <MoneyForm style={styles.root} testID={testID}>
      <MoneyFormText scrollRef={scrollRef} style={styles.scroll} contentContainerStyle={styles.content}>
        <AmountHeading
          amount={amount}
          currencySign={currencySign}
          symbol={symbol}
          complaint={complaint}
          hint={estimate}
          testID={testID}
        />
        <View style={styles.balanceLine}>
          <Text variant="bodySmall" color="secondary" style={styles.balanceCopy}>
            {balanceText ??
              t('transfers.sell.available', '{{amount}} {{symbol}} available', { amount: maxAmount, symbol })}
          </Text>
          <MotionPressable
            accessibilityRole="button"
            disabled={isContinuing || compareDecimalStrings(maxAmount, '0') !== 1}
            onPress={() => onChangeAmount(maxAmount)}
            testID={`${testID}.max`}
            style={styles.maxButton}
          >
            <Text variant="bodySmall" fontWeight="semiBold">
              {t('common.max', 'Max')}
            </Text>
          </MotionPressable>
        </View>
        {children}
      </MoneyFormText>
      <View style={styles.keyboard}>
        <NumberKeyboard
          value={amount}
          disabled={isContinuing}
          onChange={(text) => onChangeAmount(text && sanitizeAmountInput(text, decimals))}
          allowsDecimals={decimals > 0}
          containerStyle={styles.bareKeyboard}
          footerContent={
            wayOn && isShort ? (
              <Button size="full" onPress={wayOn.open} testID={`${testID}.wayOn`}>
                {wayOn.label}
              </Button>
            ) : (
              <MoneyFormButton
                size="full"
                disabled={!isSellable || !canContinue || Boolean(error)}
                loading={isContinuing}
                onPress={onContinue}
                testID={`${testID}.continue`}
              >
                {continueLabel}
              </MoneyFormButton>
            )
          }
        />
      </View>
    </MoneyForm>
  );
}

interface AmountHeadingProps extends Pick<SellFlowAmountStepProps, 'amount' | 'currencySign' | 'testID'> {
  symbol: string | undefined;
  /** What is wrong with the amount; stands in the hint's place. */
  complaint: string | null | undefined;
  hint: string | undefined;
}

/** The amount that is being typed, and one line about it. */
export function AmountHeading({
  amount,
  currencySign = '',
  symbol,
  complaint,
  hint,
  testID,
}: AmountHeadingProps) {
  const { colors } = useUnistyles().theme;
  const styles = sellFlowAmountStepStyles;
  return (
    <View style={styles.amountContainer}>
      <View style={styles.amountInputWrapper}>
        <AnimatedAmountDisplay
          amount={currencySign + (amount || '0')}
          symbol={currencySign ? undefined : symbol}
          color={amount ? undefined : colors.secondaryText}
        />
      </View>
      <Text
        variant="bodySmall"
        color={complaint ? 'error' : 'secondary'}
        align="center"
        aria-live="polite"
        testID={`${testID}.hint`}
      >
        {complaint || hint}
      </Text>
    </View>
  );
}

export const sellFlowAmountStepStyles = StyleSheet.create((theme) => {
  const { layout, spacing } = theme;
  // As tall as its content in a sheet that is; no taller than its container in any.
  const filling = { flexGrow: 1, flexShrink: 1, minHeight: 0 };
  return {
    root: filling,
    scroll: filling,
    content: {
      flexGrow: 1,
      gap: spacing.sm,
      paddingHorizontal: layout.pageGutter,
      paddingTop: spacing.sm,
      paddingBottom: spacing.md,
    },
    amountContainer: {
      alignItems: 'center',
      gap: spacing.sm,
      paddingTop: spacing.md,
      paddingBottom: spacing.sm,
    },
    amountInputWrapper: { width: '100%', minHeight: 68, justifyContent: 'center' },
    balanceLine: {
      width: '100%',
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: spacing.md,
    },
    balanceCopy: { flex: 1, minWidth: 0 },
    maxButton: {
      minHeight: layout.controlMinHeight,
      justifyContent: 'center',
      paddingHorizontal: spacing.sm,
    },
    keyboard: { paddingHorizontal: layout.pageGutter, paddingTop: spacing.sm, paddingBottom: spacing.md },
    /** The region around it has the room. */
    bareKeyboard: { paddingHorizontal: 0, paddingTop: 0, paddingBottom: 0 },
  };
});
