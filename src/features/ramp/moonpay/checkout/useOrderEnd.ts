import { useEffect } from 'react';
import { isTerminalRampStatus, useTransactionStatus } from '../../status/transactionStatus';
import type { CheckoutState } from './checkoutRun';
import type { MoonPayCheckout } from './moonPayCheckout';

/** Tells the checkout how its order has ended, so that it never says something else than the banner above it. */
export function useOrderEnd(checkout: MoonPayCheckout, { end }: CheckoutState): void {
  const ended = useTransactionStatus(({ activeTransaction: order }) =>
    order && order.id === end?.orderId && isTerminalRampStatus(order.status) ? order : null,
  );
  useEffect(() => {
    if (ended) checkout.hearOrder(ended);
  }, [checkout, ended]);
}
