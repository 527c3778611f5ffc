import { type RefObject, useRef, useSyncExternalStore } from 'react';
import { queryClient } from '@/core/query';
import { createFrameTask } from '@/core/realtime/frameTask';
import { nuvraTransport, type TransportMessage } from '@/core/realtime/NuvraTransport';
import { useSubscription } from '@/core/realtime/useSubscription';
import { SPORTS_QUERY_KEYS } from '../data/sportsQueryKeys';
import type { SportsHomePayload } from '../data/sportsViews';
import { applyScoreUpdates, keepToldScores } from './applyScores';
import { refetchMissed, rememberLapse } from './missedScores';
import { buildSportsScoreSubscriptionMessage, SportsScoreSubscriptionRegistry } from './scoreSubscription';
import { collectSportsGameIdentifiers, readScoreUpdate, type SportsScoreUpdate } from './scoreUpdates';
import { standInForSocket } from './standInForSocket';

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

const subscribe = () => nuvraTransport.send(buildSportsScoreSubscriptionMessage(registry));

function register(): void {
  if (unregister) return;
  keepToldScores();
  const releases = [
    nuvraTransport.onMessage(['SPORTS_SCORE_UPDATE', 'SPORTS_SCORES_BATCH', 'SPORTS_HOME_REVISION'], receive),
    nuvraTransport.onConnected(() => {
      subscribe();
      refetchMissed();
    }),
    nuvraTransport.onDisconnected(rememberLapse),
    standInForSocket(),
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
    if (gameIds.length === 0 && registry.allGamesRefCount === 0) rememberLapse();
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
