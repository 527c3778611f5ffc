import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { messageOf } from '@/core/errorMessage';
import type { RampService } from '@/core/sdk/funding/RampService';
import type { CoinbaseEligibility } from '@/core/sdk/funding/rampRecords';
import { useTranslation } from '@/ui/language';
import { normalizePhone } from '../../coinbase/phoneNumber';
import { confirmCode } from '../../confirmCode';
import type { TrackBuyStep } from '../buyAnalytics';
import type { CoinbaseVerification, CoinbaseVerificationStep } from '../buyFlowTypes';
import type { Purchase } from '../purchase';
import { requestCoinbaseEligibility } from './useCoinbaseEligibility';

const COINBASE_OTP_LENGTH = 6;
const COINBASE_OTP_RESEND_SECONDS = 60;

interface PhoneState {
  /** Asked for by a review, which goes on once the number is confirmed. */
  isShown: boolean;
  step: CoinbaseVerificationStep;
  phoneNumber: string;
  otp: string;
  isSubmitting: boolean;
  errorMessage?: string;
  resendSecondsRemaining: number;
}

const START: PhoneState = {
  isShown: false,
  step: 'phone',
  phoneNumber: '',
  otp: '',
  isSubmitting: false,
  resendSecondsRemaining: 0,
};

/** Confirms the phone number that Coinbase wants to know before it sells. */
export function useCoinbasePhone({
  ramp,
  purchase,
  track,
  onEligibility,
  onVerified,
}: {
  ramp: RampService | undefined;
  purchase: Purchase | undefined;
  track: TrackBuyStep;
  onEligibility: (answer: CoinbaseEligibility) => void;
  onVerified: () => void;
}) {
  const { t } = useTranslation();
  const [state, setState] = useState(START);
  const change = (changes: Partial<PhoneState>) => setState((now) => ({ ...now, ...changes }));
  const { isShown, step, phoneNumber, otp, resendSecondsRemaining } = state;
  const isBusy = useRef(false);

  useEffect(() => {
    if (resendSecondsRemaining === 0) return;
    const timer = setTimeout(
      () => setState((now) => ({ ...now, resendSecondsRemaining: now.resendSecondsRemaining - 1 })),
      1000,
    );
    return () => clearTimeout(timer);
  }, [resendSecondsRemaining]);

  /** One request at a time. Its failure is shown, and counted under the step's name. */
  async function submit(failedStep: string, fallback: string, work: () => Promise<Partial<PhoneState>>) {
    if (isBusy.current) return;
    isBusy.current = true;
    change({ isSubmitting: true, errorMessage: undefined });
    try {
      change(await work());
    } catch (error) {
      const reason = messageOf(error) ?? fallback;
      track('failed', failedStep, { provider: 'coinbase', reason });
      change({ errorMessage: reason, otp: '' });
    }
    isBusy.current = false;
    change({ isSubmitting: false });
  }

  async function sendCode(): Promise<void> {
    const normalized = normalizePhone(phoneNumber);
    if (!normalized) {
      change({
        errorMessage: t('swap.buy.coinbase.enterValidUsMobile', 'Enter a valid US mobile number'),
      });
      return;
    }
    if (!ramp) return;
    const fallback = t('swap.buy.coinbase.sendCodeFailed', 'The code couldn’t be sent');
    await submit('phone_otp_send', fallback, async () => {
      await ramp.sendCoinbasePhoneOtp({ phoneNumber: normalized });
      track('completed', 'phone_otp_sent', { provider: 'coinbase' });
      const sent = { otp: '', resendSecondsRemaining: COINBASE_OTP_RESEND_SECONDS };
      // Whoever asked for a second code may have gone back to the number meanwhile.
      return step === 'phone' ? { ...sent, phoneNumber: normalized, step: 'otp' } : sent;
    });
  }

  async function verifyCode(): Promise<void> {
    const code = otp.trim();
    if (code.length !== COINBASE_OTP_LENGTH) {
      change({
        errorMessage: t('swap.buy.coinbase.enterVerificationCode', 'Enter the verification code'),
      });
      return;
    }
    if (!ramp || !purchase) return;
    const fallback = t('swap.buy.coinbase.verificationFailed', 'The code couldn’t be checked');
    await submit('phone_verification', fallback, async () => {
      const needsPhone = ({ requiredSteps }: CoinbaseEligibility) =>
        requiredSteps.includes('phone_verification');
      const answer = await confirmCode(
        () => ramp.verifyCoinbasePhoneOtp({ phoneNumber, code }),
        () => requestCoinbaseEligibility(ramp, purchase, true),
        needsPhone,
      );
      onEligibility(answer);
      if (needsPhone(answer)) {
        return {
          step: 'phone',
          errorMessage: t(
            'swap.buy.coinbase.stillNeedsPhoneVerification',
            'Coinbase still needs your phone number to be verified',
          ),
        };
      }
      track('completed', 'phone_verified', { provider: 'coinbase' });
      return { step: 'verified', otp: '' };
    });
  }

  // In an effect, so that the review begins with what Coinbase has just said.
  const isDone = isShown && step === 'verified';
  const finish = useEffectEvent(() => {
    change({ isShown: false });
    onVerified();
  });
  useEffect(() => {
    if (isDone) finish();
  }, [isDone]);

  const verification: CoinbaseVerification = {
    step,
    phoneNumber,
    otp,
    isSubmitting: state.isSubmitting,
    errorMessage: state.errorMessage,
    resendSecondsRemaining,
    onPhoneNumberChange: (text) => change({ phoneNumber: text, errorMessage: undefined }),
    onOtpChange: (text) => change({ otp: text, errorMessage: undefined }),
    onSendCode: () => void sendCode(),
    onResendCode: () => void sendCode(),
    onVerifyCode: () => void verifyCode(),
    onBack: () =>
      change({
        errorMessage: undefined,
        ...(step === 'otp' ? { step: 'phone', otp: '' } : { isShown: false }),
      }),
  };
  return {
    isVerified: step === 'verified',
    show: () => change({ isShown: true }),
    verification: isShown && !isDone ? verification : undefined,
  };
}
