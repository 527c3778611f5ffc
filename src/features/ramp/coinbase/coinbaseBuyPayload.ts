import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { RampTransactionDetails } from '../buy/buyFlowTypes';
import type { CoinbaseHeadlessQuoteRequest } from '../quotes/coinbaseQuote';
import type { RampMoney } from '../quotes/rampQuote';

export interface CoinbaseHeadlessBuyPayload {
  /** The purchase as Coinbase's calls take it. */
  orderRequest: CoinbaseHeadlessQuoteRequest;
  transactionDetails: RampTransactionDetails;
  /** The app's own order id. */
  partnerOrderId?: string;
  /** What the reviewed offer charges in all; fees may come on top of the amount. */
  total?: RampMoney;
  /** The offer has been reviewed already: the payment starts at once. */
  skipReview?: boolean;
  /** The payment is made: from now on the order is followed. Called once. */
  onOrderCreated?: (orderId: string, details: RampTransactionDetails) => void;
  /** The purchase has arrived. Called once. */
  onOrderCompleted?: (orderId: string, details: RampTransactionDetails) => void;
  /** The sheet closes. */
  onClose?: () => void;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.COINBASE_HEADLESS_BUY]: CoinbaseHeadlessBuyPayload;
  }
}
