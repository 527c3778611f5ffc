import type { DeviceLocale } from './locale';

export type { DeviceLocale };

/** Asked of the browser itself: the phone's way also works out calendars and units, before the first screen. */
export function getDeviceLocale(): DeviceLocale | undefined {
  const languageTag = navigator.languages?.[0] ?? navigator.language;
  // A browser knows no country but the one in its language: "en-US", "zh-Hant-TW".
  const regionCode = /-([A-Z]{2})\b/i.exec(languageTag ?? '')?.[1]?.toUpperCase();
  return { languageTag, languageCode: languageTag?.split('-')[0], regionCode };
}
