import type { DeviceLocale } from './locale';

export type { DeviceLocale };

/** Asked of the browser itself: the phone's way also works out calendars and units, before the first screen. */
export function getDeviceLocale(): DeviceLocale | undefined {
  const languageTag = navigator.languages?.[0] ?? navigator.language;
  return { languageTag, languageCode: languageTag?.split('-')[0] };
}
