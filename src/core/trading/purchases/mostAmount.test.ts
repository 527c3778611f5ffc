import type { PredictionPurchaseTerms } from '@/core/predictions/purchases/purchaseRecords';
import { DOLLAR, needUnits } from '../cash/reviewMoney';
import { findMostAmount } from './mostAmount';
import { termsWith } from './purchase.fixture';

/** How a service charges: a part of the amount, and some dollars each time for the venue and for moving cash. */
type Costs = readonly [share: number, fixed: number, transfer: number];

const CASH = { atVenue: 75, total: 115 };
const UNITS = { atVenue: 75n * DOLLAR, total: 115n * DOLLAR };
const up = (dollars: number) => Math.ceil(dollars * 100 - 1e-9) / 100;
const dollars = (units: bigint) => Number(units) / 1e8;

/** Nothing where there is too little cash. */
function quote(amount: number, [share, fixed, transfer]: Costs): PredictionPurchaseTerms | undefined {
  const fee = up(amount * share + fixed);
  const missing = amount + fee - CASH.atVenue;
  const debit = missing > 0 ? up(missing + transfer) : 0;
  if (debit > CASH.total - CASH.atVenue) return undefined;
  const text = (value: number) => value.toFixed(6);
  return termsWith({
    requestedNotionalUsd: text(amount),
    venueFeeReserveUsd: text(fee),
    funding:
      missing > 0
        ? {
            sourcePocket: 'hyperliquid_owner_usdc',
            targetPocket: 'polymarket_managed_pusd',
            debitUsd: text(debit),
            minimumCreditUsd: text(missing),
            explicitFeesUsd: '0',
            impactUsd: '0.03',
          }
        : null,
  });
}

test.each<Costs>([
  [0, 0, 0],
  [0.008, 0, 0.03],
  [0.036, 0.3, 0.03],
  [0.02, 0, 0.33],
])('"Max" can be bought where services charge %s of it, $%s and $%s', (...costs) => {
  for (const earlier of [undefined, 1, 10, 74, 76, 100]) {
    const first = findMostAmount(UNITS, {
      terms: earlier === undefined ? undefined : quote(earlier, costs),
      price: 0.5,
    });
    const terms = quote(dollars(first), costs);
    expect([earlier, terms]).toEqual([earlier, expect.anything()]);
    // Once it has a quote of its own, hardly anything is left over.
    const second = dollars(findMostAmount(UNITS, { terms, price: 0.5 }));
    const all = quote(second, costs);
    expect([earlier, all]).toEqual([earlier, expect.anything()]);
    const spent = second + Number(all?.venueFeeReserveUsd) + costs[2];
    expect(spent).toBeGreaterThan(114.9);
  }
});

test('after a refusal for lack of cash it is less, by the room for costs', () => {
  const most = findMostAmount(UNITS, {});
  const refused = most - DOLLAR;
  expect(findMostAmount(UNITS, { refused })).toBeLessThan(refused - 2n * DOLLAR);
  expect(findMostAmount(UNITS, { refused: most + DOLLAR })).toBe(most);
  expect(findMostAmount({ atVenue: 0n }, {})).toBe(0n);
  expect(findMostAmount({ atVenue: needUnits('0.01') }, { price: 0.1 })).toBe(0n);
});
