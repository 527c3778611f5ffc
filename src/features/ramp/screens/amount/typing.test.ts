import { readPhoneDigits, showPhoneDigits, typeAmount, typeCode, typePhoneNumber } from './typing';

test.each([
  ['0', '5', '5'],
  ['0', '.', '0.'],
  ['', '.', '0.'],
  ['0', '0', '0'],
  ['12.3', '4', '12.34'],
  ['12.34', '5', '12.34'],
  ['1.2', '.', '1.2'],
  ['12', '.', '12.'],
  ['5', 'back', '0'],
  ['12.', 'back', '12'],
  ['0.5', 'back', '0.'],
  ['0.', 'back', '0'],
])('the amount "%s" and the key "%s" give "%s"', (amount, key, next) => {
  expect(typeAmount(amount, key)).toBe(next);
});

test.each([
  ['', '4', '+14'],
  ['+14', 'back', ''],
  ['14155551234', 'back', '+1415555123'],
  ['+14155551234', '9', '+14155551234'],
  ['+1', '1', '+11'],
  ['+14', '.', '+14'],
])('the phone number "%s" and the key "%s" give "%s"', (phone, key, next) => {
  expect(typePhoneNumber(phone, key)).toBe(next);
});

test('phone numbers are read and shown by their ten digits', () => {
  expect(['14155551234', '+1 (415) 555-1234', '4155551234'].map(readPhoneDigits)).toEqual(
    Array(3).fill('4155551234'),
  );
  expect(showPhoneDigits('41555')).toBe('(415) 55_-____');
});

test('a code has six digits', () => {
  expect([typeCode('12345', '6'), typeCode('123456', '7'), typeCode('1', 'back')]).toEqual([
    '123456',
    '123456',
    '',
  ]);
});
