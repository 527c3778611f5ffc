import type { Translate } from '@/ui/language';
import { getRampProviderLabel } from '../../catalog/rampMethods';
import type { RampPaymentMethod, RampProviderId } from '../../catalog/rampTypes';
import type { RampPaymentMethodOption } from '../../screens/pickerPayloads';

/** Serves a method that names no provider. */
export const DEFAULT_PROVIDER: RampProviderId = 'transak';

/** The same method of two providers is two options. Also the form in which the last one is remembered. */
export const getPaymentMethodOptionId = ({
  provider = DEFAULT_PROVIDER,
  id,
}: Pick<RampPaymentMethod, 'provider' | 'id'>): string => `${provider}:${id}`;

export function getPaymentMethodIconKind({
  presentationKind,
  ...method
}: RampPaymentMethod): string | undefined {
  if (presentationKind) return presentationKind;
  const names = [method.id, method.type, method.name?.replace(' ', '_')].map((name) => name?.toLowerCase());
  return ['apple_pay', 'google_pay'].find(
    (kind) => names.includes(kind) || names.includes(`guest_checkout_${kind}`),
  );
}

export function toPaymentMethodOption(method: RampPaymentMethod, t: Translate): RampPaymentMethodOption {
  const { provider = DEFAULT_PROVIDER, id, name, iconUrl } = method;
  const iconKind = getPaymentMethodIconKind(method);
  const hasOwnMark = iconKind === 'apple_pay' || iconKind === 'google_pay';
  return {
    id: getPaymentMethodOptionId(method),
    name: name?.trim() || id,
    providerLabel: t('swap.buy.coinbase.providerLabel', 'With {{provider}}', {
      provider: getRampProviderLabel(provider),
    }),
    providerId: provider,
    iconKind,
    iconURI: hasOwnMark ? undefined : iconUrl,
  };
}

/** The method to begin with: the one that was asked for, else the one that worked last, else the first. */
export function pickPaymentMethod(
  methods: readonly RampPaymentMethod[],
  wanted: { provider?: string; id?: string },
  lastOptionId: string | null,
): RampPaymentMethod | undefined {
  const isWanted = ({ id, provider }: RampPaymentMethod) =>
    id === wanted.id && (!wanted.provider || provider === wanted.provider);
  return (
    methods.find(isWanted) ??
    methods.find((method) => getPaymentMethodOptionId(method) === lastOptionId) ??
    methods[0]
  );
}
