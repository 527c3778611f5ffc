import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { PaymentMethodMark } from '@/features/deposit/pieces/PaymentMethodMark';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { BuyFlowAmountProps } from '../../buy/buyFlowTypes';
import { isPaymentMark } from '../pickers/presentationKind';
import { BuyFlowSurface } from '../stage/BuyFlowSurface';

interface PayWithProps
  extends Pick<
    BuyFlowAmountProps,
    'selectedPaymentMethod' | 'isPaymentMethodDisabled' | 'paymentMethodHint'
  > {
  /** Without it the way to pay can't be changed. */
  onPressSelectPaymentMethod?: () => void;
  /** A card over the whole width, in place of one half of a summary. */
  isCard?: boolean;
}

/** How the purchase is paid. */
export function PayWith({
  selectedPaymentMethod,
  isPaymentMethodDisabled,
  paymentMethodHint,
  onPressSelectPaymentMethod,
  isCard = false,
}: PayWithProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const canChange = onPressSelectPaymentMethod !== undefined;
  const title = t('ramp.payWith', 'Pay with');
  const chevron = canChange && (
    <NativeIcon
      name={isCard ? 'chevron-forward' : 'chevron-down'}
      size={responsiveSize(isCard ? 18 : 13)}
      color={colors.secondaryText}
    />
  );
  const summary = (
    <MotionPressable
      feedback="row"
      accessibilityRole={canChange ? 'button' : undefined}
      disabled={!canChange || isPaymentMethodDisabled}
      onPress={onPressSelectPaymentMethod}
      style={isCard ? styles.row : styles.half}
      testID="buy.moonpay"
    >
      <View style={styles.texts}>
        <View style={styles.caption}>
          <Text variant="caption" color="secondary">
            {title}
          </Text>
          {!isCard && chevron}
        </View>
        <PaymentValue method={selectedPaymentMethod} hint={paymentMethodHint} />
      </View>
      {isCard && chevron}
    </MotionPressable>
  );
  return isCard ? <BuyFlowSurface intensity={42}>{summary}</BuyFlowSurface> : summary;
}

function PaymentValue({
  method,
  hint,
}: {
  method: BuyFlowAmountProps['selectedPaymentMethod'];
  hint?: string;
}) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  if (!method) {
    return (
      <Text variant="body" fontWeight="semiBold">
        {hint || t('ramp.payWith.select', 'Select payment method')}
      </Text>
    );
  }
  return (
    <View style={styles.value}>
      {isPaymentMark(method.presentationKind) ? (
        <PaymentMethodMark kind={method.presentationKind} />
      ) : (
        <>
          <View style={[styles.dot, { backgroundColor: method.backgroundColor ?? colors.primary }]} />
          <Text variant="body" fontWeight="semiBold" style={styles.shrinking}>
            {method.name}
          </Text>
        </>
      )}
      {method.provider ? (
        <Text variant="caption" color="secondary">
          {method.provider}
        </Text>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  half: { flex: 1 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: responsiveSize(60),
    paddingHorizontal: theme.spacing.lg,
    paddingVertical: theme.spacing.sm,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  caption: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  value: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: theme.spacing.sm },
  dot: { width: responsiveSize(8), height: responsiveSize(8), borderRadius: theme.radius.full },
  shrinking: { flexShrink: 1 },
}));
