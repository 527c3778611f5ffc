import { parseNumeric } from './records';

test.each([
  [
    [0, -2.5, ' 12.5 ', '1e3'],
    [0, -2.5, 12.5, 1000],
  ],
  [['', ' ', null, undefined, true, '12abc', 'Infinity', Number.NaN, [], {}], Array(10).fill(undefined)],
])('%j read as the numbers %j', (values, numbers) => {
  expect(values.map(parseNumeric)).toEqual(numbers);
});
