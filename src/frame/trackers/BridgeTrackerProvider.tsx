import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { dismissAllSheets } from '../sheets/presentSheet';

interface BridgeToken {
  symbol?: string;
  chainID: string;
  address: string;
}

/** A transfer between chains whose arrival is watched for. Amounts and the balance are in whole tokens. */
export interface TrackedBridge {
  txHash: string;
  fromToken: BridgeToken;
  toToken: BridgeToken;
  fromAmount: number;
  toAmount: number;
  /** Of `toToken`, before the transfer. */
  initialBalance: number;
  startTime: number;
  /** In seconds. */
  estimatedTime: number;
}

export interface BridgeTracker {
  activeBridge: TrackedBridge | null;
  isBridgeTrackerVisible: boolean;
  /** Closes every shared sheet. For callers outside: of what the app itself sends, `TransferTeller` tells. */
  showBridgeTracker(bridge: TrackedBridge): void;
  /** The bridge is kept for one more second, for what is still fading out. */
  hideBridgeTracker(): void;
}

const KEPT_MS = 1000;

const BridgeTrackerContext = createContext<BridgeTracker | null>(null);

export function useBridgeTracker(): BridgeTracker {
  const tracker = useContext(BridgeTrackerContext);
  if (!tracker) throw new Error('useBridgeTracker must be used within a BridgeTrackerProvider');
  return tracker;
}

/** Holds the one bridge transfer that is followed on screen. */
export function BridgeTrackerProvider({ children }: { children: ReactNode }) {
  const [activeBridge, setActiveBridge] = useState<TrackedBridge | null>(null);
  const [isBridgeTrackerVisible, setVisible] = useState(false);
  // Showing another bridge ends the timer, which would otherwise take that one away.
  useEffect(() => {
    if (isBridgeTrackerVisible || !activeBridge) return;
    const timer = setTimeout(() => setActiveBridge(null), KEPT_MS);
    return () => clearTimeout(timer);
  }, [isBridgeTrackerVisible, activeBridge]);

  const [controls] = useState(() => ({
    showBridgeTracker(bridge: TrackedBridge) {
      dismissAllSheets().catch(() => undefined);
      setActiveBridge(bridge);
      setVisible(true);
    },
    hideBridgeTracker: () => setVisible(false),
  }));
  const tracker = useMemo(
    () => ({ activeBridge, isBridgeTrackerVisible, ...controls }),
    [activeBridge, isBridgeTrackerVisible, controls],
  );
  return <BridgeTrackerContext value={tracker}>{children}</BridgeTrackerContext>;
}
