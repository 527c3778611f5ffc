import { formatDateAs } from '@/platform/formats';

/** The zone that the device is set to, as every call about the digest names it. */
export function getDeviceDigestTimeZone(): string {
  try {
    return new Intl.DateTimeFormat().resolvedOptions().timeZone || 'UTC';
  } catch {
    return 'UTC';
  }
}

const DAY = 24 * 60;
/** Times of the digest are set in steps of half an hour. */
const STEP = 30;

/** A time of day, in minutes after midnight, one step earlier (-1) or later (1). Midnight follows on 23:30. */
export const stepTime = (minutes: number, direction: -1 | 1): number =>
  (Math.round(minutes / STEP) * STEP + direction * STEP + DAY) % DAY;

/** "8:00 AM" or "08:00", as people write it in their language. */
export const formatDayTime = (minutes: number): string =>
  formatDateAs(minutes * 60_000, { hour: 'numeric', minute: '2-digit', timeZone: 'UTC' });

export interface QuietHours {
  startMinutes: number;
  endMinutes: number;
}

/** Whether a time falls into the quiet hours, which mostly run past midnight. */
export const isQuietAt = (minutes: number, { startMinutes, endMinutes }: QuietHours): boolean =>
  startMinutes < endMinutes
    ? minutes >= startMinutes && minutes < endMinutes
    : minutes >= startMinutes || minutes < endMinutes;

/** "Dec 27, 2026", of a day as the backend writes it: "2026-12-27". What is no day stays as it is. */
export const formatDay = (day: string): string =>
  formatDateAs(day, { month: 'short', day: 'numeric', year: 'numeric', timeZone: 'UTC' }) || day;
