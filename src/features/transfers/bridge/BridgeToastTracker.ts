import { useEffect, useEffectEvent } from 'react';
import { usePortfolioGateway } from '@/core/assets/portfolio/usePortfolioGateway';
import { isNativeGasToken } from '@/core/chains/nativeTokens';
import { type TrackedBridge, useBridgeTracker } from '@/frame/trackers/BridgeTrackerProvider';
import { followTrackedBridge } from './followTrackedBridge';

/** Tells by toast of the bridge that the app tracks, and notices its arrival in the wallet, without asking Relay. */
export function BridgeToastTracker(): null {
  const { activeBridge, isBridgeTrackerVisible, hideBridgeTracker } = useBridgeTracker();
  const { reloadPortfolioInStealth, getTokenBalance } = usePortfolioGateway();

  const follow = useEffectEvent((bridge: TrackedBridge) =>
    followTrackedBridge(bridge, {
      async readBalance() {
        await reloadPortfolioInStealth();
        const { address, chainID } = bridge.toToken;
        // Coins are not listed under an address, and tokens of several chains may share one.
        return getTokenBalance(address, chainID, isNativeGasToken(bridge.toToken) ? 'native' : 'token');
      },
      hide: hideBridgeTracker,
    }),
  );
  useEffect(
    () => (activeBridge && isBridgeTrackerVisible ? follow(activeBridge) : undefined),
    [activeBridge, isBridgeTrackerVisible],
  );
  return null;
}
