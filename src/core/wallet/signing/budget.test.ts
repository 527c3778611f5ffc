import { fastStore } from '@/platform/storage';
import {
  closeBudget,
  compareWithBudget,
  confirmAnew,
  drawOnBudget,
  forgetLapsed,
  isMoneyAwaited,
  leftOfBudget,
  noteArrival,
  openBudget,
} from './budget';

const ID = 'payout';
const dollars = (amount: number) => BigInt(amount * 1e6);
const place = (name: string, amount: number) => ({ place: name, held: dollars(amount) });
const [SAFE, BANK] = [place('safe', 40), place('bank', 7)];

/** Signs for it, if the budget lets it. */
function sign(name: string, amount: number, draw: Partial<Parameters<typeof drawOnBudget>[1]> = {}): boolean {
  const whole = { name, amount: dollars(amount), ...draw };
  if (compareWithBudget(ID, whole)) return false;
  drawOnBudget(ID, whole);
  return true;
}
const left = () => Number(leftOfBudget(ID)) / 1e6;

beforeEach(() => openBudget(ID, dollars(100)));
afterEach(() => closeBudget(ID));

test('all signatures for one confirmation draw on the same budget, with room for costs once', () => {
  expect([sign('a', 60), sign('b', 47.01)]).toEqual([true, false]);
  openBudget(ID, dollars(500));
  expect(sign('b', 47)).toBe(true);
  // Only one of two with the same name can ever count: the larger.
  expect([sign('a', 10), sign('a', 60.01)]).toEqual([true, false]);
  expect([left(), sign('c', 0.01)]).toEqual([0, false]);
});

test('without a confirmation, or with a damaged one, nothing is signed', () => {
  closeBudget(ID);
  expect(sign('a', 0)).toBe(false);
  fastStore.set(`nuvra-signing-budget:${ID}`, '{"most":"100"}');
  openBudget(ID, dollars(100));
  expect(sign('a', 0.01)).toBe(false);
  confirmAnew(ID, dollars(100));
  expect(left()).toBe(107);
});

test('whoever confirms anew signs again for what stayed with them, but not for what has left', () => {
  sign('a', 60, { from: SAFE, to: BANK });
  sign('b', 40, { from: BANK });
  confirmAnew(ID, dollars(100));
  expect([left(), sign('a', 60), sign('b', 40)]).toEqual([67, true, true]);
});

test.each([
  ['nothing', 7, 0],
  ['a part', 27, 20],
  ['all', 57, 50],
  // Somebody else has paid.
  ['more than was sent', 200, 0],
])('what moves between own places comes back as it arrives: %s', (_, held, back) => {
  sign('a', 50, { from: SAFE, to: BANK });
  expect(isMoneyAwaited(ID, 'bank')).toBe(true);
  noteArrival(ID, place('bank', held));
  // What goes on from there has arrived all the same.
  noteArrival(ID, BANK);
  expect([left(), isMoneyAwaited(ID)]).toEqual([57 + back, back === 0]);
});

test('a signature that has run out gives back only what is still there', () => {
  sign('a', 30, { from: SAFE, lapsesAt: 1000 });
  sign('b', 30, { from: SAFE });
  const later = [
    [SAFE, 999],
    [place('safe', 39), 1000],
    [BANK, 1000],
    [SAFE, 1000],
  ] as const;
  const after = later.map(([holding, now]) => {
    forgetLapsed(ID, holding, now);
    return left();
  });
  expect(after).toEqual([47, 47, 47, 77]);
});
