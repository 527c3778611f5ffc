/*
 * Follows a holding from the receipt of an order to its collection. Receipts are first judged for
 * what they prove, then applied to a held position as a buy or a sale; after that come the
 * holdings of a whole round, what can be collected of them, and when an order counts as settled.
 * Positions, rounds and receipts come from the fixture, with just the fields that matter to a case
 * overridden, so no case depends on another having run before.
 */
import { applyBuyFillReceipt, applySellFillReceipt, classifyImmediateBuyReceipt } from './fills';
import { readOrderStanding } from './orderStanding';
import { getUpOrDownRedeemParams, resolveUpOrDownPositions } from './roundPositions';
import { aPosition, aReceipt, aRound } from './rounds.fixture';

const bought = {
  side: 'UP',
  tokenId: 'up-token',
  marketSlug: 'btc-1',
  conditionId: '0xc',
  outcomeIndex: 0,
  redeemable: false,
} as const;

// A stated UNFILLED wins over the amounts beside it, while PARTIALLY_FILLED counts as filled.
// 0.005 shares for 0.003 dollars would make a valid price of 0.6 but lie below ORDER_DUST, and an
// average price of 1.2 is refused because a share costs 1 at most.
test.each([
  [aReceipt(10, 5), 'FILLED'],
  [aReceipt(10, 5, { state: 'PARTIALLY_FILLED' }), 'FILLED'],
  [aReceipt(10, 5, { state: 'UNFILLED' }), 'UNFILLED'],
  [aReceipt(0.005, 0.003), 'PENDING'],
  [aReceipt(10, 5, { averagePrice: 1.2 }), 'PENDING'],
  [aReceipt(10, null), 'PENDING'],
  [undefined, 'PENDING'],
])('%j is %s', (receipt, expected) => {
  expect(classifyImmediateBuyReceipt(receipt)).toBe(expected);
  // What proves no fill changes no holding.
  const held = aPosition();
  if (expected !== 'FILLED') {
    expect([applyBuyFillReceipt(held, bought, receipt), applySellFillReceipt(held, receipt)]).toEqual([
      held,
      held,
    ]);
    // With nothing held before, an unproven buy must not create a holding.
    expect(applyBuyFillReceipt(null, bought, receipt)).toBeNull();
  }
});

test('buying adds up, and the other side is a holding of its own', () => {
  // The 10 shares held for 4 dollars gain 10 for 5, so the entry price is worked out anew as 9 /
  // 20 = 0.45.
  expect(applyBuyFillReceipt(aPosition(), bought, aReceipt(10, 5))).toEqual(
    aPosition({ shares: 20, costBasis: 9, entryPrice: 0.45 }),
  );
  const down = { ...bought, side: 'DOWN', tokenId: 'down-token', outcomeIndex: 1 } as const;
  expect(applyBuyFillReceipt(aPosition(), down, aReceipt(10, 5))).toEqual({
    ...down,
    shares: 10,
    costBasis: 5,
    entryPrice: 0.5,
  });
});

test('selling leaves the rest at its cost, and less than can be sold counts as nothing', () => {
  const held = aPosition({ costBasis: 6, entryPrice: 0.6 });
  // Cost shrinks in step with the shares, 6 * 6 / 10 = 3.6. The 1 dollar received plays no part,
  // so the entry price stays at 0.6.
  expect(applySellFillReceipt(held, aReceipt(4, 1))).toEqual({ ...held, shares: 6, costBasis: 3.6 });
  expect(applySellFillReceipt(held, aReceipt(10, 1))).toBeNull();
  // 17.857142 - 17.85 leaves 0.007142, which is below ORDER_DUST.
  expect(applySellFillReceipt(aPosition({ shares: 17.857142 }), aReceipt(17.85, 9))).toBeNull();
});

describe('what is held of a round', () => {
  // The first record names no condition and no outcome index, so its token has to tie it to the
  // round. The last belongs to another condition and must drop out.
  const records = [
    { tokenId: 'down-token', size: 3, avgPrice: 0.4, redeemable: true },
    { tokenId: 'up-token', conditionId: '0xc', size: 10, avgPrice: 0.5, redeemable: true, isNegRisk: true },
    { tokenId: 'other', conditionId: '0xd', outcomeIndex: 0, size: 10, avgPrice: 0.5 },
  ];
  const resolve = (local = {}) => resolveUpOrDownPositions(aRound(), records, local);

  test('comes from the list, Up first', () => {
    expect(resolve()).toEqual([
      aPosition({ costBasis: 5, entryPrice: 0.5, redeemable: true, negativeRisk: true }),
      aPosition({
        side: 'DOWN',
        tokenId: 'down-token',
        outcomeIndex: 1,
        shares: 3,
        costBasis: 1.2,
        redeemable: true,
      }),
    ]);
    const rest = [{ tokenId: 'up-token', size: 0.007142, avgPrice: 0.5 }];
    expect(resolveUpOrDownPositions(aRound(), rest, {})).toEqual([]);
  });

  test('is what an order has just made of it, until the list follows', () => {
    // Results of orders are keyed by token: null hides the 10 listed UP shares, and 8 replaces the
    // listed 3.
    const sold = resolve({ 'up-token': null, 'down-token': aPosition({ side: 'DOWN', shares: 8 }) });
    expect(sold).toMatchObject([{ side: 'DOWN', shares: 8, redeemable: true }]);
  });
});

test('only what won, or was split, can be collected', () => {
  const won = aPosition({ redeemable: true, negativeRisk: true });
  const params = { conditionId: '0xc', tokenId: 'up-token', size: 10, outcomeIndex: 0, negativeRisk: true };
  expect(getUpOrDownRedeemParams(won, 'UP')).toEqual(params);
  expect(getUpOrDownRedeemParams(won, 'SPLIT')).toEqual(params);
  expect(getUpOrDownRedeemParams(won, 'DOWN')).toBeNull();
  expect(getUpOrDownRedeemParams(aPosition(), 'UP')).toBeNull();
  expect(getUpOrDownRedeemParams(undefined, 'UP')).toBeNull();
});

// The last column tells whether the receipt is handed on as proof. UNMATCHED without a receipt
// stands at unfilled yet settles nothing. ORDER_STATUS_LIVE has to be read as an open status, or
// its UNFILLED receipt would end the order too early.
test.each([
  ['CONFIRMED', aReceipt(10, 5), 'confirmed', true],
  ['MATCHED', undefined, 'matched', false],
  ['MINED', aReceipt(null, null), 'mined', false],
  ['CANCELLED', aReceipt(0, 0, { state: 'UNFILLED' }), 'unfilled', true],
  // It may still be matched.
  ['DELAYED', aReceipt(0, 0, { state: 'UNFILLED' }), 'checking_order', false],
  ['LIVE', aReceipt(0, 0, { state: 'UNFILLED' }), 'checking_order', false],
  ['ORDER_STATUS_LIVE', aReceipt(0, 0, { state: 'UNFILLED' }), 'checking_order', false],
  // Its trade may still be confirmed.
  ['FAILED', aReceipt(10, 5), 'checking_order', false],
  ['REJECTED', undefined, 'failed', false],
  ['UNMATCHED', undefined, 'unfilled', false],
  // Part of it may have traded before.
  ['CANCELLED', undefined, 'checking_order', false],
])('%s with %j stands at %s', (status, fillReceipt, stage, isSettled) => {
  const standing = readOrderStanding({ status, fillReceipt });
  expect(standing.stage).toBe(stage);
  expect(standing.fillReceipt).toBe(isSettled ? fillReceipt : undefined);
});
