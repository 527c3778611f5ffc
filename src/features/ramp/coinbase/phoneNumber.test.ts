import {
  DEFAULT_PHONE_COUNTRIES,
  getCountryFlag,
  groupNationalDigits,
  normalizePhone,
  readNationalDigits,
  US_PHONE_COUNTRY,
} from './phoneNumber';

test.each([
  ['+1 (415) 555-1234', '+14155551234'],
  ['4155551234', '+14155551234'],
  ['14155551234', '+14155551234'],
  [' +14155551234 ', '+14155551234'],
  // Typed on a Persian keyboard.
  ['\u06f4\u06f1\u06f5 \u06f5\u06f5\u06f5 \u06f1\u06f2\u06f3\u06f4', '+14155551234'],
  ['+44 7400 123456', undefined],
  ['415555123', undefined],
  ['24155551234', undefined],
  ['', undefined],
])('%j is the number %j', (typed, number) => {
  expect(normalizePhone(typed)).toBe(number);
});

it('groups the digits while they are typed, so that the last one can always be deleted', () => {
  const grouped = ['4', '415', '4155', '4155551234'].map((digits) =>
    groupNationalDigits(digits, US_PHONE_COUNTRY),
  );
  expect(grouped).toEqual(['(4', '(415', '(415) 5', '(415) 555-1234']);
  expect(readNationalDigits('(415) ', US_PHONE_COUNTRY)).toBe('415');
  expect(groupNationalDigits('', US_PHONE_COUNTRY)).toBe('');
});

it('takes a whole number that is pasted, and no digit too many', () => {
  expect(readNationalDigits('+1 (415) 555-1234', US_PHONE_COUNTRY)).toBe('4155551234');
  expect(readNationalDigits('41555512345678', US_PHONE_COUNTRY)).toBe('4155551234');
  const morocco = DEFAULT_PHONE_COUNTRIES.find(({ iso2 }) => iso2 === 'MA') ?? US_PHONE_COUNTRY;
  expect(readNationalDigits('+212 6 12 34 56 78', morocco)).toBe('612345678');
});

test.each([
  ['us', '🇺🇸'],
  [' GB ', '🇬🇧'],
  ['USA', 'USA'],
])('%j has the flag %s', (code, flag) => {
  expect(getCountryFlag(code)).toBe(flag);
});
