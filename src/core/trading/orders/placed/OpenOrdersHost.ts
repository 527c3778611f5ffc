import { useEffect } from 'react';
import { followOpenOrders } from './followOrders';

/** Takes up the orders that an earlier run of the app has left open. Those of this run follow themselves. */
export function OpenOrdersHost(): null {
  useEffect(followOpenOrders, []);
  return null;
}
