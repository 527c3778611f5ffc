import { ScrollView } from 'react-native';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { useSheetPayload } from '@/frame/sheets/sheetStore';
import { useTranslation } from '@/ui/language';
import { MoonPayHeadlessBuyCheckout } from './checkout/MoonPayHeadlessBuyCheckout';
import { MoonPayGuestSetup } from './guest/MoonPayGuestSetup';
import { MoonPayKit } from './kit/MoonPayKit';
import type { MoonPayHeadlessBuyPayload } from './moonPayBuyPayload';
import { CheckoutLoading, ErrorState } from './pieces/CheckoutStates';
import { MoonPayCheckoutShell } from './pieces/MoonPayCheckoutShell';
import { useMoonPaySession } from './useMoonPaySession';

/** Pays a purchase by card, Apple Pay or Google Pay inside the app, with the provider's own frames. */
export function MoonPayHeadlessBuySheet({ scrollRef }: SheetControls) {
  const payload = useSheetPayload(SHEET_IDS.MOONPAY_HEADLESS_BUY);
  if (!payload) return null;
  return <Purchase key={payload.partnerOrderId} payload={payload} scrollRef={scrollRef} />;
}

function Purchase({
  payload,
  scrollRef,
}: { payload: MoonPayHeadlessBuyPayload } & Pick<SheetControls, 'scrollRef'>) {
  const { t } = useTranslation();
  const { session, isCreating, error, isHandedOver, guest, ...checkout } = useMoonPaySession(payload);
  const close = () => {
    payload.onClose?.();
    void dismissSheet(SHEET_IDS.MOONPAY_HEADLESS_BUY).catch(() => undefined);
  };
  const title = t('ramp.moonpay.title', 'MoonPay Checkout');

  if (isHandedOver) return null;
  if (!session && !guest) {
    return (
      <MoonPayCheckoutShell title={t('ramp.moonpay.guest.shellTitle', 'MoonPay checkout')} onClose={close}>
        <ScrollView ref={scrollRef} nestedScrollEnabled keyboardShouldPersistTaps="handled">
          <MoonPayGuestSetup onContinue={checkout.decideGuest} />
        </ScrollView>
      </MoonPayCheckoutShell>
    );
  }
  if (session && !isCreating) {
    const purchase = {
      ...payload,
      session,
      partnerOrderId: session.partnerOrderId ?? payload.partnerOrderId,
    };
    return (
      <MoonPayKit key={session.sessionToken} session={session} appearance="dark">
        <MoonPayHeadlessBuyCheckout
          payload={purchase}
          scrollRef={scrollRef}
          onClose={close}
          onRestartSession={checkout.requestSession}
          canAcceptTerms={guest?.guestCheckout === true}
          onTermsRequired={checkout.askTermsAgain}
        />
      </MoonPayKit>
    );
  }
  return (
    <MoonPayCheckoutShell title={title} onClose={close}>
      {error && !isCreating ? (
        <ErrorState message={error} onRetry={checkout.requestSession} />
      ) : (
        <CheckoutLoading message={t('ramp.moonpay.preparingCheckout', 'Preparing MoonPay checkout')} />
      )}
    </MoonPayCheckoutShell>
  );
}
