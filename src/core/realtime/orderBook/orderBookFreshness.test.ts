/*
 * Holds Date.now at one moment and checks that a book's age comes out in milliseconds whatever
 * form its time has, and that freshness follows from that age.
 */
import { getTimestamp } from '../feedTime';
import { getOrderBookAge, isOrderBookFresh } from './orderBookFreshness';

const NOW = 1_700_000_000_000;
beforeEach(() => jest.spyOn(Date, 'now').mockReturnValue(NOW));
afterEach(() => jest.restoreAllMocks());

test.each([
  ['milliseconds', NOW - 5000, 5000],
  ['digits', String(NOW - 9999), 9999],
  ['a date', new Date(NOW - 5000).toISOString(), 5000],
  ['seconds', NOW / 1000 - 5, 5000],
  ['seconds as text', String(NOW / 1000 - 10), 10_000],
  ['a clock ahead of ours', NOW + 2000, -2000],
  ['0', 0, undefined],
  ['nothing', undefined, undefined],
  ['an empty text', '', undefined],
  ['no number', Number.NaN, undefined],
  ['no time at all', 'soon', undefined],
])('the age of a book whose time is %s', (_, timestamp, age) => {
  expect(getOrderBookAge(timestamp)).toBe(age);
  // The limit itself is excluded: 9999 is fresh and 10 000 is not. An age of -2000 is below the
  // limit and so counts as fresh.
  expect(isOrderBookFresh(timestamp)).toBe(age !== undefined && age < 10_000);
});

test('news without a readable time is of now', () => {
  // 1e12 is still read as seconds, hence 1e15.
  expect([1_700_000_000, NOW, 1e12, 'soon', null].map(getTimestamp)).toEqual([NOW, NOW, 1e15, NOW, NOW]);
});
