import { useXpQuote } from '@/core/sdk/rewards/useXpQuote';
import { useTranslation } from '@/ui/language';
import {
  formatRampPaymentMethodName,
  getRampBuyCheckoutKind,
  getRampProviderLabel,
} from '../catalog/rampMethods';
import { usePaymentHold } from '../payments/usePaymentHold';
import { getRampBuyQuickAmounts, getRampNetworkLabel } from '../rampTexts';
import { getRampUsStateName } from '../usStates';
import { createBuyTracker } from './buyAnalytics';
import type { BuyFlow, BuyFlowOptions } from './buyFlowTypes';
import { useCheckoutStart } from './checkout/useCheckoutStart';
import { recommendFiatCurrencies } from './choices/fiatCurrencies';
import { DEFAULT_PROVIDER, getPaymentMethodIconKind } from './choices/paymentMethodOptions';
import { useBuySelectors } from './choices/useBuySelectors';
import { useCoinbaseSteps } from './coinbase/useCoinbaseSteps';
import { usePurchase } from './usePurchase';
import { useReview } from './useReview';

/** A purchase by card or bank, from the amount to the provider's checkout. */
export function useBuyFlowController(options: BuyFlowOptions): BuyFlow {
  const { t } = useTranslation();
  const { isSheet = false, lockTokenSelection = false } = options;
  const wanted = usePurchase(options);
  const { sdk, catalog, payment, token, tokenSymbol, fiatAmount, currency, purchase } = wanted;
  const { region, initError, gaps } = catalog;
  const { method } = payment;
  const track = createBuyTracker({
    flow: 'deposit',
    feature: 'trade',
    deposit_context: 'on_ramp',
    provider: method?.provider ?? token?.rampCurrency.provider ?? options.initialProvider ?? null,
    token_symbol: tokenSymbol ?? options.initialTokenSymbol ?? null,
    chain: token?.chainID ?? options.initialChain ?? null,
    fiat_currency: currency.code,
    payment_method: method?.id ?? options.initialPaymentMethodId ?? null,
    amount_fiat: fiatAmount > 0 ? fiatAmount : null,
  });

  const review = useReview(wanted.fingerprint, wanted.learnMinimum);
  const checkout = useCheckoutStart(options, wanted, review, track);
  const { handleBuy, isBuying } = checkout;
  const paymentHold = usePaymentHold(sdk?.ramp);
  const coinbase = useCoinbaseSteps({ ...wanted, ramp: sdk?.ramp, track, onVerified: handleReview });

  const { minimumAmount, maximumAmount } = wanted;
  const isAmountAllowed =
    fiatAmount >= (minimumAmount ?? 0) && fiatAmount <= (maximumAmount ?? Number.POSITIVE_INFINITY);
  const canContinue = isAmountAllowed && !region?.requiresState && !coinbase.isBlocked && !paymentHold;

  async function handleReview(): Promise<void> {
    if (!sdk || !purchase || !canContinue || isBuying || review.isLoading) return;
    // MoonPay's checkout inside the app makes and shows the offer itself.
    if (getRampBuyCheckoutKind(method) === 'moonpay-headless') return handleBuy();
    if (coinbase.prepare()) await review.request(sdk.ramp, purchase, track, options.partnerOrderPurpose);
  }

  const selectors = useBuySelectors({
    ...wanted,
    isSheet,
    isTokenLocked: lockTokenSelection,
    method,
    fiatCurrency: currency.code,
    countryCode: region?.countryCode,
    loadMethods: payment.load,
    readMethods: payment.readNow,
    track,
    onSelectToken({ chainID: chain, address, symbol }) {
      wanted.wantToken({ chain, address, symbol });
      payment.forget();
    },
    onSelectMethod: payment.choose,
  });

  const xp = useXpQuote('onramp', currency.code === 'USD' ? fiatAmount : 0);
  const hasFailed =
    payment.methods.length === 0 &&
    !payment.isLoading &&
    (wanted.hasFailed || initError !== null || gaps.paymentMethods);
  const { symbol } = wanted.wantedToken;
  const missing =
    !token && wanted.isKnown
      ? symbol
        ? t('ramp.buy.tokenMissing', '{{symbol}} can’t be bought where you are.', { symbol })
        : t('ramp.buy.assetMissing', 'This asset can’t be bought where you are.')
      : undefined;

  return {
    amount: wanted.amount,
    onAmountChange: wanted.setAmount,
    quickAmounts: getRampBuyQuickAmounts(minimumAmount ?? 0, maximumAmount),
    onQuickAmountPress: (amount) => wanted.setAmount(String(amount)),
    fiatCurrency: currency,
    supportedFiatCurrencies: wanted.supportedCurrencies,
    recommendedFiatCurrencyCodes: recommendFiatCurrencies(region?.countryCode),
    onSelectCurrency: wanted.chooseCurrency,
    minimumAmount,
    maximumAmount,

    selectedToken: token && {
      symbol: tokenSymbol ?? '',
      networkName: getRampNetworkLabel(token.rampCurrency.network),
      chainId: token.chainID,
      logoURI: token.logoURI,
    },
    onPressSelectToken: () => void selectors.openToken(),
    isTokenSelectionDisabled: lockTokenSelection,
    isTokenSelectionLoading: wanted.isLoading,
    tokenSelectionError: missing,

    selectedPaymentMethod: method && {
      name: formatRampPaymentMethodName(method),
      provider: getRampProviderLabel(method.provider ?? DEFAULT_PROVIDER),
      presentationKind: getPaymentMethodIconKind(method),
    },
    onPressSelectPaymentMethod: () => void selectors.openPaymentMethod(),
    isPaymentMethodDisabled: isBuying || (!token && !hasFailed),
    paymentMethodHint:
      payment.isLoading || (!token && wanted.isLoading) ? t('ramp.payWith.loading', 'Loading…') : undefined,
    paymentMethodError: hasFailed
      ? t('ramp.payWith.failed', 'We couldn’t load the ways to pay. Tap “Pay with” to try again.')
      : // With a fixed asset nothing else would say it.
        (lockTokenSelection && missing) || undefined,

    isRegionStateRequired: region?.requiresState ?? false,
    regionStateCode: region?.stateCode,
    regionStateName: getRampUsStateName(region?.stateCode),
    onPressSelectRegionState: () => void selectors.openRegionState(),

    promoBadge: xp > 0 ? t('ramp.buy.xp', '+{{xp}} XP', { xp }) : undefined,
    coinbaseDisclosure: coinbase.disclosure,
    coinbaseVerification: coinbase.verification,

    onContinue: () => void handleReview(),
    isContinueDisabled: !sdk || !purchase || !canContinue,
    isSubmitting: review.isLoading || isBuying,
    paymentHold,

    review: review.review,
    reviewErrorMessage: review.errorMessage,
    isReviewing: review.isLoading,
    closeReview() {
      checkout.cancel();
      review.drop();
    },
    handleBuy,
    isBuying,

    unsupportedRegion: selectors.unsupportedRegion,
    closeUnsupportedRegion: selectors.closeUnsupportedRegion,
    nativeRegionStateSelectorProps: selectors.nativeRegionStateSelectorProps,
    nativePaymentMethodSelectorProps: selectors.nativePaymentMethodSelectorProps,
  };
}
