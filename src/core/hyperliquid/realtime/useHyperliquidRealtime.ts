import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { retainAllMidsRealtime, watchMids } from '../marketData/allMids';
import { guessListedCoin } from '../marketData/marketLists';
import { normalizeRequestedDexNames } from '../userState/names';
import { retainUserActivityRealtime, retainUserPerpsStateRealtime } from '../userState/sessions';
import { followPerpsChannels, type PerpsChannels } from './perpsChannels';
import { releaseOnCleanup } from './sharedStream';

const DEFAULTS = {
  enabled: true,
  subscribeAllMids: false,
  subscribeOrderBook: false,
  subscribeBbo: false,
  subscribeTrades: false,
  subscribeAssetContext: false,
  subscribeAllDexsAssetCtxs: false,
  subscribeUserPerps: true,
  subscribeUserActivity: true,
  subscribeAllDexsClearinghouseState: true,
  candleThrottleMs: 0,
  bboThrottleMs: 250,
};

type Settings = typeof DEFAULTS;

interface Subjects extends Pick<PerpsChannels, 'coin' | 'tradesCoin' | 'interval'> {
  userAddress?: string | null;
  /** Further dexes whose open orders are followed. */
  userActivityDexNames?: readonly string[] | null;
}

export type HyperliquidRealtimeOptions = Subjects & { [Name in keyof Settings]?: Settings[Name] | null };

export function resolveHyperliquidRealtimeOptions(options: HyperliquidRealtimeOptions): Subjects & Settings {
  const settings = Object.entries(DEFAULTS).map(([name, value]) => [
    name,
    options[name as keyof Settings] ?? value,
  ]);
  return { ...options, ...(Object.fromEntries(settings) as Settings) };
}

/** Keeps a market and a user's account live while the screen is mounted. The screen reads the queries and stores. */
export function useHyperliquidRealtime(options: HyperliquidRealtimeOptions): void {
  const queryClient = useQueryClient();
  const resolved = resolveHyperliquidRealtimeOptions(options);
  const { enabled, userAddress, interval, candleThrottleMs, bboThrottleMs } = resolved;
  const { subscribeUserPerps, subscribeUserActivity, subscribeAllDexsClearinghouseState, subscribeAllMids } =
    resolved;
  const {
    subscribeOrderBook,
    subscribeBbo,
    subscribeTrades,
    subscribeAssetContext,
    subscribeAllDexsAssetCtxs,
  } = resolved;
  const coin = guessListedCoin(resolved.coin ?? '');
  const tradesCoin = resolved.tradesCoin ? guessListedCoin(resolved.tradesCoin) : coin;
  // As text, so that a new list of the same names restarts nothing.
  const dexKey = normalizeRequestedDexNames(resolved.userActivityDexNames).join('|');

  useEffect(() => {
    if (!enabled || !userAddress || !subscribeUserPerps) return;
    return releaseOnCleanup(
      retainUserPerpsStateRealtime({ queryClient, userAddress, subscribeAllDexsClearinghouseState }),
    );
  }, [enabled, queryClient, subscribeAllDexsClearinghouseState, subscribeUserPerps, userAddress]);

  useEffect(() => {
    if (!enabled || !userAddress || !subscribeUserActivity) return;
    return releaseOnCleanup(
      retainUserActivityRealtime({ queryClient, userAddress, dexNames: dexKey.split('|') }),
    );
  }, [dexKey, enabled, queryClient, subscribeUserActivity, userAddress]);

  useEffect(() => {
    if (!enabled || !subscribeAllMids) return;
    const mids = retainAllMidsRealtime();
    const stopWatching = watchMids(queryClient);
    return () => {
      stopWatching();
      void mids.release();
    };
  }, [enabled, queryClient, subscribeAllMids]);

  useEffect(() => {
    if (!enabled) return;
    return followPerpsChannels(queryClient, {
      coin,
      tradesCoin,
      interval,
      subscribeOrderBook,
      subscribeBbo,
      subscribeTrades,
      subscribeAssetContext,
      subscribeAllDexsAssetCtxs,
      candleThrottleMs,
      bboThrottleMs,
    });
  }, [
    enabled,
    queryClient,
    coin,
    tradesCoin,
    interval,
    subscribeOrderBook,
    subscribeBbo,
    subscribeTrades,
    subscribeAssetContext,
    subscribeAllDexsAssetCtxs,
    candleThrottleMs,
    bboThrottleMs,
  ]);
}
