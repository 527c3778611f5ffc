/*
 * Shows the last step of a Coinbase purchase: the total, the hosted page with its payment button,
 * and then the outcome. It holds no state of its own. What appears follows from the stage of the
 * payment, whether its page is usable and whether work is going on, and the page's events go
 * straight back to the checkout's handlers.
 */
import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { SummaryRow } from '../moonpay/pieces/SummaryRow';
import { describePaymentSearch } from '../payments/usePaymentHold';
import { formatCurrencyAmount, formatRampAssetSymbol } from '../rampTexts';
import { CoinbaseError } from './CoinbaseError';
import { CoinbaseGuestCheckoutWebView } from './CoinbaseGuestCheckoutWebView';
import type { CoinbaseHeadlessBuyPayload } from './coinbaseBuyPayload';
import type { CoinbaseBuy } from './useCoinbaseBuy';

interface CheckoutStepProps {
  buy: CoinbaseBuy;
  payload: CoinbaseHeadlessBuyPayload;
}

/** The payment button, and what became of the payment. */
export function CoinbaseCheckoutStep({ buy, payload }: CheckoutStepProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { payment: checkout, isBusy } = buy;
  // `page.key` serves as the React key of the web view, so a new key discards the old page and
  // mounts a fresh one.
  const { payment, stage, page } = checkout;
  const { paymentAmount, paymentCurrency, purchaseCurrency } = payload.orderRequest;
  // The payload's own total comes first, then what the quote says is to be paid, and last the
  // plain amount and currency of the order.
  const total = payload.total ??
    buy.offer.quote?.breakdown?.pay ?? { amount: paymentAmount, currency: paymentCurrency };
  // Every stage but 'open' counts as paid: the page is hidden and the only button left is the one
  // that closes.
  const isPaid = stage !== 'open';
  // Narrower than `isPaid`: these two stages have an outcome to show, and they silence errors that
  // arrive late.
  const isUnderWay = stage === 'committed' || stage === 'delivered';
  // The test for undefined also lets TypeScript accept `payment.url` and its other fields wherever
  // `hasPage` is checked.
  const hasPage = payment !== undefined && page.isUsable;
  // Before payment, a usable page hides the retry button. Without one, a busy checkout shows a
  // spinner, with a line about the search if a payment exists, and an idle one offers to try
  // again. This keeps a person from starting over while an earlier payment is still being looked
  // for.
  return (
    <>
      <SummaryRow
        label={t('ramp.coinbase.total', 'Total')}
        value={formatCurrencyAmount(total.amount, total.currency)}
        emphasis
      />
      {isUnderWay && (
        <View style={styles.outcome} role="status" testID={`ramp.coinbase.${stage}`}>
          <NativeIcon
            name={stage === 'delivered' ? 'checkmark-circle' : 'time-outline'}
            size={40}
            color={stage === 'delivered' ? colors.success : colors.primary}
          />
          <Text variant="body" fontWeight="semiBold" align="center">
            {stage === 'delivered'
              ? t('ramp.coinbase.delivered', 'Crypto delivered')
              : t('ramp.coinbase.committed', 'Payment made. Your {{token}} is on its way.', {
                  token: formatRampAssetSymbol(payload.transactionDetails.token || purchaseCurrency),
                })}
          </Text>
        </View>
      )}
      {hasPage && !isPaid && (
        <Text variant="caption" color="secondary" align="center">
          {page.isReady
            ? t('ramp.coinbase.secure', 'You pay on Coinbase’s own page.')
            : t('ramp.coinbase.loadingButton', 'Loading the payment button…')}
        </Text>
      )}
      {hasPage && (
        // Once paid, the page goes on reporting, but nobody can press its button again.
        <View style={isPaid && styles.unseen} aria-hidden={isPaid}>
          <CoinbaseGuestCheckoutWebView
            key={page.key}
            paymentUrl={payment.url}
            paymentMethod={payment.method}
            fallbackOrderId={payment.orderId}
            onLoadSuccess={checkout.noteReady}
            onCommitSuccess={checkout.commit}
            onPollingSuccess={checkout.deliver}
            onCancel={() => void checkout.cancel()}
            onError={checkout.fail}
          />
        </View>
      )}
      {/* What came too late, such as a refused cancel, must not ask a person who has paid to try again. */}
      <CoinbaseError message={isUnderWay ? undefined : buy.error} />
      {isBusy && <ActivityIndicator size="large" color={colors.primary} />}
      {isBusy && !isPaid && payment && !hasPage && (
        <Text variant="caption" color="secondary" align="center" role="status">
          {describePaymentSearch()}
        </Text>
      )}
      {!isPaid && !isBusy && !hasPage && (
        <Button size="full" onPress={checkout.retry} testID="ramp.coinbase.retry">
          {t('ramp.coinbase.retry', 'Try again')}
        </Button>
      )}
      {isPaid && (
        <Button size="full" variant="secondary" onPress={checkout.leave} testID="ramp.coinbase.done">
          {t('common.close', 'Close')}
        </Button>
      )}
    </>
  );
}

/**
 * `unseen` hides the page without unmounting it, since its callbacks still have to report the
 * delivery. Being absolute it takes no room in the layout, and without pointer events it can't
 * catch touches meant for the Close button.
 */
const styles = StyleSheet.create((theme) => ({
  outcome: { alignItems: 'center', gap: theme.spacing.md },
  unseen: { position: 'absolute', width: '100%', opacity: 0, pointerEvents: 'none' },
}));
