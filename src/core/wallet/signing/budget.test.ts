import { fastStore } from '@/platform/storage';
import {
  closeBudget,
  compareWithBudget,
  drawOnBudget,
  forgetLapsed,
  isMoneyAwaited,
  leftOfBudget,
  noteArrival,
  openBudget,
} from './budget';

const ID = 'payout';
const [SAFE, BANK] = [
  { place: 'safe', held: 40n },
  { place: 'bank', held: 7n },
];
/** Signs for it, if the budget lets it. */
function sign(draw: Parameters<typeof drawOnBudget>[1]): boolean {
  if (compareWithBudget(ID, draw)) return false;
  drawOnBudget(ID, draw);
  return true;
}

beforeEach(() => openBudget(ID, 100n));
afterEach(() => closeBudget(ID));

test('all signatures for one confirmation draw on the same budget, and nothing opens it anew', () => {
  expect([sign({ name: 'a', amount: 60n }), sign({ name: 'b', amount: 41n })]).toEqual([true, false]);
  openBudget(ID, 500n);
  expect(sign({ name: 'b', amount: 40n })).toBe(true);
  // Only one of two with the same name can ever count: the larger.
  expect([sign({ name: 'a', amount: 10n }), sign({ name: 'a', amount: 61n })]).toEqual([true, false]);
  expect([leftOfBudget(ID), sign({ name: 'c', amount: 1n })]).toEqual([0n, false]);
});

test('without a confirmation, or with a damaged one, nothing is signed', () => {
  closeBudget(ID);
  expect(sign({ name: 'a', amount: 0n })).toBe(false);
  fastStore.set(`nuvra-signing-budget:${ID}`, '{"most":"100"}');
  openBudget(ID, 100n);
  expect(sign({ name: 'a', amount: 1n })).toBe(false);
});

test.each([
  ['nothing', 7n, 0n, 0n],
  ['a part', 27n, 0n, 20n],
  ['nearly all', 55n, 0n, 48n],
  ['nearly all, as much as a bridge lets through', 55n, 10n, 50n],
  ['more than was sent', 200n, 0n, 50n],
])('what moves between own places comes back as it arrives: %s', (_, held, mostKept, back) => {
  sign({ name: 'a', amount: 50n, from: SAFE, to: BANK });
  expect(isMoneyAwaited(ID, 'bank')).toBe(true);
  noteArrival(ID, { ...BANK, held }, mostKept);
  // What goes on from there has arrived all the same.
  noteArrival(ID, BANK);
  expect([leftOfBudget(ID), isMoneyAwaited(ID)]).toEqual([50n + back, back === 0n]);
});

test('a signature that has run out gives back only what is still there', () => {
  sign({ name: 'a', amount: 30n, from: SAFE, lapsesAt: 1000 });
  sign({ name: 'b', amount: 30n, from: SAFE });
  const left = [
    [SAFE, 999],
    [{ ...SAFE, held: 39n }, 1000],
    [BANK, 1000],
    [SAFE, 1000],
  ] as const;
  const after = left.map(([holding, now]) => {
    forgetLapsed(ID, holding, now);
    return leftOfBudget(ID);
  });
  expect(after).toEqual([40n, 40n, 40n, 70n]);
});
