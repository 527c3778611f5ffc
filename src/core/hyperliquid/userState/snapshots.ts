import type { InfoClient } from '@nktkas/hyperliquid';
import * as v from 'valibot';
import { noteOwner } from '@/core/session/owner';
import { loadInfoClient } from '../loadClients';
import {
  createUserActivityState,
  getFillId,
  getFillTime,
  HistoricalOrders,
  mergeUserFills,
  OpenOrders,
  type UserActivityState,
  UserFills,
} from './activityState';
import { runtimeNetworkKey } from './keys';
import { normalizeRequestedDexNames, ownRecord } from './names';
import { ClearinghouseState, createUserPerpsState, type UserPerpsState } from './perpsState';
import { pushed } from './pushed';
import {
  selectRuntimeUserActivityState,
  selectRuntimeUserPerpsState,
  useHyperliquidRuntimeStore,
} from './runtimeStore';
import { createUserSpotState, SpotClearinghouseState, type UserSpotState } from './spotState';

interface SnapshotRequest {
  user: string;
  client?: InfoClient;
  updatedAt?: number;
}

interface DexSnapshotRequest<State> extends SnapshotRequest {
  dexNames?: readonly string[];
  previousState?: State;
}

/** An extra dex that does not answer keeps its previous state. */
export async function fetchUserPerpsState(
  request: DexSnapshotRequest<UserPerpsState>,
): Promise<UserPerpsState> {
  const { user, previousState, updatedAt } = request;
  const client = request.client ?? (await loadInfoClient());
  const requestedDexNames = normalizeRequestedDexNames(request.dexNames);
  const read = async (dex?: string) =>
    v.parse(ClearinghouseState, await client.clearinghouseState({ user, dex }));
  const main = await read();
  const extras = await Promise.allSettled(
    requestedDexNames.map(async (dex) => ({ dex, state: await read(dex) })),
  );
  const answered = extras.flatMap((extra) => (extra.status === 'fulfilled' ? extra.value : []));
  const dexStates = [{ dex: '', state: main }, ...answered];
  return createUserPerpsState({ user, requestedDexNames, dexStates, previousState, updatedAt });
}

export async function fetchUserSpotState({
  user,
  client,
  updatedAt,
}: SnapshotRequest): Promise<UserSpotState> {
  const answer = await (client ?? (await loadInfoClient())).spotClearinghouseState({ user });
  return createUserSpotState({ user, spotState: v.parse(SpotClearinghouseState, answer), updatedAt });
}

/** Of fills, the exchange tells no more at once. */
const MOST_TOLD = 2000;
/** An order that ended at once was never seen open, and may have no fill. */
const ORDERS_FRESH_MS = 30_000;

/** The same list when nothing was traded since. Every line of an answer counts towards the exchange's limit of requests. */
async function readFills(client: InfoClient, user: string, known: UserFills = []): Promise<UserFills> {
  const startTime = Math.max(0, ...known.map(getFillTime));
  if (startTime > 0) {
    const told = v.parse(UserFills, await client.userFillsByTime({ user, startTime }));
    const knownIds = new Set(known.map(getFillId));
    const news = told.filter((fill) => !knownIds.has(getFillId(fill)));
    // Of more, it tells the oldest.
    if (told.length < MOST_TOLD) return news.length > 0 ? mergeUserFills(known, news, MOST_TOLD) : known;
  }
  return v.parse(UserFills, await client.userFills({ user }));
}

/** Fails as a whole when any dex does not answer: a list with orders missing would look complete. */
export async function fetchUserActivityState(
  request: DexSnapshotRequest<UserActivityState>,
): Promise<UserActivityState> {
  const { user, previousState, updatedAt } = request;
  const client = request.client ?? (await loadInfoClient());
  const requestedDexNames = normalizeRequestedDexNames(request.dexNames);
  const readOrders = async (dex?: string) =>
    v.parse(OpenOrders, await client.frontendOpenOrders({ user, dex }));
  const readHistory = async () => ({
    ordersAskedAt: Date.now(),
    historicalOrders: v.parse(HistoricalOrders, await client.historicalOrders({ user })),
  });
  const before = ownRecord(user, previousState)?.told;
  const isFresh = before !== undefined && Date.now() - before.ordersAskedAt < ORDERS_FRESH_MS;
  const [openOrders, extras, fills, asked] = await Promise.all([
    readOrders(),
    Promise.all(requestedDexNames.map(async (dex) => [dex, await readOrders(dex)] as const)),
    readFills(client, user, before?.fills),
    isFresh ? undefined : readHistory(),
  ]);
  const open = [openOrders, ...extras.map(([, orders]) => orders)]
    .flat()
    .map(({ oid, sz }) => `${oid} ${sz}`)
    .join();
  // Old orders can't be asked for by their time: while none has come, gone or been filled, they are the same.
  const isSame = isFresh && before.open === open && before.fills === fills;
  const history = asked ?? (isSame ? before : await readHistory());
  const { historicalOrders, ordersAskedAt } = history;
  return createUserActivityState({
    user,
    requestedDexNames,
    openOrders,
    openOrdersByDex: Object.fromEntries(extras),
    fills,
    historicalOrders,
    told: { fills, historicalOrders, ordersAskedAt, open },
    previousState,
    updatedAt,
  });
}

const runtime = () => useHyperliquidRuntimeStore.getState();

/**
 * Stores the answer together with what was pushed while it was on its way. One that comes after a sign-out or a switch of
 * network fails.
 */
async function storeSnapshot<State extends { user: string }>(
  read: () => Promise<State>,
  pushes: { layOver(answer: State, askedAt: number): State },
  store: (state: State) => void,
): Promise<State> {
  const owner = noteOwner({ account: runtimeNetworkKey });
  const askedAt = Date.now();
  const answer = await read();
  owner.assertCurrent();
  const state = pushes.layOver(answer, askedAt);
  store(state);
  return state;
}

export function bootstrapUserPerpsState(
  request: DexSnapshotRequest<UserPerpsState>,
): Promise<UserPerpsState> {
  const previousState = request.previousState ?? selectRuntimeUserPerpsState(request.user)(runtime());
  return storeSnapshot(
    () => fetchUserPerpsState({ ...request, previousState }),
    pushed.perps,
    runtime().setUserPerpsState,
  );
}

export function bootstrapUserSpotState(request: SnapshotRequest): Promise<UserSpotState> {
  return storeSnapshot(() => fetchUserSpotState(request), pushed.spot, runtime().setUserSpotState);
}

export function bootstrapUserActivityState(
  request: DexSnapshotRequest<UserActivityState>,
): Promise<UserActivityState> {
  const previousState = request.previousState ?? selectRuntimeUserActivityState(request.user)(runtime());
  return storeSnapshot(
    () => fetchUserActivityState({ ...request, previousState }),
    pushed.activity,
    runtime().setUserActivityState,
  );
}
