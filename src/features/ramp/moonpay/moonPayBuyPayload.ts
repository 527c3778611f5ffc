import type { MoonPaySession, RampPaymentMethod } from '@/core/sdk/funding/rampRecords';
import type { SHEET_IDS } from '@/frame/sheets/sheetIds';

/** A purchase to pay for inside the app, with the provider's own frames. */
export interface MoonPayHeadlessBuyPayload {
  paymentMethod: RampPaymentMethod;
  fiatCurrency: string;
  fiatAmount: number;
  cryptoCurrency: string;
  network: string;
  walletAddress: string;
  partnerOrderId: string;
  fundingIntentId?: string;
  /** Where the person is. */
  countryCode?: string;
  session?: MoonPaySession;
  /** Opens the provider's hosted page instead. The sheet has gone by then. */
  onFallbackToWidget?: (error: unknown) => void | Promise<void>;
  /** The provider has the purchase: from now on it is followed by this id. */
  onOrderCreated?: (orderId: string) => void;
  /** The person has closed the sheet. */
  onClose?: () => void;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.MOONPAY_HEADLESS_BUY]: MoonPayHeadlessBuyPayload;
  }
}
