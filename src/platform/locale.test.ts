// The phone's own twin, which tests of the browser's form would not meet.
import { getDeviceLocale } from './locale.ts';
import { getDeviceLocale as getBrowserLocale } from './locale.web.ts';

jest.mock('expo-localization', () => ({
  getLocales: () => [{ languageTag: 'id-ID', languageCode: 'in', regionCode: 'SG' }],
}));

test('a phone that still calls Indonesian "in" is known to speak it', () => {
  expect(getDeviceLocale()).toMatchObject({ languageTag: 'id-ID', languageCode: 'id', regionCode: 'SG' });
});

test.each([
  ['en-US', 'US'],
  ['zh-Hant-TW', 'TW'],
  ['de', undefined],
])('a browser that speaks %p is in %p', (languageTag, regionCode) => {
  jest.spyOn(navigator, 'languages', 'get').mockReturnValue([languageTag]);
  expect(getBrowserLocale()).toMatchObject({ languageTag, regionCode });
  jest.restoreAllMocks();
});
