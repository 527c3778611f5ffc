import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { RampService } from '@/core/sdk/funding/RampService';
import { NuvraError } from '@/core/sdk/NuvraError';
import { useTranslation } from '@/ui/language';
import type { PaymentFate } from '../payments/askForPayment';
import { openPayment, type Payment } from '../payments/payment';
import { isPaymentUnsettled } from '../payments/paymentSearches';
import { describePaymentSearch } from '../payments/usePaymentHold';
import { findRampStatus } from '../status/providerWords';
import type { CoinbaseHeadlessBuyPayload } from './coinbaseBuyPayload';
import { abandonPayment, type CoinbasePayment, placeOrder } from './coinbaseOrders';
import type { Task } from './useTask';

/** "returned": it was paid, and the money went back. */
type CoinbasePaymentStage = 'open' | 'committed' | 'delivered' | 'returned';

const CLOSES_AFTER_MS = 1200;

interface PaymentOptions {
  payload: CoinbaseHeadlessBuyPayload;
  ramp: RampService | undefined;
  task: Task;
  onStarted: () => void;
  /** Coinbase wants a phone number before it takes the order. */
  onPhoneNeeded: () => void;
  onCancelled: () => void;
  /** Closes the sheet. */
  onClose: () => void;
}

/**
 * One payment with Coinbase's button. Ordering costs nothing: money moves only when the person presses that button. From
 * then on nothing here offers to pay again, whatever the page or the network say.
 */
export function useCoinbasePayment({ payload, ramp, task, onClose, ...on }: PaymentOptions) {
  const { transactionDetails, partnerOrderId } = payload;
  const { fundingIntentId, countryCode, paymentMethod, destinationAddress } = payload.orderRequest;
  const { t } = useTranslation();
  const [payment, setPayment] = useState<CoinbasePayment>();
  const [stage, setStage] = useState<CoinbasePaymentStage>('open');
  /** Each showing of the button has a page of its own. One that has failed is not shown any more. */
  const [page, setPage] = useState({ key: 0, isUsable: true, isReady: false });
  const showPage = () => setPage(({ key }) => ({ key: key + 1, isUsable: true, isReady: false }));
  /** Finds out what became of it, also when the sheet has gone. */
  const attempt = useRef<Payment>(undefined);
  const isStarted = useRef(false);
  // What a page reports can come twice before anything is drawn again.
  const isCommitted = useRef(false);
  const isDelivered = useRef(false);
  const hasLeft = useRef(false);

  const notStarted = t(
    'ramp.coinbase.notStarted',
    'Coinbase checkout could not be started. Please try again.',
  );
  async function start(): Promise<void> {
    if (!ramp || isStarted.current) return;
    // What has just been cancelled may have been paid all the same.
    if (isPaymentUnsettled()) return task.setError(describePaymentSearch());
    isStarted.current = true;
    const isOpen = await task.run(notStarted, async () => {
      try {
        const opened = await placeOrder(ramp, payload);
        if (hasLeft.current) return void abandonPayment(ramp, payload, opened);
        const terms = {
          details: transactionDetails,
          methodId: paymentMethod,
          countryCode,
          walletAddress: destinationAddress,
          coinbaseOrderId: opened.orderId,
        };
        attempt.current = openPayment(ramp, terms, commit);
        setPayment(opened);
        showPage();
        on.onStarted();
      } catch (error) {
        if (error instanceof NuvraError && error.code === 'PHONE_VERIFICATION_REQUIRED') on.onPhoneNeeded();
        throw error;
      }
    });
    if (!isOpen) isStarted.current = false;
  }

  /** The order is over: another one may be started. */
  const forget = () => {
    setPayment(undefined);
    isStarted.current = false;
  };

  const commit = (orderId: string) => {
    if (isCommitted.current) return;
    isCommitted.current = true;
    attempt.current?.follow(orderId);
    setStage('committed');
    payload.onOrderCreated?.(orderId, transactionDetails);
  };

  const deliver = (reportedId: string) => {
    if (isDelivered.current) return;
    isDelivered.current = true;
    isCommitted.current = true;
    const orderId = reportedId || payment?.orderId || partnerOrderId || '';
    attempt.current?.follow(orderId);
    setStage('delivered');
    payload.onOrderCompleted?.(orderId, transactionDetails);
  };

  const take = (fate: PaymentFate | undefined) => {
    if (fate?.kind !== 'ordered') return;
    const orderId = payment?.orderId ?? '';
    if (findRampStatus(fate.order.status, 'coinbase') === 'completed') deliver(orderId);
    else commit(orderId);
  };

  const close = () => {
    payload.onClose?.();
    onClose();
  };
  const closeByItself = useEffectEvent(close);
  /** Nobody pays elsewhere before this is known. An order that nobody has paid must not block the next one. */
  const letGo = async () => {
    if (hasLeft.current) return;
    hasLeft.current = true;
    const fate = await attempt.current?.leave();
    if (fate?.kind === 'unpaid' && ramp && payment) await abandonPayment(ramp, payload, payment);
  };
  // Not only its own buttons close the sheet.
  const letGoByItself = useEffectEvent(letGo);
  useEffect(() => () => void letGoByItself(), []);
  useEffect(() => {
    if (stage !== 'delivered') return;
    const timer = setTimeout(() => closeByItself(), CLOSES_AFTER_MS);
    return () => clearTimeout(timer);
  }, [stage]);

  return {
    payment,
    stage,
    page,
    start,
    noteReady: () => setPage((shown) => ({ ...shown, isReady: true })),
    commit,
    deliver,

    /** The page is of no use any more. What comes next depends on the order, not on the page's words. */
    async fail(message: string): Promise<void> {
      setPage((shown) => ({ ...shown, isUsable: false }));
      await task.run(message, async () => {
        const fate = await attempt.current?.look();
        take(fate);
        const hasEnded = fate?.kind === 'ended';
        if (hasEnded && isCommitted.current) setStage('returned');
        else if (hasEnded) forget();
        // A payment that was made, and of which no end is known, is still on its way.
        if (hasEnded || !isCommitted.current) throw new Error(message);
      });
    },

    /** Shows the button again. Only when the last order has ended does it belong to a new one. */
    retry() {
      if (isCommitted.current) return;
      if (!payment) return void start();
      showPage();
    },

    async cancel(): Promise<void> {
      if (isCommitted.current) return;
      const failure = t(
        'ramp.coinbase.notCancelled',
        'Coinbase checkout could not be cancelled safely. Please try again.',
      );
      const isCancelled = await task.run(failure, async () => {
        if (!ramp || !fundingIntentId || !payment?.attemptId) return;
        await ramp.abandonFundingIntentCheckout(fundingIntentId, payment.attemptId);
      });
      if (!isCancelled || isCommitted.current) return;
      // The backend may have agreed only because it had not heard of the payment yet.
      attempt.current?.learn({ refusedAt: Date.now() });
      void attempt.current?.leave();
      attempt.current = undefined;
      forget();
      on.onCancelled();
      if (payload.skipReview) close();
    },

    /** The person closes the sheet, at any time. */
    leave() {
      void letGo();
      close();
    },
  };
}
