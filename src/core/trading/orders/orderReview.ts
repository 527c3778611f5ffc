import { compareTrade, type OrderData, reviewOrder } from '@/core/chains/venue/orderReviews';
import { ROUNDING } from '@/core/wallet/signing/costRoom';
import type { UnifiedOrderRequest } from './unifiedOrder';

const toMillionths = (value: number): bigint => BigInt(Math.round(value * 1_000_000));

/** The order as it was on screen: its outcome, its price, and the most that it may cost. `makers` may pay for it. */
export const reviewRequest = <Data extends OrderData>(
  request: UnifiedOrderRequest,
  makers: readonly (string | null | undefined)[],
) =>
  reviewOrder<Data>({
    subject: 'order',
    makers,
    compare(order) {
      // The price is the limit that was shown, whatever slippage the request allows for.
      const { side, outcomeTokenId: tokenId, size, price, usdcAmount, strategy } = request;
      const most = toMillionths(side === 0 ? (usdcAmount ?? size * price) : size);
      const [traded, wanted] = [side === 0 ? order.gets : order.gives, toMillionths(size)];
      return [
        ...compareTrade(order, { side, tokenId, most, price: toMillionths(price) }),
        // A market order may be cut down to what the venue's fee leaves.
        strategy === 'LIMIT' && traded + ROUNDING <= wanted && `${traded} shares instead of ${wanted}`,
      ];
    },
  });
