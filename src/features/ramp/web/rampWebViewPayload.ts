import type { SHEET_IDS } from '@/frame/sheets/sheetIds';

/** A provider's request that the app sends crypto to it. Texts are as the provider wrote them. */
export interface SellDepositPayload {
  depositWalletAddress: string;
  depositWalletAddressTag?: string;
  /** Decimal text. */
  cryptoAmountExact?: string;
  cryptoAmount?: number;
  cryptoCurrency?: string;
  network?: string;
  contractAddress?: string;
  /** The provider's own id of the sale. */
  transactionId?: string;
  /** The app's order id, as the provider repeats it. */
  externalTransactionId?: string;
  fiatCurrency?: string;
  fiatAmount?: number;
}

/** A provider's own checkout page. What it reports is the page's word only: the order itself is looked up. */
export interface RampWebViewPayload {
  /** Missing while the page is still being prepared. */
  widgetUrl?: string;
  /** "MoonPay". */
  providerName?: string;
  /** The app's own order id; stands in when the page names none. */
  partnerOrderId?: string;
  /** Where the provider sends the page at the end. Reaching it is a signal; it never loads. */
  trustedRedirectUrl?: string;
  /** The page may not leave this origin. */
  trustedWidgetOrigin?: string;
  /** The page is there, and may be paid on. Called once. */
  onLoaded?: () => void;
  /** The provider has the order. Called once. */
  onOrderCreated?: (orderId: string) => void;
  onOrderCompleted?: (orderId: string) => void;
  /** The page says that the payment has failed or was cancelled. */
  onUnpaid?: () => void;
  /** The page has reached its return address, and the order is reported: there is nothing more to see. */
  onReturned?: () => void;
  /** The person or the page has ended the checkout. The caller closes the sheet. */
  onClose: () => void;
  onError?: (message: string) => void;
  /** Asked before a page that has failed is started again: false when it may have been paid. */
  onRetry?: () => Promise<boolean>;
  /** Starts the checkout again; offered when the page gets stuck. */
  onRetryCheckout?: () => void;
  /** Makes this a sale: called once for each deposit that the provider asks for. */
  onSellDepositRequested?: (deposit: SellDepositPayload) => Promise<unknown>;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.RAMP_WEBVIEW]: RampWebViewPayload;
  }
}
