import { useEffect } from 'react';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { lookUpMoves } from '@/core/trading/linked/transfers/followMoves';
import { strayUsdcMoves } from '../strayUsdc/strayUsdcMoves';
import { exchangeMoves } from '../venueDeposit/exchangeMoves';
import { safeMoves } from '../withdraw/safeMoveRecord';
import { tellOfEnds } from './followUnsettled';
import { useRefreshAtEnd } from './useRefreshAtEnd';

const PASS_EVERY_MS = 15_000;

/** Tells how transfers and moves have ended that nobody follows any more, those of earlier runs of the app included. */
export function UnsettledTransfersHost(): null {
  const { sdk } = useNuvraSDK();
  const isActive = useIsAppActive();
  const hear = useRefreshAtEnd();

  useEffect(() => {
    if (!sdk || !isActive) return;
    let isLooking = false;
    const pass = async () => {
      if (isLooking) return;
      isLooking = true;
      // What can't be asked now is asked in the next pass.
      await Promise.allSettled([
        tellOfEnds(hear),
        safeMoves.tellOfEnd(),
        exchangeMoves.tellOfEnd(),
        strayUsdcMoves.tellOfEnd(),
        lookUpMoves(),
      ]);
      isLooking = false;
    };
    void pass();
    const timer = setInterval(pass, PASS_EVERY_MS);
    return () => clearInterval(timer);
  }, [sdk, isActive, hear]);
  return null;
}
