import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { TransportMessage } from '@/core/realtime/NuvraTransport';
import { useSubscription } from '@/core/realtime/useSubscription';
import type { UpOrDownMarket } from '@/core/rounds/round';
import { useUpOrDownStore } from '@/core/rounds/roundStore';
import { getLiveBetRound, toLiveBet, type UpOrDownLiveBet } from './liveBet';
import type { MarketResolvedMessage } from './roundResolution';
import { upOrDownWS } from './upOrDownWS';

/** Many changes can arrive for one frame on screen. */
const FLUSH_MS = 16;

const NO_MARKETS: readonly UpOrDownMarket[] = [];

/** How many screens keep the store's rounds live. */
let screens = 0;

export interface UpOrDownWebSocketOptions {
  /** Tickers; none means all. */
  assets?: readonly string[];
  /** Rounds that the screen has read, to which the live changes apply. */
  baselineMarkets?: readonly UpOrDownMarket[];
  subscribeLiveBets?: boolean;
  liveBetsMarketSlug?: string;
  maxLiveBets?: number;
  onMarketResolved?: (message: MarketResolvedMessage) => void;
  enabled?: boolean;
  trackCandleUpdates?: boolean;
}

/** Keeps the store's rounds live while a screen shows them. */
export function useUpOrDownWebSocket({
  assets = [],
  baselineMarkets = NO_MARKETS,
  subscribeLiveBets = false,
  liveBetsMarketSlug,
  maxLiveBets = 50,
  onMarketResolved,
  enabled = true,
  trackCandleUpdates = false,
}: UpOrDownWebSocketOptions = {}) {
  const [isConnected, setIsConnected] = useState(() => upOrDownWS.isConnected());
  const [lastCandleUpdate, setLastCandleUpdate] = useState<TransportMessage | null>(null);
  const [lastResolvedMarket, setLastResolvedMarket] = useState<MarketResolvedMessage | null>(null);
  const [liveBets, addLiveBet] = useLiveBets(liveBetsMarketSlug, maxLiveBets);
  useSeeds(baselineMarkets, enabled);

  const setConnected = (connected: boolean) => {
    setIsConnected(connected);
    useUpOrDownStore.getState().setWebSocketConnected(connected);
  };
  const takeVerdict = useEffectEvent((message: MarketResolvedMessage) => {
    setLastResolvedMarket(message);
    onMarketResolved?.(message);
  });
  const takeBet = useEffectEvent(addLiveBet);
  const subscribe = () => {
    upOrDownWS.subscribeToMarkets(assets);
    if (subscribeLiveBets) upOrDownWS.subscribeToLiveBets(liveBetsMarketSlug);
  };

  const watched = [assets.join(), subscribeLiveBets, liveBetsMarketSlug, trackCandleUpdates];
  useSubscription(enabled ? JSON.stringify(watched) : '', () => {
    screens += 1;
    subscribe();
    // Others may have opened the socket long ago: no event will tell.
    setConnected(upOrDownWS.isConnected());
    const batch = batchRounds();
    const releases = [
      upOrDownWS.on('connected', () => setConnected(true)),
      upOrDownWS.on('disconnected', () => setConnected(false)),
      upOrDownWS.on('assets_changed', () => useUpOrDownStore.getState().keepMarkets(isSurelyFollowed)),
      upOrDownWS.on('up_or_down_update', ({ markets }) => batch.add(markets)),
      upOrDownWS.on('market_resolved', (message) => takeVerdict(message)),
      ...(trackCandleUpdates ? [upOrDownWS.on('candle_update', setLastCandleUpdate)] : []),
      ...(subscribeLiveBets ? [upOrDownWS.on('live_bet', (message) => takeBet(message))] : []),
    ];
    return () => {
      batch.drop();
      for (const release of releases) release();
      upOrDownWS.unsubscribeFromMarkets(assets);
      if (subscribeLiveBets) upOrDownWS.unsubscribeFromLiveBets();
      screens -= 1;
      const isLive = screens > 0 && upOrDownWS.isConnected();
      if (!isLive) useUpOrDownStore.getState().setWebSocketConnected(false);
    };
  });

  return {
    isConnected: enabled && isConnected,
    /** Newest first. */
    liveBets,
    lastCandleUpdate,
    lastResolvedMarket,
    /** Drops what every other screen has subscribed to. */
    reconnect() {
      upOrDownWS.disconnectAll();
      subscribe();
    },
  };
}

const isFollowed = (round: UpOrDownMarket): boolean => upOrDownWS.isFollowed(round);
/** A copy that does not say of which coin it is comes back with the next news of it. */
const isSurelyFollowed = (round: UpOrDownMarket): boolean => round.asset !== undefined && isFollowed(round);

/** Hands rounds to the store, of each only the latest. */
function batchRounds() {
  const pending = new Map<string, UpOrDownMarket>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const flush = () => {
    timer = undefined;
    // News of a coin that nobody follows any more would be the last.
    const rounds = [...pending.values()].filter(isFollowed);
    pending.clear();
    useUpOrDownStore.getState().updateMarkets(rounds);
  };
  return {
    add(rounds: readonly UpOrDownMarket[]) {
      if (rounds.length === 0) return;
      for (const round of rounds) pending.set(round.slug, round);
      timer ??= setTimeout(flush, FLUSH_MS);
    },
    drop: () => clearTimeout(timer),
  };
}

function useSeeds(rounds: readonly UpOrDownMarket[], enabled: boolean): void {
  const seeded = useRef(new Map<string, UpOrDownMarket>());
  const wasEnabled = useRef(false);
  useEffect(() => {
    // The channel may have forgotten them meanwhile.
    if (!wasEnabled.current) seeded.current.clear();
    wasEnabled.current = enabled;
    if (!enabled) return;
    const fresh = rounds.filter((round) => seeded.current.get(round.slug) !== round);
    if (fresh.length === 0) return;
    for (const round of fresh) seeded.current.set(round.slug, round);
    upOrDownWS.seedMarkets(fresh);
  }, [rounds, enabled]);
}

/** The bets on one round, or on any when none is named. */
function useLiveBets(round: string | undefined, maxLiveBets: number) {
  const [bets, setBets] = useState<{ round?: string; list: readonly UpOrDownLiveBet[] }>({ list: [] });
  const listOf = (known: typeof bets) => (known.round === round ? known.list : []);
  const add = (message: TransportMessage) => {
    // The server may still send those of the round that was shown before.
    const named = getLiveBetRound(message);
    if (round && named && named !== round) return;
    const bet = toLiveBet(message);
    setBets((before) => {
      const list = listOf(before);
      if (list.some(({ id }) => id === bet.id)) return before;
      return { round, list: [bet, ...list].slice(0, maxLiveBets) };
    });
  };
  return [listOf(bets), add] as const;
}
