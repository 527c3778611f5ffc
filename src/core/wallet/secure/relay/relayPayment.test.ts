/*
 * Pins down how far a payment may grow through fees. The first table gives no dollar value, so the
 * currency alone decides; the second prices a coin by what it brings.
 */
import { mostOfPayment } from './relayPayment';

// The dollar rows fit two dollars plus a twentieth: 25 USDC gets 2 + 1.25 and ends at 28.25.
// Unpriced coins get the twentieth alone, so 4 POL ends at 4.2.
test.each([
  ['25 USDC on Base', 8453, '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913', 25_000_000n, 28_250_000n],
  ['1 USDT on BNB Chain', 56, '0x55d398326f99059ff775485246999027b3197955', 10n ** 18n, 305n * 10n ** 16n],
  ['10 USDC on Solana', 792703809, 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v', 10_000_000n, 12_500_000n],
  ['8 dollars on the exchange', 1337, `0x${'0'.repeat(32)}`, 800_000_000n, 1_040_000_000n],
  ['25 USDG on Robinhood', 4663, '0x5fc5360d0400a0fd4f2af552add042d716f1d168', 25_000_000n, 28_250_000n],
  // Of what nobody prices, no room in dollars can be counted.
  ['4 POL', 137, `0x${'0'.repeat(40)}`, 4n * 10n ** 18n, 42n * 10n ** 17n],
  ['100 AERO', 8453, '0x940181a94a35a4569e4529a3cdfb74e38fd98631', 100n * 10n ** 18n, 105n * 10n ** 18n],
])('%s may cost no more than its room for costs', (_, originChainId, originCurrency, amount, most) => {
  expect(mostOfPayment({ originChainId, originCurrency, amount: String(amount) })).toBe(most);
});

test.each([
  ['$8', 8, 26n],
  ['$0.95', 0.95, 30n],
  // A false price.
  ['one cent', 0.01, 30n],
])('2 coins that bring %s may cost $2 more, but never half as much again', (_, bringsUsd, tenths) => {
  // At $8 a dollar is 0.25 coins, so the room is 0.5 + 0.1 and the most is 2.6.
  const coins = {
    originChainId: 137,
    originCurrency: `0x${'0'.repeat(40)}`,
    amount: String(2n * 10n ** 18n),
  };
  expect(mostOfPayment({ ...coins, bringsUsd })).toBe(tenths * 10n ** 17n);
});
