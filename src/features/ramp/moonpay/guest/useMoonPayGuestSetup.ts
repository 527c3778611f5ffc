import { useEffect, useEffectEvent, useState } from 'react';
import { messageOf } from '@/core/errorMessage';
import type { MoonPayGuestEligibility } from '@/core/sdk/funding/rampRecords';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { serverNow } from '@/core/serverClock';
import { toLatinDigits } from '@/ui/inputs/digits';
import { useTranslation } from '@/ui/language';
import { confirmCode } from '../../confirmCode';
import { type MoonPayGuestSetupResult, nextGuestStep, WITH_ACCOUNT } from './guestSetup';

/** Proves the person's e-mail address and phone number to the backend, each with a code, and takes the terms. */
export function useMoonPayGuestSetup(onContinue: (result: MoonPayGuestSetupResult) => void) {
  const { t } = useTranslation();
  const ramp = useNuvraSDK().sdk?.ramp;
  const [eligibility, setEligibility] = useState<MoonPayGuestEligibility>();
  const [contact, setContact] = useState('');
  const [code, setCode] = useState('');
  const [isCodeSent, setCodeSent] = useState(false);
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState<string>();

  const goOnWithAccount = useEffectEvent(() => onContinue(WITH_ACCOUNT));
  useEffect(() => {
    if (!ramp) return;
    let isShown = true;
    ramp.getMoonPayGuestEligibility().then(
      (answer) => {
        if (!isShown) return;
        if (answer.enabled) setEligibility(answer);
        else goOnWithAccount();
      },
      () => isShown && goOnWithAccount(),
    );
    return () => {
      isShown = false;
    };
  }, [ramp]);

  const step = eligibility && nextGuestStep(eligibility);
  const channel = step === 'sms' ? 'sms' : 'email';

  async function sendOrVerify(): Promise<void> {
    if (!ramp) return;
    setBusy(true);
    setError(undefined);
    try {
      if (isCodeSent) {
        const answer = await confirmCode(
          () => ramp.verifyMoonPayGuestOtp({ channel, code }),
          () => ramp.getMoonPayGuestEligibility(),
          (now) => nextGuestStep(now) === step,
        );
        setEligibility(answer);
        setCodeSent(false);
        setContact('');
        setCode('');
      } else {
        const value = channel === 'sms' ? toLatinDigits(contact) : contact;
        await ramp.sendMoonPayGuestOtp({ channel, value });
        setCodeSent(true);
      }
    } catch (failure) {
      setError(messageOf(failure) ?? t('ramp.moonpay.guest.failed', 'Verification could not be completed'));
    }
    setBusy(false);
  }

  return {
    eligibility,
    step,
    contact,
    setContact,
    code,
    setCode,
    isCodeSent,
    isBusy,
    error,
    canSubmit: !isBusy && (isCodeSent ? code : contact).trim() !== '',
    sendOrVerify,
    changeContact() {
      setCodeSent(false);
      setCode('');
    },
    acceptTerms() {
      if (!eligibility) return;
      onContinue({
        guestCheckout: true,
        termsAcceptedAt: new Date(serverNow()).toISOString(),
        termsVersion: eligibility.termsVersion,
      });
    },
    continueWithAccount: () => onContinue(WITH_ACCOUNT),
  };
}
