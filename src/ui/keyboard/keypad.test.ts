import { appendKeypadKey, backspaceKeypadValue } from './keypad';

test.each([
  ['0', '5', 2, '5'],
  ['', '.', 2, '0.'],
  ['1.2', '5', 2, '1.25'],
  ['1.25', '3', 2, '1.25'],
  ['1.2', '.', 2, '1.2'],
  ['12', '.', 0, '12'],
  ['12', '0', 0, '120'],
])('"%s" and the key %s, with %d decimals allowed, is "%s"', (text, key, decimals, next) => {
  expect(appendKeypadKey(text, key, decimals)).toBe(next);
});

test('deleting ends at "0"', () => {
  expect(['1.5', '7', ''].map(backspaceKeypadValue)).toEqual(['1.', '0', '0']);
});
