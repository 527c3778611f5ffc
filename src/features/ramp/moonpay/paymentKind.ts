import type { RampPaymentMethod } from '@/core/sdk/funding/rampRecords';
import { t } from '@/ui/language';

/** The ways to pay that the provider offers inside the app. */
export interface MoonPayPaymentKind {
  type: 'apple_pay' | 'google_pay' | 'card';
  label: string;
}

/** Undefined for a method, such as a bank transfer, that only the provider's hosted page takes. */
export function getPaymentKind({
  id,
  type,
}: Pick<RampPaymentMethod, 'id' | 'type'>): MoonPayPaymentKind | undefined {
  const is = (word: string, kind: string) => id.toLowerCase().includes(word) || type?.toLowerCase() === kind;
  if (is('apple', 'apple_pay')) return { type: 'apple_pay', label: 'Apple Pay' };
  if (is('google', 'google_pay')) return { type: 'google_pay', label: 'Google Pay' };
  if (is('card', 'card')) return { type: 'card', label: t('ramp.moonpay.card', 'Card') };
  return undefined;
}
