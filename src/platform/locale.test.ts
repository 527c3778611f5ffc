// The phone's own twin, which tests of the browser's form would not meet.
import { getDeviceLocale } from './locale.ts';
import { getDeviceLocale as getBrowserLocale } from './locale.web.ts';

const mockLocale = jest.fn();
jest.mock('expo-localization', () => ({ getLocales: () => [mockLocale()] }));

test.each([
  ['still calls Indonesian "in"', 'id-ID', 'in', 'id-ID', 'id'],
  ['was told a unit for temperatures', 'pt-BR-u-mu-celsius', 'pt', 'pt-BR', 'pt'],
  ['was told a first day of the week', 'zh-Hant-HK-u-fw-mon', 'zh', 'zh-Hant-HK', 'zh'],
])('a phone that %s is known to speak its language', (_phone, told, toldCode, languageTag, languageCode) => {
  mockLocale.mockReturnValue({ languageTag: told, languageCode: toldCode, regionCode: 'SG' });
  expect(getDeviceLocale()).toMatchObject({ languageTag, languageCode, regionCode: 'SG' });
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
