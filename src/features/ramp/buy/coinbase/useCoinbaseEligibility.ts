import { useEffect, useEffectEvent, useState } from 'react';
import { messageOf } from '@/core/errorMessage';
import type { RampService } from '@/core/sdk/funding/RampService';
import type { CoinbaseEligibility } from '@/core/sdk/funding/rampRecords';
import { useTranslation } from '@/ui/language';
import { getPurchaseFingerprint, getRampPlatform, type Purchase } from '../purchase';

const COINBASE_ELIGIBILITY_DEBOUNCE_MS = 250;

/** Whether Coinbase sells this to this person, and what it still asks of them. */
export const requestCoinbaseEligibility = (ramp: RampService, purchase: Purchase, acceptedTerms: boolean) =>
  ramp.getCoinbaseEligibility({
    platform: getRampPlatform(),
    countryCode: purchase.countryCode,
    subdivision: purchase.stateCode,
    fiatCurrency: purchase.fiatCurrency,
    cryptoCurrency: purchase.cryptoCurrency,
    network: purchase.network,
    paymentMethod: purchase.method.id,
    fiatAmount: purchase.fiatAmount,
    walletAddress: purchase.walletAddress,
    acceptedTerms,
  });

/**
 * Asks again after every change. Until the new answer is there the last one stands; only without an amount there is
 * none. `purchase` is given only when it is paid at Coinbase inside the app.
 */
export function useCoinbaseEligibility({
  ramp,
  purchase,
  hasAmount,
  acceptedTerms,
}: {
  ramp: RampService | undefined;
  purchase: Purchase | undefined;
  hasAmount: boolean;
  acceptedTerms: boolean;
}) {
  const { t } = useTranslation();
  const [eligibility, setEligibility] = useState<CoinbaseEligibility>();
  const [isLoading, setLoading] = useState(false);
  const [errorMessage, setErrorMessage] = useState<string>();
  const [retries, setRetries] = useState(0);

  const check = useEffectEvent(async (isCancelled: () => boolean) => {
    if (!ramp || !purchase) return;
    setLoading(true);
    try {
      const answer = await requestCoinbaseEligibility(ramp, purchase, acceptedTerms);
      if (!isCancelled()) setEligibility(answer);
    } catch (error) {
      if (isCancelled()) return;
      setEligibility(undefined);
      setErrorMessage(
        messageOf(error) ??
          t('swap.buy.coinbase.checkAvailabilityFailed', 'Coinbase’s availability couldn’t be checked.'),
      );
    }
    if (!isCancelled()) setLoading(false);
  });

  const inputs = ramp && purchase && `${retries}:${acceptedTerms}:${getPurchaseFingerprint(purchase)}`;
  useEffect(() => {
    setLoading(false);
    setErrorMessage(undefined);
    if (!inputs) return;
    let isCancelled = false;
    const timer = setTimeout(() => void check(() => isCancelled), COINBASE_ELIGIBILITY_DEBOUNCE_MS);
    return () => {
      isCancelled = true;
      clearTimeout(timer);
    };
  }, [inputs]);
  useEffect(() => {
    if (!hasAmount) setEligibility(undefined);
  }, [hasAmount]);

  return { eligibility, setEligibility, isLoading, errorMessage, retry: () => setRetries(retries + 1) };
}
