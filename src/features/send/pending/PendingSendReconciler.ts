import { useEffect } from 'react';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { getAppState, subscribeToAppState } from '@/platform/appState';
import { receivePendingSendEnds } from './announceEnd';
import { reconcilePendingSendOperations } from './reconcile';

const PASS_EVERY_MS = 15_000;

/** Follows the sends that were not seen to end, those of earlier runs included, while the app is in sight. */
export function PendingSendReconciler(): null {
  const { sdk } = useNuvraSDK();

  useEffect(() => {
    if (!sdk) return;
    const { bridge, chainPlatform, gasless } = sdk;
    let isEnded = false;
    let isRunning = false;
    const run = async () => {
      if (isEnded || isRunning || getAppState() !== 'active') return;
      isRunning = true;
      // After a failure the next pass tries again.
      await reconcilePendingSendOperations({ bridge, chainPlatform, gasless }).catch(() => undefined);
      isRunning = false;
    };
    void run();
    const timer = setInterval(run, PASS_EVERY_MS);
    const unsubscribe = subscribeToAppState((state) => {
      if (state === 'active') void run();
    });
    return () => {
      isEnded = true;
      clearInterval(timer);
      unsubscribe();
    };
  }, [sdk]);

  useEffect(receivePendingSendEnds, []);

  return null;
}
