/*
 * Checks which second limit order counts as a repeat of one still without an answer. Each row
 * builds two orders, every one against its own best offer, keeps the first as open and asks
 * `refuseRepeat` about the second.
 */
import { startTestApp } from '@test/testApp';
import { queryClient } from '@/core/query';
import { predictionOrderBookQueryKey } from '@/core/realtime/orderBook/usePolymarketOrderBook';
import { serverNow } from '@/core/serverClock';
import { fillsAtOnce } from './fillsAtOnce';
import { keepOpenOrder } from './openOrders';
import { refuseRepeat } from './repeatedOrder';

/**
 * `isSuggested` makes an order count as at the market whatever the book says, as for a sale at
 * 0.49 with the best bid at 0.48.
 */
type Order = readonly [size: number, price: number, bestOffer: number, isSuggested?: boolean];

// 20 × 0.5 and 19.6 × 0.51 both come to about 10 dollars, so the second is refused. The ladder's
// 25.64 × 0.39 does too, but passes: bids waiting at different prices are separate orders.
test.each<[string, side: 0 | 1, first: Order, next: Order, isRefused: boolean]>([
  ['the same dollars, once the price has moved', 0, [20, 0.5, 0.5], [19.6, 0.51, 0.51], true],
  ['the same dollars, once it has moved down', 0, [20, 0.5, 0.5], [20.41, 0.49, 0.49], true],
  ['twice the dollars', 0, [20, 0.5, 0.5], [39.2, 0.51, 0.51], false],
  ['a bid that waits below the market', 0, [20, 0.5, 0.5], [25, 0.4, 0.5], false],
  ['the next step of a ladder', 0, [25, 0.4, 0.5], [25.64, 0.39, 0.5], false],
  ['the same step', 0, [25, 0.4, 0.5], [25, 0.4, 0.5], true],
  ['a sale of the same shares', 1, [20, 0.48, 0.48], [20, 0.4, 0.45], true],
  [
    'a sale of the same, each at the price that its screen filled in',
    1,
    [20, 0.49, 0.48, true],
    [20, 0.48, 0.47, true],
    true,
  ],
  ['one at a price of the person’s own', 1, [20, 0.49, 0.48, true], [20, 0.55, 0.48], false],
  ['a sale of others', 1, [20, 0.48, 0.48], [10, 0.48, 0.48], false],
])('after a limit order without an answer, %s', async (_, side, first, next, isRefused) => {
  const { person } = await startTestApp();
  const tokenId = '7';
  const toOrder = ([size, price, bestOffer, isSuggested]: Order) => {
    const levels = { [side === 0 ? 'asks' : 'bids']: [{ price: bestOffer, size: 100 }] };
    // Must precede `fillsAtOnce`, which gets only the terms, not the book.
    queryClient.setQueryData(predictionOrderBookQueryKey(tokenId), levels);
    const terms = { accountId: 'mpc', platform: 'polymarket', marketId: '0xabc', tokenId, side, size, price };
    return { ...terms, strategy: 'LIMIT', isAtMarket: isSuggested || fillsAtOnce(terms) } as const;
  };
  keepOpenOrder(person.id, { ...toOrder(first), orderId: '0x1', sentAt: serverNow() });
  // Nothing has been asked for long yet, so a match rejects without awaiting the look-up.
  const repeat = refuseRepeat(toOrder(next)).then(
    () => false,
    () => true,
  );
  expect(await repeat).toBe(isRefused);
});
