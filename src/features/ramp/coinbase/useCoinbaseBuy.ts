import { useEffect, useEffectEvent, useState } from 'react';
import type { CoinbaseEligibility } from '@/core/sdk/funding/rampRecords';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { useTranslation } from '@/ui/language';
import { confirmCode } from '../confirmCode';
import type { CoinbaseHeadlessBuyPayload } from './coinbaseBuyPayload';
import { getCoinbaseAmountLimitState } from './coinbaseLimits';
import { normalizePhone, US_PHONE_COUNTRY } from './phoneNumber';
import { useCoinbaseOffer } from './useCoinbaseOffer';
import { useCoinbasePayment } from './useCoinbasePayment';
import { useTask } from './useTask';

type CoinbaseBuyStep = 'phone' | 'otp' | 'review' | 'checkout';
export type CoinbaseBuy = ReturnType<typeof useCoinbaseBuy>;

export const PHONE_CODE_LENGTH = 6;
const RESEND_AFTER_SECONDS = 60;

const needsPhone = (eligibility: CoinbaseEligibility | undefined): boolean =>
  eligibility?.requiredSteps.includes('phone_verification') !== false;

/** A purchase with Coinbase's payment button: phone number, code, review, payment. */
export function useCoinbaseBuy(payload: CoinbaseHeadlessBuyPayload, onClose: () => void) {
  const { orderRequest, transactionDetails, skipReview = false } = payload;
  const { t } = useTranslation();
  const ramp = useNuvraSDK().sdk?.ramp;
  const task = useTask();
  const [termsAccepted, setTermsAccepted] = useState(orderRequest.acceptedTerms);
  /** Whoever has reviewed the offer already goes straight to the payment. */
  const isReviewed = skipReview && termsAccepted;
  const [step, setStep] = useState<CoinbaseBuyStep | undefined>(isReviewed ? 'checkout' : undefined);
  const [digits, setDigits] = useState('');
  const [phoneNumber, setPhoneNumber] = useState('');
  const [code, setCode] = useState('');
  const [secondsToResend, setSecondsToResend] = useState(0);
  const [eligibility, setEligibility] = useState<CoinbaseEligibility>();

  const offer = useCoinbaseOffer(ramp, orderRequest, step === 'review');
  const payment = useCoinbasePayment({
    payload,
    ramp,
    task,
    onStarted: () => setStep('checkout'),
    onPhoneNeeded: () => setStep('phone'),
    onCancelled: () => setStep('review'),
    onClose,
  });
  const limits = getCoinbaseAmountLimitState(
    eligibility,
    orderRequest.paymentAmount ?? transactionDetails.fiatAmount,
    orderRequest.paymentCurrency || transactionDetails.fiatCurrency || 'USD',
    t,
  );

  async function refreshEligibility(acceptedTerms: boolean): Promise<CoinbaseEligibility | undefined> {
    if (!ramp) return undefined;
    const answer = await ramp.getCoinbaseEligibility({
      platform: orderRequest.platform,
      countryCode: orderRequest.countryCode,
      subdivision: orderRequest.subdivision,
      fiatCurrency: orderRequest.paymentCurrency,
      cryptoCurrency: orderRequest.purchaseCurrency,
      network: orderRequest.destinationNetwork,
      paymentMethod: orderRequest.paymentMethod,
      fiatAmount: orderRequest.paymentAmount,
      walletAddress: orderRequest.destinationAddress,
      acceptedTerms,
    });
    setEligibility(answer);
    return answer;
  }

  const begin = useEffectEvent(async () => {
    if (isReviewed) return payment.start();
    const answer = await refreshEligibility(termsAccepted).catch(() => undefined);
    setStep(needsPhone(answer) ? 'phone' : 'review');
  });
  const hasService = ramp !== undefined;
  useEffect(() => {
    if (hasService) void begin();
  }, [hasService]);

  useEffect(() => {
    if (secondsToResend === 0) return;
    const timer = setTimeout(() => setSecondsToResend(secondsToResend - 1), 1000);
    return () => clearTimeout(timer);
  }, [secondsToResend]);

  return {
    step,
    isBusy: task.isBusy,
    error: task.error,
    offer,
    limits,
    payment,
    termsAccepted,
    digits,
    phoneNumber,
    code,
    secondsToResend,

    setDigits(typed: string) {
      task.setError(undefined);
      setDigits(typed);
    },
    setCode(typed: string) {
      task.setError(undefined);
      setCode(typed);
    },
    toggleTerms() {
      task.setError(undefined);
      setTermsAccepted(!termsAccepted);
    },
    changeNumber() {
      task.setError(undefined);
      setStep('phone');
    },

    async sendCode(): Promise<void> {
      const number = normalizePhone(`${US_PHONE_COUNTRY.dialCode}${digits}`);
      if (!number) {
        task.setError(t('swap.buy.coinbase.enterValidUsMobile', 'Enter a valid US mobile number'));
        return;
      }
      if (!ramp) return;
      await task.run(t('ramp.coinbase.codeNotSent', 'Failed to send verification code'), async () => {
        await ramp.sendCoinbasePhoneOtp({ phoneNumber: number });
        setPhoneNumber(number);
        setCode('');
        setSecondsToResend(RESEND_AFTER_SECONDS);
        setStep('otp');
      });
    },

    async verifyCode(entered = code): Promise<void> {
      const typed = entered.trim();
      if (typed.length !== PHONE_CODE_LENGTH) {
        task.setError(t('swap.buy.coinbase.enterVerificationCode', 'Enter the verification code'));
        return;
      }
      if (!ramp) return;
      const failure = t('ramp.coinbase.notVerified', 'Verification failed');
      const isVerified = await task.run(failure, async () => {
        await confirmCode(
          () => ramp.verifyCoinbasePhoneOtp({ phoneNumber, code: typed }),
          // What Coinbase allows is checked again when the order is made.
          () => refreshEligibility(isReviewed).catch(() => undefined),
          needsPhone,
        ).catch((error: unknown) => {
          setCode('');
          throw error;
        });
      });
      if (!isVerified) return;
      setStep(isReviewed ? 'checkout' : 'review');
      if (isReviewed) await payment.start();
    },

    pay(): void {
      const obstacle = termsAccepted
        ? (limits.blockingMessage ??
          (offer.isLoading ? t('ramp.coinbase.checkingQuote', 'Checking Coinbase quote') : offer.error) ??
          (skipReview || offer.quote
            ? undefined
            : t('ramp.coinbase.quoteNotReady', 'Coinbase quote is not ready yet')))
        : t('ramp.coinbase.acceptTerms', 'Accept the Coinbase terms to continue');
      if (obstacle) task.setError(obstacle);
      else void payment.start();
    },
  };
}
