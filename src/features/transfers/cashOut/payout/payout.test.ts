import type { RampPaymentMethod } from '@/core/sdk/funding/rampRecords';
import type { SellDepositPayload } from '@/features/ramp/web/rampWebViewPayload';
import { payoutDestination, payoutLimits } from './payoutRoute';
import { readSellDeposit } from './sellDeposit';
import { fromUsdcUnits, sendableUnits, sendingFee, toUsdcUnits } from './usdc';

let mockWallet = 'mpc';
jest.mock('@/core/wallet/walletType', () => ({ getCurrentWalletType: () => mockWallet }));
afterEach(() => {
  mockWallet = 'mpc';
});

test.each<[string, bigint | undefined]>([
  ['99.50248800', 99_502_488n],
  ['5', 5_000_000n],
  ['0.00000100', 1n],
  // Places that USDC does not have are never rounded away.
  ['1.12345678', undefined],
  ['0.0000001', undefined],
  ['0', undefined],
  ['', undefined],
  ['1e2', undefined],
  ['-5', undefined],
])('%s USDC is %s units', (amount, units) => {
  expect(toUsdcUnits(amount)).toBe(units);
});

test('a wallet sells as much as it can send with the fee, to the last cent', () => {
  for (const held of [0n, 1n, 199n, 10_049n, 10_050n, 999_999n, 100_000_000n, 123_456_789n]) {
    const most = sendableUnits(10n ** 12n, held);
    const more = most + 10_000n;
    expect(most + sendingFee(most)).toBeLessThanOrEqual(held);
    expect(more + sendingFee(more)).toBeGreaterThan(held);
    expect(most % 10_000n).toBe(0n);
  }
  expect([fromUsdcUnits(sendableUnits(100_000_000n, 100_500_000n))]).toEqual(['100']);
  mockWallet = 'none';
  expect([sendingFee(100n), sendableUnits(50_000n, 29_999n)]).toEqual([0n, 20_000n]);
});

const request: SellDepositPayload = {
  transactionId: 'sale-1',
  depositWalletAddress: `0x${'a1'.repeat(20)}`,
  cryptoCurrency: 'USDC_BASE',
  cryptoAmountExact: '25.100000',
};

test.each<[string, Partial<SellDepositPayload>]>([
  ['transaction ID is missing', { transactionId: ' ' }],
  ['transaction ID is missing', { transactionId: 'cash-out-1' }],
  ['Destination tags', { depositWalletAddressTag: '7' }],
  ['different asset', { cryptoCurrency: 'usdc' }],
  ['different asset', { cryptoCurrency: undefined }],
  ['different asset', { network: 'polygon' }],
  ['different asset', { contractAddress: request.depositWalletAddress }],
  ['invalid deposit address', { depositWalletAddress: '0x1234' }],
])('a request is refused: %s (%j)', (reason, change) => {
  const expected = { cashOutId: 'cash-out-1', currencyCode: 'usdc_base' };
  expect(readSellDeposit(request, expected)).toEqual({
    address: request.depositWalletAddress,
    amount: '25.100000',
  });
  expect(() => readSellDeposit({ ...request, ...change }, expected)).toThrow(reason);
});

test('only limits in dollars count, the least one with costs for cash, and the daily one before the largest', () => {
  const method: RampPaymentMethod = {
    id: 'ach',
    name: 'ACH',
    limits: { min: 25, max: 900, daily: 700 },
    raw: { last4: 4321 },
  };
  const route = { currencies: [], method };
  expect(payoutLimits({ ...route, fiatCurrency: 'USD' })).toEqual({
    smallestUsd: 25,
    minimumUsd: 25,
    minimumCashUsd: 26,
    maximumUsd: 700,
    mostAtOnceUsd: 700,
  });
  expect(payoutLimits({ ...route, fiatCurrency: 'EUR' })).toMatchObject({
    minimumUsd: 20,
    minimumCashUsd: 20,
    maximumUsd: 5000,
  });
  expect(payoutDestination({ ...route, fiatCurrency: 'USD' })).toBe('Bank …4321');
});
