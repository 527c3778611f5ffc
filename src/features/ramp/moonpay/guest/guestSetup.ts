import type { MoonPayGuestEligibility } from '@/core/sdk/funding/rampRecords';

/** How the person checks out: as a guest who has accepted the terms, or with an account of the provider's. */
export type MoonPayGuestSetupResult =
  { guestCheckout: true; termsAcceptedAt: string; termsVersion: string } | { guestCheckout?: undefined };

/** Module-wide, so that it is the same answer each time. */
export const WITH_ACCOUNT: MoonPayGuestSetupResult = {};

type GuestSetupStep = 'email' | 'sms' | 'terms';

export function nextGuestStep({ emailVerified, phoneVerified }: MoonPayGuestEligibility): GuestSetupStep {
  if (!emailVerified) return 'email';
  return phoneVerified ? 'terms' : 'sms';
}
