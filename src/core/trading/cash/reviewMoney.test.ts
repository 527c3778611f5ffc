import { termsWith } from '../purchases/purchase.fixture';
import { formatTradeMoney, getBuyCostSummary, purchaseCashLabel, reviewUnits } from './reviewMoney';

test('amounts are read exactly, or not at all', () => {
  expect([0, '12', '0.12345678', 1.005, '0.004999', '2436.29'].map(formatTradeMoney)).toEqual([
    '$0.00',
    '$12.00',
    '$0.12',
    '$1.01',
    '$0.00',
    '$2,436.29',
  ]);
  const invalid = ['1.123456789', '-1', -1, '1e3', '.5', '5.', '', null, Number.NaN, 1e21];
  expect(invalid.map(reviewUnits)).toEqual(invalid.map(() => null));
});

const funding = {
  sourcePocket: 'hyperliquid_owner_usdc',
  targetPocket: 'polymarket_managed_pusd',
  debitUsd: '5.05',
  minimumCreditUsd: '5',
  explicitFeesUsd: '0.03',
  impactUsd: '0.05',
} as const;

test.each([
  [{ funding, maximumPrice: '0.523401' }, ['Fees $0.11', '$10.13', '$0.13', 'Up to 52.35¢ / share']],
  [{ estimatedVenueFeeUsd: '0.004' }, ['Fees < $0.01', '$10.00', '< $0.01', 'Up to 50¢ / share']],
  [{ estimatedVenueFeeUsd: '0', maximumPrice: '1' }, ['Fees $0.00', '$10.00', '$0.00', '—']],
  [{ estimatedVenueFeeUsd: null, maximumPrice: '0' }, ['Fees —', '—', '—', '—']],
  [undefined, ['Fees —', '—', '—', 'Up to 7¢ / share']],
])('the cost rows of $10 with %j', (terms, texts) => {
  const { feeLabel, rows } = getBuyCostSummary(terms && { terms: termsWith(terms) }, reviewUnits(10), 0.07);
  expect([feeLabel, ...rows.map(({ value }) => value)]).toEqual(texts);
});

test('cash that was not read is never shown as an amount', () => {
  expect([
    purchaseCashLabel('115.008', 75, true),
    purchaseCashLabel('115.008', 75.008, false),
    purchaseCashLabel(null, 75, true, true),
    purchaseCashLabel(null, 75, true),
  ]).toEqual(['$115.00 available', '$75.00 available', 'Balance updating…', 'Balance unavailable']);
});
