/** The exchange writes a time as "20250315-1400", in UTC. */

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];
const EXPIRY = /^(\d{4})(\d\d)(\d\d)-(\d\d)(\d\d)$/;

export function parseHip4ExpiryToDate(expiry: string | null | undefined): Date | null {
  if (!expiry || !EXPIRY.test(expiry)) return null;
  const written = expiry.replace(EXPIRY, '$1-$2-$3T$4:$5:00.000Z');
  const date = new Date(written);
  // Some engines roll 30 February over into March.
  return date.toJSON() === written ? date : null;
}

export const parseHip4ExpiryToISO = (expiry: string | null | undefined): string | null =>
  parseHip4ExpiryToDate(expiry)?.toISOString() ?? null;

/** "mar-05-1400", as slugs have it. */
export function expirySlug(expiry = ''): string | null {
  const [, , month, day, hour, minute] = EXPIRY.exec(expiry) ?? [];
  const word = MONTHS[Number(month) - 1];
  return word ? `${word.toLowerCase()}-${day}-${hour}${minute}` : null;
}

/** "Mar 15", in UTC. */
export const formatUtcDay = (date: Date): string => `${MONTHS[date.getUTCMonth()]} ${date.getUTCDate()}`;

/** "2:00 PM", in UTC. Not through `Intl`, whose blanks differ from phone to phone. */
function formatUtcClock(date: Date): string {
  const hours = date.getUTCHours();
  const minutes = String(date.getUTCMinutes()).padStart(2, '0');
  return `${hours % 12 || 12}:${minutes} ${hours < 12 ? 'AM' : 'PM'}`;
}

/** "Mar 15 at 2:00 PM", in UTC, for the exchange's own English texts. */
export const formatUtcTime = (date: Date): string => `${formatUtcDay(date)} at ${formatUtcClock(date)}`;
