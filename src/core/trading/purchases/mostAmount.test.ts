import type { PredictionPurchaseTerms } from '@/core/predictions/purchases/purchaseRecords';
import { DOLLAR, needUnits } from '../cash/reviewMoney';
import { findMostAmount } from './mostAmount';
import { termsWith } from './purchase.fixture';

/** How a service charges: a part of the amount and some dollars for the venue, and the same for moving cash. */
type Costs = readonly [share: number, fixed: number, transfer: number, moved: number];

const CASH = { atVenue: 75, total: 115 };
const UNITS = { atVenue: 75n * DOLLAR, total: 115n * DOLLAR };
const up = (dollars: number) => Math.ceil(dollars * 100 - 1e-9) / 100;
const dollars = (units: bigint) => Number(units) / 1e8;

/** Nothing where there is too little cash. */
function quote(amount: number, [share, fixed, transfer, moved]: Costs): PredictionPurchaseTerms | undefined {
  const fee = up(amount * share + fixed);
  const missing = amount + fee - CASH.atVenue;
  const debit = missing > 0 ? up(missing * (1 + moved) + transfer) : 0;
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
  [0, 0, 0, 0],
  [0.008, 0, 0.03, 0],
  [0.036, 0.3, 0.03, 0],
  [0.02, 0, 0.33, 0],
  [0.036, 0, 0.4, 0.01],
])('"Max" can be bought where services charge %s of it and $%s, and to move cash $%s and %s', (...costs) => {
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
    expect(CASH.atVenue + Number(all?.funding?.debitUsd)).toBeGreaterThan(114.9);
  }
});

test('after a refusal for lack of cash it is less, by the room for costs', () => {
  const most = findMostAmount(UNITS, {});
  const refused = most - DOLLAR;
  expect(findMostAmount(UNITS, { refused })).toBeLessThan(refused - 2n * DOLLAR);
  expect(findMostAmount(UNITS, { refused: most + DOLLAR })).toBe(most);
  // What lies at the venue needs no move, which a small rest elsewhere may not be worth.
  const alone = { atVenue: 500n * DOLLAR };
  const withRest = { ...alone, total: needUnits('501.2') };
  expect(findMostAmount(withRest, { refused: findMostAmount(withRest, {}) })).toBe(findMostAmount(alone, {}));
  // A move that was too dear may be worth it for far more.
  const mostAfter = (refusedMove: bigint) => findMostAmount(UNITS, { refusedMove });
  expect([mostAfter(most), mostAfter(DOLLAR)]).toEqual([
    findMostAmount({ atVenue: UNITS.atVenue }, {}),
    most,
  ]);
  expect(findMostAmount({ atVenue: 0n }, {})).toBe(0n);
  expect(findMostAmount({ atVenue: needUnits('0.01') }, { price: 0.1 })).toBe(0n);
});
