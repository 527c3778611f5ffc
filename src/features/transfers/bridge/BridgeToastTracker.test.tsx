import { credit } from '@sandbox/world/money/holdings.ts';
import { nativeToken } from '@sandbox/world/tokens/catalogue.ts';
import { renderApp } from '@test/renderApp';
import { act, screen } from '@testing-library/react';
import { BASE_NATIVE_ETH_ADDRESS, EVM_NATIVE_TOKEN_ADDRESS } from '@/core/chains/nativeTokens';
import { type BridgeTracker, useBridgeTracker } from '@/frame/trackers/BridgeTrackerProvider';
import { formatBridgeAmount, hasArrived } from './followTrackedBridge';

let tracker: BridgeTracker;

function TrackedScreen() {
  tracker = useBridgeTracker();
  return null;
}

test('a coin that arrives in the wallet ends the wait', async () => {
  const { sandbox, person } = await renderApp(<TrackedScreen />);
  act(() =>
    tracker.showBridgeTracker({
      txHash: '0x1',
      fromToken: { symbol: 'BNB', chainID: 'bsc', address: EVM_NATIVE_TOKEN_ADDRESS },
      toToken: { symbol: 'ETH', chainID: 'base', address: BASE_NATIVE_ETH_ADDRESS },
      fromAmount: 0.5,
      toAmount: 0.1,
      initialBalance: 0.02,
      startTime: Date.now() - 10_000,
      estimatedTime: 5,
    }),
  );
  await screen.findByText('0.5 BNB (BSC) → 0.1 ETH (Base)');
  credit(sandbox, person.id, nativeToken('base'), 80_000_000_000_000_000n);
  await screen.findByText('Transfer complete', undefined, { timeout: 20_000 });
  expect(screen.queryByText('Transfer in progress')).toBeNull();
  expect(tracker.isBridgeTrackerVisible).toBe(false);
});

test.each([
  [100, 80, 0, true],
  [100, 79.99, 60, false],
  [100, 79.99, 61, true],
  [100, 30, 1000, false],
  [0, 0.01, 0, true],
  [0, 0, 1000, false],
])('of %p expected, %p after %p seconds: arrived %p', (expected, received, seconds, arrived) => {
  expect(hasArrived(received, expected, seconds)).toBe(arrived);
});

test.each([
  [Number.NaN, '0'],
  [12, '12'],
  [12.5, '12.5000'],
  [0.25, '0.25'],
  [0.00001234567, '0.0000123'],
])('%p is shown as %p', (amount, text) => {
  expect(formatBridgeAmount(amount)).toBe(text);
});
