import { messageOf } from '@/core/errorMessage';
import { isHttpsUrl } from '@/core/sdk/trustedHosts';
import type { WebViewMessage, WebViewRequest } from '@/platform/webViewProps';
import { t } from '@/ui/language';
import { isContactLink, isInternalDocumentUrl, openOutside, shouldOpenExternalUrl } from './outsideLinks';
import { parseMessage, parseSellDepositUrl, type RampWebViewMessage } from './rampMessages';
import {
  getRampOrderLifecycleAction,
  isTrustedRampMessageSource,
  parseRampNavigationEvent,
} from './rampNavigation';
import type { RampWebViewPayload, SellDepositPayload } from './rampWebViewPayload';

export interface RampCheckoutState {
  isLoading: boolean;
  /** The page did not come, or takes too long. It may still do so. */
  isMissing: boolean;
  /** What went wrong, in the words of the page or of the caller. */
  error?: string;
  isSubmittingDeposit: boolean;
  /** Somebody is asking whether the page that failed has been paid. */
  isChecking: boolean;
  /** Money may be on its way: the page must not be started again. */
  isCommitted: boolean;
}

export const OPENED: RampCheckoutState = {
  isLoading: true,
  isMissing: false,
  isSubmittingDeposit: false,
  isChecking: false,
  isCommitted: false,
};

const LONGEST_LOAD_MS = 60_000;
const CREATED_EVENTS = ['ONRAMP_API.COMMIT_SUCCESS', 'ONRAMP_API.POLLING_START'];
const CREATED_STATUSES = [
  'ORDER_CREATED',
  'PENDING',
  'WAITINGPAYMENT',
  'WAITING_PAYMENT',
  'WAITINGAUTHORIZATION',
  'WAITING_AUTHORIZATION',
];
const COMPLETED_EVENTS = ['ONRAMP_WIDGET_TX_COMPLETED', 'ONRAMP_API.POLLING_SUCCESS'];
const COMPLETED_STATUSES = ['COMPLETED', 'ORDER_COMPLETED'];
const ERROR_EVENTS = ['ONRAMP_API.LOAD_ERROR', 'ONRAMP_API.COMMIT_ERROR', 'ONRAMP_API.POLLING_ERROR'];

/**
 * Turns what a provider's page posts, and where it goes, into the few outcomes that its caller knows. It lives as long as
 * its sheet: each outcome is reported once, however often the page repeats itself.
 */
