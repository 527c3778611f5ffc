import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { releaseOnCleanup } from '@/core/hyperliquid/realtime/sharedStream';
import {
  retainUserActivityRealtime,
  retainUserSpotStateRealtime,
} from '@/core/hyperliquid/userState/sessions';

/** Keeps the person's shares, orders and fills on Hyperliquid current while the portfolio is on screen. */
export function useHip4PortfolioRealtime(userAddress: string | null | undefined): void {
  const queryClient = useQueryClient();
  useEffect(() => {
    if (!userAddress) return;
    const releaseSpot = releaseOnCleanup(retainUserSpotStateRealtime({ queryClient, userAddress }));
    const releaseActivity = releaseOnCleanup(retainUserActivityRealtime({ queryClient, userAddress }));
    return () => {
      releaseSpot();
      releaseActivity();
    };
  }, [queryClient, userAddress]);
}
