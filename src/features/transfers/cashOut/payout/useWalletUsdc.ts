import { useQuery } from '@tanstack/react-query';
import { serverNow } from '@/core/serverClock';
import { readWalletUsdc } from './usdc';

const RETRY_MS = 5000;
const WATCH_MS = 15_000;

/** What the wallet holds to be paid out, in base units as text, and when that was so. Read again while it is watched. */
export const useWalletUsdc = (address: string, isWatched = false) =>
  useQuery({
    queryKey: ['cash-out', 'wallet-usdc', address],
    queryFn: async () => ({ units: String(await readWalletUsdc(address)), readAt: serverNow() }),
    enabled: address !== '',
    staleTime: 0,
    // Without it nothing can be entered, so a failed reading is repeated.
    refetchInterval: ({ state }) => (state.status === 'error' ? RETRY_MS : isWatched && WATCH_MS),
  });
