import { capAmount, percentOfBalance, readPastedAmount, shareOfBalance, typeAmountKey } from './amountKeys';
import { isLightColor, pickContrastingText } from './contrast';
import { typeSheetKey } from './NumberKeyboardSheet';

it.each([
  ['', '.', '0.'],
  ['12.5', '.', undefined],
  ['12', '.', '12.'],
  ['0', '0', '0'],
  ['0', '4', '4'],
  ['0.', '0', '0.0'],
  ['', '3', '3'],
])('types %p and then %p', (text, key, next) => {
  expect(typeAmountKey(text, key)).toBe(next);
});

it.each([
  [' $1,204.50 ', '1204.50'],
  ['0,5', '0.5'],
  ['0,125', '0.125'],
  ['1.234.567,8 €', '1234567.8'],
  ['0012 USDC', '12'],
  ['.5', '0.5'],
  ['7.', '7'],
  ['-5', undefined],
  ['1e5', undefined],
  ['12 34', undefined],
  ['\u0661\u066c\u0662\u0660\u0664\u066b\u0665 USDC', '1204.5'],
  ['0x52', undefined],
  ['call 555', undefined],
  ['', undefined],
])('reads a pasted %p as %p', (text, amount) => {
  expect(readPastedAmount(text)).toBe(amount);
});

describe('shares of a balance', () => {
  const balance = '123456789012345678.123456789012345678';

  it('are exact to the last digit', () => {
    expect(shareOfBalance(balance, 100, 2)).toBe(balance);
    expect(shareOfBalance(balance, 50, 18)).toBe('61728394506172839.061728394506172839');
    expect(shareOfBalance('0.05', 33, 6)).toBe('0.0165');
    expect(shareOfBalance('10', 99, 0)).toBe('9');
    expect(shareOfBalance('10', 0)).toBe('0');
  });

  it('never exceed their cap, however close', () => {
    expect(capAmount('123456789012345678.123456789012345679', balance)).toBe(balance);
    expect(capAmount('5.', '5')).toBe('5.');
    expect(capAmount('', '5')).toBe('');
  });

  it('read back as whole percents', () => {
    expect(percentOfBalance('0.5', '1')).toBe(50);
    expect(percentOfBalance('2', '1')).toBe(100);
    expect(percentOfBalance('1', '0')).toBe(0);
    expect(percentOfBalance(shareOfBalance('1204.118237', 33, 2), '1204.118237')).toBe(33);
  });
});

it.each([
  ['1.25', '5', 2, '1.25'],
  ['1234567890', '1', 2, '1234567890'],
  ['1234567890', '.', 2, '1234567890.'],
  ['0', '5', 2, '5'],
  ['0', '0', 2, '00'],
  ['', '.', 2, '0.'],
  ['1.2', '.', 2, '1.2'],
])('the number sheet turns %p and %p (%p decimals) into %p', (text, key, decimals, next) => {
  expect(typeSheetKey(text, key, decimals)).toBe(next);
});

it.each([
  ['#727272', false],
  ['#737373', true],
  [' FFF ', true],
  ['#ff0000', false],
  ['#0000ff', false],
  ['#00ff00', true],
  ['rgba(255,255,255,1)', false],
  ['#ffffffff', false],
  ['', false],
  [undefined, false],
])('takes %p for light: %p', (color, isLight) => {
  expect(isLightColor(color)).toBe(isLight);
  expect(pickContrastingText(String(color), 'black', 'white')).toBe(isLight ? 'black' : 'white');
});
