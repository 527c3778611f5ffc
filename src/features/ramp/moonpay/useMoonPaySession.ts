import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { t } from '@/ui/language';
import { replaceOpenCheckout } from '../replaceOpenCheckout';
import { type MoonPayGuestSetupResult, WITH_ACCOUNT } from './guest/guestSetup';
import type { MoonPayHeadlessBuyPayload } from './moonPayBuyPayload';
import { formatFiatAmount, getErrorMessage } from './moonPayTexts';
import { trackMoonPayEvent } from './moonPayTrail';
import { getPaymentKind } from './paymentKind';

/** The session that the checkout runs on, and whether the person pays as a guest. */
export function useMoonPaySession(payload: MoonPayHeadlessBuyPayload) {
  const ramp = useNuvraSDK().sdk?.ramp;
  const [session, setSession] = useState(payload.session);
  const [isCreating, setCreating] = useState(false);
  const [error, setError] = useState<string>();
  const [isHandedOver, setHandedOver] = useState(false);
  // Only the phone's wallets have a guest checkout. The answer for all others is fixed, or it would come in as a change
  // and ask for a second session.
  const kind = getPaymentKind(payload.paymentMethod)?.type;
  const isWallet = kind === 'apple_pay' || kind === 'google_pay';
  const [decision, setDecision] = useState<MoonPayGuestSetupResult>();
  const guest = isWallet ? decision : WITH_ACCOUNT;

  /** The one attempt that the backend keeps for this purchase; it outlives every session. */
  const attemptId = useRef(payload.session?.fundingAttempt?.attemptId);
  const hasTriedFallback = useRef(false);
  /** Grows with every request, and when the sheet goes: what comes later is dropped. */
  const newest = useRef(0);

  async function requestSession(): Promise<void> {
    if (!ramp) return;
    newest.current += 1;
    const request = newest.current;
    const isNewest = () => newest.current === request;
    setCreating(true);
    setError(undefined);
    trackMoonPayEvent('moonpay_session_request_started', payload);
    try {
      const known = attemptId.current;
      const create = () => ramp.createMoonPaySession({ ...guest, ...fundingTerms(payload, known) });
      // Its own attempt is never given up for a new session: it may have been paid.
      const created = known
        ? await create()
        : await replaceOpenCheckout(ramp, payload.fundingIntentId, create);
      if (!isNewest()) return;
      if (payload.fundingIntentId && !(created.fundingAttempt && created.partnerOrderId)) {
        throw new Error(t('ramp.moonpay.notBound', 'MoonPay did not bind this funding attempt'));
      }
      attemptId.current = created.fundingAttempt?.attemptId;
      trackMoonPayEvent('moonpay_session_request_succeeded', payload, {
        sessionTokenPresent: created.sessionToken !== '',
        frameBaseUrlHost: URL.parse(created.frameBaseUrl)?.host,
      });
      setSession(created);
    } catch (failure) {
      if (isNewest()) await handleFailure(failure);
    }
    if (isNewest()) setCreating(false);
  }

  /** The provider's hosted page takes over once, unless the purchase is tied to an attempt already. */
  async function handleFailure(failure: unknown): Promise<void> {
    const text = getErrorMessage(
      failure,
      t('ramp.moonpay.sessionFailed', 'Failed to create MoonPay session'),
    );
    trackMoonPayEvent('moonpay_session_request_failed', payload, { error: text });
    const { fundingIntentId, onFallbackToWidget } = payload;
    if (fundingIntentId || !onFallbackToWidget || hasTriedFallback.current) return setError(text);
    hasTriedFallback.current = true;
    setHandedOver(true);
    trackMoonPayEvent('moonpay_widget_fallback_opened', payload, { reason: 'session_request_failed' });
    try {
      await dismissSheet(SHEET_IDS.MOONPAY_HEADLESS_BUY);
      await onFallbackToWidget(failure);
    } catch (second) {
      setHandedOver(false);
      setError(getErrorMessage(second, t('ramp.moonpay.widgetFailed', 'Failed to open MoonPay checkout')));
    }
  }

  const reset = useEffectEvent(() => {
    setSession(payload.session);
    setCreating(false);
    setError(undefined);
    setHandedOver(false);
    hasTriedFallback.current = false;
    if (!payload.session && guest) void requestSession();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of any of these starts the purchase over.
  useEffect(() => {
    reset();
    return () => {
      newest.current += 1;
    };
  }, [payload, guest, ramp]);

  return {
    session,
    isCreating,
    error,
    isHandedOver,
    guest,
    decideGuest: setDecision,
    requestSession,
    /** The terms have changed since they were accepted. */
    askTermsAgain() {
      setSession(undefined);
      setDecision(undefined);
    },
  };
}

/** A purchase that pays into a Cash deposit is bound to its terms. */
function fundingTerms(payload: MoonPayHeadlessBuyPayload, attemptId: string | undefined) {
  const { fundingIntentId, walletAddress, cryptoCurrency, network, fiatCurrency, fiatAmount } = payload;
  if (!fundingIntentId) return undefined;
  return {
    fundingIntentId,
    walletAddress,
    cryptoCurrency,
    network,
    fiatCurrency,
    fiatAmount: formatFiatAmount(fiatAmount),
    paymentMethod: getPaymentKind(payload.paymentMethod)?.type,
    attemptId,
  };
}
