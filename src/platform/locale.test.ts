// The phone's own twin, which tests of the browser's form would not meet.
import { getDeviceLocale } from './locale.ts';

jest.mock('expo-localization', () => ({
  getLocales: () => [{ languageTag: 'id-ID', languageCode: 'in' }],
}));

test('a phone that still calls Indonesian "in" is known to speak it', () => {
  expect(getDeviceLocale()).toMatchObject({ languageTag: 'id-ID', languageCode: 'id' });
});
