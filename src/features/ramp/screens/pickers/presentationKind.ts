import type { PaymentMark } from '@/features/deposit/pieces/PaymentMethodMark';
import type { RampPaymentMethodOption } from '../pickerPayloads';

/** What kind of payment a row stands for: as it says itself, else by its name. */
export function getPresentationKind({
  id,
  name,
  iconKind,
}: Pick<RampPaymentMethodOption, 'id' | 'name' | 'iconKind'>): string | undefined {
  if (iconKind) return iconKind;
  const [ownName, ownId] = [name.toLowerCase(), id.toLowerCase()];
  if (ownName === 'apple pay' || ownId.includes('apple_pay')) return 'apple_pay';
  if (ownName === 'google pay' || ownId.includes('google_pay')) return 'google_pay';
  return undefined;
}

/** These are shown by the mark of the phone's wallet. */
export const isPaymentMark = (kind?: string): kind is PaymentMark =>
  kind === 'apple_pay' || kind === 'google_pay';
