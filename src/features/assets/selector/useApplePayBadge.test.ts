import { act, renderHook } from '@testing-library/react';
import {
  buildCoinbaseRampAvailability,
  COINBASE_APPLE_PAY_METHOD_ID,
} from '@/features/ramp/catalog/coinbaseAvailability';
import { useRampStore } from '@/features/ramp/catalog/rampStore';
import type { CoinbaseRampAvailability } from '@/features/ramp/catalog/rampTypes';
import { useApplePayBadge } from './useApplePayBadge';

const usdc = { chainID: 'base', address: '0xA1', symbol: 'USDC' };
const offer = (paymentMethodId: string) =>
  buildCoinbaseRampAvailability({
    rampTokens: [{ provider: 'coinbase', symbol: 'USDC', network: 'base', address: '0xa1' }],
    paymentMethods: [{ provider: 'coinbase', id: paymentMethodId }],
    region: { countryCode: 'US' },
  });

test('tokens that Apple Pay buys are marked, where buying is offered', () => {
  const { result, rerender } = renderHook(useApplePayBadge, { initialProps: true });
  const badges = () => [usdc, { ...usdc, address: '0xb2' }].map((token) => result.current(token));
  const know = (availability: CoinbaseRampAvailability) =>
    act(() => useRampStore.setState({ coinbaseAvailability: availability }));
  expect(badges()).toEqual([undefined, undefined]);
  know(offer(COINBASE_APPLE_PAY_METHOD_ID));
  expect(badges()).toEqual(['Apple Pay', undefined]);
  rerender(false);
  expect(badges()).toEqual([undefined, undefined]);
  rerender(true);
  know(offer('card'));
  expect(badges()).toEqual([undefined, undefined]);
});
