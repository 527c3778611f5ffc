import { isRecord, readText } from '@/core/records';

/** What the backend says when it refuses a code. Only its words tell the reasons apart. */
function getReferralAttributionErrorMessage(error: unknown): string {
  if (typeof error === 'string') return error;
  return (isRecord(error) && readText(error.message)) || '';
}

/** Nobody can be brought twice, or by themselves. */
export const isDuplicateOrSelfReferralError = (error: unknown): boolean =>
  /already referred|already has|cannot refer yourself|self.?referral/i.test(
    getReferralAttributionErrorMessage(error),
  );

/** The same code would be refused again, however often it is sent. */
export const isTerminalReferralAttributionError = (error: unknown): boolean =>
  isDuplicateOrSelfReferralError(error) ||
  /invalid referral|invalid code|referral .*not found|code .*not found|referral .*does not exist/is.test(
    getReferralAttributionErrorMessage(error),
  );
