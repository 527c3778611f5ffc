import type { DeviceLocale } from './locale';

export type { DeviceLocale };

/** Asked of the browser itself: the phone's way also works out calendars and units, before the first screen. */
export function getDeviceLocale(): DeviceLocale | undefined {
  const languageTag = navigator.languages?.[0] ?? navigator.language;
  // A browser knows no country but the one in its language: "en-US", "zh-Hant-TW".
  const regionCode = /-([A-Z]{2})\b/i.exec(languageTag ?? '')?.[1]?.toUpperCase();
  return { languageTag, languageCode: languageTag?.split('-')[0], regionCode };
}

export function getDecimalSign(): string {
  try {
    return (0.5).toLocaleString(getDeviceLocale()?.languageTag ?? undefined).charAt(1);
  } catch {
    // Some browsers name a language that no browser knows: "en-US@posix".
    return '.';
  }
}
