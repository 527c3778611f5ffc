import type { Query } from '@tanstack/react-query';
import { type RefObject, useRef, useSyncExternalStore } from 'react';
import { queryClient } from '@/core/query';
import { createFrameTask } from '@/core/realtime/frameTask';
import { nuvraTransport, type TransportMessage } from '@/core/realtime/NuvraTransport';
import { useSubscription } from '@/core/realtime/useSubscription';
import { SPORTS_QUERY_KEYS } from '../data/sportsQueryKeys';
import type { SportsHomePayload } from '../data/sportsViews';
import { applyScoreUpdates, isIntelligence } from './applyScores';
import { buildSportsScoreSubscriptionMessage, SportsScoreSubscriptionRegistry } from './scoreSubscription';
import { collectSportsGameIdentifiers, readScoreUpdate, type SportsScoreUpdate } from './scoreUpdates';

export { collectSportsGameIdentifiers };

/** Live scores over the app's socket. All screens share one subscription. */

interface Follower {
  /** Empty for every game. */
  ids: ReadonlySet<string>;
  lastUpdate: RefObject<SportsScoreUpdate | null>;
}

const registry = new SportsScoreSubscriptionRegistry();
const followers = new Set<Follower>();
let queue: SportsScoreUpdate[] = [];
let unregister: (() => void) | undefined;

const isWantedBy = ({ ids }: Follower, { gameId, slug }: SportsScoreUpdate): boolean =>
  ids.size === 0 || collectSportsGameIdentifiers(gameId, slug).some((id) => ids.has(id));

const applying = createFrameTask(() => {
  const updates = queue;
  queue = [];
  applyScoreUpdates(updates);
  for (const follower of followers) {
    const last = updates.findLast((update) => isWantedBy(follower, update));
    if (last) follower.lastUpdate.current = last;
  }
});

function receiveScores(values: readonly unknown[]): void {
  for (const value of values) {
    const update = readScoreUpdate(value);
    if (!update || ![...followers].some((follower) => isWantedBy(follower, update))) continue;
    queue.push(update);
    applying.request();
  }
}

/** Another revision than the held one means that games have come or gone. */
function receiveHomeRevision(revision: unknown): void {
  const queryKey = SPORTS_QUERY_KEYS.home;
  const home = queryClient.getQueryData<SportsHomePayload>(queryKey);
  if (typeof revision !== 'string' || !home || home.revision === revision) return;
  void queryClient.invalidateQueries({ queryKey }, { cancelRefetch: false });
}

function receive(message: TransportMessage): void {
  if (message.type === 'SPORTS_SCORE_UPDATE') receiveScores([message]);
  else if (message.type === 'SPORTS_HOME_REVISION') receiveHomeRevision(message.revision);
  else if (Array.isArray(message.updates)) receiveScores(message.updates);
}

/** What shows scores and is asked for too seldom to make up for one that was missed. */
const WITH_SCORES = new Set<unknown>(['live', 'game', 'home', 'league', 'discover', 'page', 'combo-ready']);

const YOUNG_MS = 10_000;

/** Scores were told, and then for a while not: what is held from before may have missed something, however young. */
let hasLapsed = false;

const isYoung = ({ state }: Query): boolean => Date.now() - state.dataUpdatedAt <= YOUNG_MS;

/** A home with a game that is on is asked for as a whole: its revision does not tell of scores. */
function forgetHomeRevision(isMissed: (query: Query) => boolean): void {
  const query = queryClient.getQueryCache().find({ queryKey: SPORTS_QUERY_KEYS.home });
  const home = query?.state.data as SportsHomePayload | undefined;
  if (!query || !home?.revision || home.live.length === 0 || !isMissed(query)) return;
  query.setState({ data: { ...home, revision: undefined } });
}

/**
 * Only changes are told: whoever was not listening when a game ended would see it as live for ever. So what is held of
 * the games that are followed from now on (without ids all of them) is asked for anew. At the first connection that is
 * next to nothing: the screen has just read it.
 */
function refetchMissed(gameIds: readonly string[] = []): void {
  const isMissed = (query: Query): boolean => {
    const [, list, id] = query.queryKey;
    if (gameIds.length === 0) return hasLapsed || !isYoung(query);
    if (list === 'game') return gameIds.includes(String(id));
    // Cards follow their games one by one while a page is scrolled: one answer does for all of them.
    return list === 'discover' && !isYoung(query);
  };
  if (gameIds.length === 0) forgetHomeRevision(isMissed);
  void queryClient.invalidateQueries(
    {
      predicate: (query) => {
        const [family, list] = query.queryKey;
        return family === 'sports' && WITH_SCORES.has(list) && !isIntelligence(query) && isMissed(query);
      },
    },
    { cancelRefetch: false },
  );
}

const subscribe = () => nuvraTransport.send(buildSportsScoreSubscriptionMessage(registry));

function register(): void {
  if (unregister) return;
  const releases = [
    nuvraTransport.onMessage(['SPORTS_SCORE_UPDATE', 'SPORTS_SCORES_BATCH', 'SPORTS_HOME_REVISION'], receive),
    nuvraTransport.onConnected(() => {
      subscribe();
      refetchMissed();
    }),
    nuvraTransport.onDisconnected(() => {
      hasLapsed = true;
    }),
  ];
  unregister = () => {
    for (const release of releases) release();
    unregister = undefined;
  };
}

/** Between two views nobody follows for a moment. What is held stays true that long, and need not be read again. */
const LINGER_MS = 30_000;

function followSportsScores(gameIds: readonly string[], lastUpdate: Follower['lastUpdate']): () => void {
  const follower: Follower = { ids: new Set(gameIds), lastUpdate };
  const wasFollowed = registry.covers(gameIds);
  registry.add(gameIds);
  followers.add(follower);
  register();
  if (nuvraTransport.isConnected()) {
    subscribe();
    if (!wasFollowed) refetchMissed(gameIds);
  }
  function end(): void {
    followers.delete(follower);
    registry.remove(gameIds);
    if (gameIds.length === 0 && registry.allGamesRefCount === 0) hasLapsed = true;
    if (followers.size > 0) {
      if (nuvraTransport.isConnected()) subscribe();
      return;
    }
    registry.reset();
    applying.cancel();
    queue = [];
    nuvraTransport.send({ type: 'UNSUBSCRIBE_SPORTS_SCORES' });
    unregister?.();
  }
  return () => void (gameIds.length === 0 ? setTimeout(end, LINGER_MS) : end());
}

function subscribeToConnection(listener: () => void): () => void {
  const releases = [nuvraTransport.onConnected(listener), nuvraTransport.onDisconnected(listener)];
  return () => {
    for (const release of releases) release();
  };
}

export interface SportsScoresOptions {
  /** Ids or slugs of the games on show; without any, every game is followed. */
  gameIds?: readonly string[];
  enabled?: boolean;
}

/** Keeps the scores in all cached sports data live while the calling screen is shown. */
export function useSportsScoresWS({ gameIds = [], enabled = true }: SportsScoresOptions = {}): {
  isConnected: boolean;
  lastUpdateRef: RefObject<SportsScoreUpdate | null>;
} {
  const lastUpdateRef = useRef<SportsScoreUpdate | null>(null);
  const wanted = JSON.stringify(collectSportsGameIdentifiers(...gameIds).sort());
  useSubscription(enabled ? wanted : '', (list) =>
    followSportsScores(JSON.parse(list) as string[], lastUpdateRef),
  );
  const isConnected = useSyncExternalStore(subscribeToConnection, () => nuvraTransport.isConnected());
  return { isConnected, lastUpdateRef };
}
