import { useEffect, useRef, useState } from 'react';
import { useBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import { useAuth } from '@/core/auth/AuthProvider';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { noteOwner } from '@/core/session/owner';
import { showErrorToast, showInfoToast, showSuccessToast } from '@/ui/feedback/showToast';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { type ConversionResult, convertUsdce, findConversionEnd } from './convertUsdce';
import { formatUsdce, useUnsettledConversion } from './legacyUsdce';

export type ConversionStep = 'review' | 'converting' | 'checking' | ConversionResult['outcome'];

/** Runs the conversion that somebody confirms, and goes on when they leave the screen. */
export function useUsdceConversion(amountRaw: bigint) {
  const { t } = useTranslation();
  const { user } = useAuth();
  const { scheduleBalanceRefresh } = useBalanceRefresh();
  const { sdk } = useNuvraSDK();
  const [step, setStep] = useState<ConversionStep>('review');
  const [failure, setFailure] = useState('');
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  const tellOutside = ({ outcome }: ConversionResult) => {
    const amount = `$${formatUsdce(amountRaw)}`;
    if (outcome === 'converted') {
      showSuccessToast(t('prediction.usdce.converted', '{{amount}} is ready to trade', { amount }));
    } else if (outcome === 'failed') {
      showErrorToast(t('prediction.usdce.failedTitle', 'Nothing was converted'));
    } else {
      showInfoToast(t('prediction.usdce.unconfirmedTitle', 'Not confirmed yet'));
    }
  };

  const show = (result: ConversionResult) => {
    if (result.outcome === 'converted') haptics.success();
    if (result.outcome === 'failed') {
      useUnsettledConversion.setState({ balanceRaw: null });
      setFailure(result.message);
    }
    setStep(result.outcome);
    if (!isOpen.current) tellOutside(result);
    if (result.outcome !== 'failed') scheduleBalanceRefresh();
  };

  const convert = async () => {
    const proxyAddress = user?.polymarketProxyAddress;
    if (!proxyAddress || step === 'converting' || step === 'checking') return;
    const owner = noteOwner();
    setStep('converting');
    // From now on: somebody may leave the screen and find the offer again.
    useUnsettledConversion.setState({ balanceRaw: amountRaw });
    try {
      const conversion = convertUsdce({ sdk, proxyAddress, amountRaw }, () => setStep('checking'));
      const result = await owner.settle(conversion);
      show(result);
      if (result.outcome !== 'unconfirmed') return;
      show(await owner.settle(findConversionEnd({ proxyAddress, amountRaw })));
    } catch {
      // Somebody else has signed in: nothing of this is theirs.
    }
  };
  return { step, failure, convert: () => void convert() };
}