export function createRampCheckout(
  payload: RampWebViewPayload,
  show: (change: Partial<RampCheckoutState>) => void,
) {
  const { partnerOrderId, trustedRedirectUrl, trustedWidgetOrigin, onSellDepositRequested } = payload;
  const deposits = new Set<string>();
  let isLoadReported = false;
  let isOrderReported = false;
  let isCompletionReported = false;
  let isReturnReported = false;
  let watchdog: ReturnType<typeof setTimeout> | undefined;
  const stopWatchdog = () => clearTimeout(watchdog);

  const fail = (message: string) => {
    show({ error: message });
    payload.onError?.(message);
  };
  const reportCreated = (orderId: string) => {
    if (isOrderReported) return;
    isOrderReported = true;
    show({ isCommitted: true });
    payload.onOrderCreated?.(orderId);
  };
  const reportCompleted = (orderId: string) => {
    if (isCompletionReported) return;
    isCompletionReported = true;
    show({ isCommitted: true });
    payload.onOrderCompleted?.(orderId);
  };

  const handOffDeposit = async (deposit: SellDepositPayload) => {
    const { transactionId, depositWalletAddress, cryptoAmountExact, cryptoAmount } = deposit;
    const key = [transactionId, depositWalletAddress, cryptoAmountExact ?? cryptoAmount]
      .filter(Boolean)
      .join(':');
    if (deposits.has(key)) return;
    // Before anything else: a repeated request must not send the money twice, not even after a failure.
    deposits.add(key);
    show({ isSubmittingDeposit: true, isCommitted: true });
    try {
      await onSellDepositRequested?.(deposit);
    } catch (error) {
      fail(messageOf(error) ?? t('ramp.checkout.depositFailed', 'Failed to submit sell deposit'));
    } finally {
      show({ isSubmittingDeposit: false });
    }
  };

  const handleMessage = (message: RampWebViewMessage) => {
    const event = message.event?.toUpperCase() ?? '';
    const status = message.status?.toUpperCase() ?? '';
    if (event === 'ONRAMP_API.LOAD_SUCCESS') return endLoad();
    if (event === 'ONRAMP_API.LOAD_PENDING') return;
    if (ERROR_EVENTS.includes(event)) {
      stopWatchdog();
      if (event === 'ONRAMP_API.COMMIT_ERROR') payload.onUnpaid?.();
      return fail(message.errorMessage ?? t('ramp.checkout.pageFailed', 'Ramp checkout failed'));
    }
    if (event === 'ONRAMP_API.CANCEL') {
      stopWatchdog();
      payload.onUnpaid?.();
      return payload.onClose();
    }
    if (message.sellDeposit && onSellDepositRequested) void handOffDeposit(message.sellDeposit);

    const orderId = message.orderId ?? partnerOrderId;
    if (!orderId) return;
    // Many pages say in one message that an order was created and that it is complete. Only the first is certain.
    if (
      event.includes('ORDER_CREATED') ||
      CREATED_EVENTS.includes(event) ||
      CREATED_STATUSES.includes(status)
    ) {
      if (event === 'ONRAMP_API.COMMIT_SUCCESS') endLoad();
      reportCreated(orderId);
    } else if (
      event.includes('ORDER_COMPLETED') ||
      COMPLETED_EVENTS.includes(event) ||
      COMPLETED_STATUSES.includes(status)
    ) {
      stopWatchdog();
      if (trustedRedirectUrl) reportCreated(orderId);
      else reportCompleted(orderId);
    }
  };

  /** Whether this is the return address, which then has been dealt with. */
  const hasReturned = (url: string): boolean => {
    const event = trustedRedirectUrl ? parseRampNavigationEvent(url, trustedRedirectUrl) : null;
    if (!event) return false;
    if (onSellDepositRequested) {
      const sellDeposit = parseSellDepositUrl(url);
      if (sellDeposit) handleMessage({ sellDeposit });
      return true;
    }
    if (!isOrderReported) {
      endLoad();
      const orderId = event.orderId ?? partnerOrderId;
      if (orderId && getRampOrderLifecycleAction(event) === 'created') reportCreated(orderId);
    }
    if (!isReturnReported) {
      isReturnReported = true;
      payload.onReturned?.();
    }
    return true;
  };

  const beginLoad = () => {
    stopWatchdog();
    watchdog = setTimeout(() => show({ isMissing: true }), LONGEST_LOAD_MS);
  };
  const endLoad = () => {
    stopWatchdog();
    show({ isLoading: false, isMissing: false });
    if (!isLoadReported) payload.onLoaded?.();
    isLoadReported = true;
  };

  return {
    beginLoad,
    endLoad,
    hasReturned,
    stop: stopWatchdog,

    hear({ data, sourceUrl }: WebViewMessage) {
      if (trustedWidgetOrigin && !isTrustedRampMessageSource(sourceUrl, trustedWidgetOrigin)) return;
      const message = parseMessage(data);
      if (message) handleMessage(message);
    },

    /** The gate of the page. */
    isAllowed(url: string, request: WebViewRequest): boolean {
      if (trustedWidgetOrigin && !request.isTopFrame) return isInternalDocumentUrl(url) || isHttpsUrl(url);
      if (hasReturned(url)) return false;
      if (shouldOpenExternalUrl(url, request)) {
        openOutside(url);
        return false;
      }
      return !trustedWidgetOrigin || isTrustedRampMessageSource(url, trustedWidgetOrigin);
    },

    /** The address that the page now shows. */
    noteAddress(url: string) {
      if (url === '' || hasReturned(url)) return;
      if (isContactLink(url)) return openOutside(url);
      if (trustedRedirectUrl || trustedWidgetOrigin) return;
      const sellDeposit = parseSellDepositUrl(url);
      if (sellDeposit) handleMessage({ sellDeposit });
    },

    /** Nothing came. Nothing is known to be wrong with the order. */
    failToLoad() {
      stopWatchdog();
      show({ isMissing: true });
    },
  };
}
