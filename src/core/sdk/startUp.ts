import { gasService } from '@/core/chains/gasService';
import { initializeRpcConfig } from '@/core/chains/rpcConfig';
import { reconcilePendingChainOperations } from '@/core/wallet/operations/pendingOperations';
import { holdSdk } from '@/core/wallet/secure/heldSdk';
import type { NuvraSDK } from './NuvraSDK';

type Initializer = (sdk: NuvraSDK) => void;

/** Starts work that goes on for as long as the SDK lives, and gives what stops it. */
type Start = (sdk: NuvraSDK) => undefined | (() => void);

/**
 * Services outside the SDK that need it before any screen does, in this order. A failure here leaves the app
 * without an SDK.
 */
export const sdkInitializers: readonly Initializer[] = [(sdk) => gasService.initialize(sdk)];

/** What begins once the screens have the SDK, in this order. */
export const backgroundTasks: readonly Start[] = [
  (sdk) => keepReconciling(() => reconcilePendingChainOperations(sdk.chainPlatform)),
  // Asks until there is an answer.
  (sdk) => keepReconciling(() => initializeRpcConfig(sdk)),
  (sdk) => void holdSdk(sdk),
];

const RECONCILE_EVERY = 15000;

/**
 * Runs a reconciliation pass at once and then every 15 seconds, whatever the app's state. A pass that takes longer
 * makes the next tick skip; a failed one is simply followed by the next.
 */
export function keepReconciling(pass: () => Promise<unknown>): () => void {
  let isRunning = false;
  const run = async () => {
    if (isRunning) return;
    isRunning = true;
    try {
      await pass();
    } catch {
      // The next pass looks again.
    } finally {
      isRunning = false;
    }
  };
  void run();
  const timer = setInterval(run, RECONCILE_EVERY);
  return () => clearInterval(timer);
}
