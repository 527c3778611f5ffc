/*
 * Prints the buy sides of two opposite outcomes, each asked for without an index and with its own.
 */
import { getBuySides } from '@/features/trade/buy/buySides';
import { aResult } from './answers/searchRecords.fixture';
import { buildQuickBuyPayload } from './results/quickBuy';
test('x', () => {
  // Each names the other's token as its opposite, by which the rival's label is found.
  const o = [
    { id: 'a', label: 'Up', price: 0.4, tokenId: 'u', noTokenId: 'd', conditionId: 'c' },
    { id: 'b', label: 'Down', price: 0.6, tokenId: 'd', noTokenId: 'u', conditionId: 'c' },
  ];
  const row = aResult({ quickOutcomes: o });
  for (const [i, one] of o.entries()) {
    const p = buildQuickBuyPayload(row, one);
    if (p) for (const k of [undefined, i]) process.stdout.write(`${JSON.stringify(getBuySides(p, k), null, 1)}\n`);
  }
});
