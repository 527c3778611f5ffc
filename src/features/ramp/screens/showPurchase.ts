import type { RampTransactionDetails } from '../buy/buyFlowTypes';
import { useTransactionStatus } from '../status/transactionStatus';

/** Shows how an order is going, from now until its end, on every screen. */
export function showPurchase(orderId: string, details: RampTransactionDetails): void {
  useTransactionStatus.getState().showTransaction({
    id: orderId,
    type: 'buy',
    status: 'pending',
    provider: details.provider,
    token: details.token,
    amount: details.amount || '0',
    fiatAmount: details.fiatAmount,
    fiatCurrency: details.fiatCurrency,
    externalTransactionId: details.partnerOrderId || null,
  });
}
