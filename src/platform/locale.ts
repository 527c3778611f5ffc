import { getLocales } from 'expo-localization';

export interface DeviceLocale {
  languageTag?: string | null;
  languageCode?: string | null;
}

/** The language that the person prefers on this device. */
export function getDeviceLocale(): DeviceLocale | undefined {
  return getLocales()[0];
}
