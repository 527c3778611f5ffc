import { getLocales } from 'expo-localization';
import { getPlainTag } from './languageTag';

export interface DeviceLocale {
  languageTag?: string | null;
  languageCode?: string | null;
  /** The country that the device is set to, such as "US". */
  regionCode?: string | null;
}

/** The language that the person prefers on this device, and where the device is at home. */
export function getDeviceLocale(): DeviceLocale | undefined {
  const locale = getLocales()[0];
  if (!locale) return undefined;
  const languageTag = getPlainTag(locale.languageTag);
  // Android up to version 13 calls Indonesian "in"; only its tag has today's code.
  return { ...locale, languageTag, languageCode: languageTag.split('-')[0] };
}

/** What sets off decimals where the device is at home: a point or a comma. */
export const getDecimalSign = (): string => getLocales()[0]?.decimalSeparator ?? '.';
