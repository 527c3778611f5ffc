import type { SelectorToken } from '@/core/assets/selector/selectorToken';
import {
  COINBASE_APPLE_PAY_METHOD_ID,
  getCoinbasePaymentMethodFromAvailability,
  getCoinbaseRampCurrencyFromAvailability,
} from '@/features/ramp/catalog/coinbaseAvailability';
import { useRampStore } from '@/features/ramp/catalog/rampStore';

/** Marks the tokens that Apple Pay buys at once, where buying is offered and as far as the offers are known. */
export function useApplePayBadge(canBuy: boolean): (token: SelectorToken) => string | undefined {
  const isInitializing = useRampStore((ramp) => ramp.isInitializing);
  const availability = useRampStore((ramp) => ramp.coinbaseAvailability);
  const isOffered =
    canBuy &&
    !isInitializing &&
    getCoinbasePaymentMethodFromAvailability(availability, COINBASE_APPLE_PAY_METHOD_ID) !== undefined;
  return (token) =>
    isOffered && getCoinbaseRampCurrencyFromAvailability(availability, token) ? 'Apple Pay' : undefined;
}
