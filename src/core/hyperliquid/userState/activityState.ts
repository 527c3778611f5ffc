import * as v from 'valibot';
import { parseNumeric } from '@/core/records';
import { knownItems, maybe } from '@/core/schemas';
import {
  MAIN_DEX_KEY,
  normalizeDexName,
  normalizeRequestedDexNames,
  normalizeUserAddress,
  ownRecord,
} from './names';

const Id = maybe(v.union([v.number(), v.string()]));

// Only what tells records apart is read here; lists read the rest of them through `orderRecords`.
const OpenOrder = v.looseObject({ oid: Id, cloid: Id, clientOid: Id });
const UserFill = v.looseObject({ tid: Id, hash: Id, oid: Id });
const HistoricalOrder = v.looseObject({});

export const OpenOrders = knownItems(OpenOrder);
export const UserFills = knownItems(UserFill);
export const HistoricalOrders = knownItems(HistoricalOrder);

export type OpenOrder = v.InferOutput<typeof OpenOrder>;
export type UserFill = v.InferOutput<typeof UserFill>;
export type OpenOrders = v.InferOutput<typeof OpenOrders>;
export type UserFills = v.InferOutput<typeof UserFills>;
export type HistoricalOrders = v.InferOutput<typeof HistoricalOrders>;
type HistoricalOrder = v.InferOutput<typeof HistoricalOrder>;

const MOST_FILLS = 200;

/** What the exchange has last answered, without what was pushed since. */
interface ToldHistory {
  fills: UserFill[];
  historicalOrders: HistoricalOrder[];
  /** When old orders were asked for, by the phone's clock, and which were open then. */
  ordersAskedAt: number;
  open: string;
}

/** One user's orders and fills. */
export interface UserActivityState {
  user: string;
  /** Without the main dex. */
  dexNames: string[];
  /** Of the main dex and all of `dexNames`. */
  openOrders: OpenOrder[];
  openOrdersByDex: Record<string, OpenOrder[]>;
  fills: UserFill[];
  historicalOrders: HistoricalOrder[];
  told?: ToldHistory | undefined;
  updatedAt: number;
}

interface UserActivityUpdate {
  user: string;
  requestedDexNames?: readonly string[];
  /** Of the main dex. */
  openOrders?: OpenOrder[];
  openOrdersByDex?: Record<string, OpenOrder[]>;
  fills?: UserFill[];
  historicalOrders?: HistoricalOrder[];
  told?: ToldHistory;
  previousState?: UserActivityState;
  updatedAt?: number;
}

/** A list that is given replaces the previous one whole; the others are carried over. */
export function createUserActivityState(update: UserActivityUpdate): UserActivityState {
  const previous = ownRecord(update.user, update.previousState);
  const updatedDexes = Object.entries(update.openOrdersByDex ?? {});
  const openOrdersByDex: Record<string, OpenOrder[]> = {
    ...(previous && (previous.openOrdersByDex ?? { [MAIN_DEX_KEY]: previous.openOrders })),
    ...(update.openOrders && { [MAIN_DEX_KEY]: update.openOrders }),
    ...Object.fromEntries(updatedDexes.map(([dex, orders]) => [normalizeDexName(dex), orders])),
  };
  const dexNames = normalizeRequestedDexNames([
    ...(previous?.dexNames ?? []),
    ...(update.requestedDexNames ?? []),
    ...updatedDexes.map(([dex]) => dex),
  ]);
  return {
    user: normalizeUserAddress(update.user),
    dexNames,
    openOrders:
      updatedDexes.length > 0 || dexNames.length > 0
        ? mergeOpenOrdersByDex(openOrdersByDex, dexNames)
        : (update.openOrders ?? previous?.openOrders ?? []),
    openOrdersByDex,
    fills: update.fills ?? previous?.fills ?? [],
    historicalOrders: update.historicalOrders ?? previous?.historicalOrders ?? [],
    told: update.told ?? previous?.told,
    updatedAt: update.updatedAt ?? Date.now(),
  };
}

/** The main dex's orders, then those of the given dexes. Order ids repeat between dexes, but not within one. */
export function mergeOpenOrdersByDex(
  ordersByDex: Record<string, OpenOrder[]>,
  dexNames: readonly string[],
): OpenOrder[] {
  return [MAIN_DEX_KEY, ...normalizeRequestedDexNames(dexNames)].flatMap((dex) => {
    const orders = ordersByDex[dex];
    if (!Array.isArray(orders)) return [];
    return [...new Map(orders.map((order, position) => [getOrderId(order, position), order])).values()];
  });
}

function getOrderId(order: OpenOrder, position: number): string {
  if (order.oid !== undefined) return `oid:${order.oid}`;
  const clientId = order.cloid ?? order.clientOid;
  return clientId ? `cloid:${clientId}` : `position:${position}`;
}

/** With a list, even an empty one: the main dex and exactly those. Without: every known dex. */
export function selectUserActivityOpenOrders(
  activity?: UserActivityState,
  dexNames?: readonly string[],
): OpenOrder[] | undefined {
  return activity && dexNames
    ? mergeOpenOrdersByDex(activity.openOrdersByDex, dexNames)
    : activity?.openOrders;
}

export function selectUserActivityFills(activity?: UserActivityState): UserFill[] | undefined {
  return activity?.fills;
}

export function selectUserActivityHistoricalOrders(
  activity?: UserActivityState,
): HistoricalOrder[] | undefined {
  return activity?.historicalOrders;
}

/** `tid` comes first: the fills of one order share its `hash` and `oid`. */
export function getFillId(fill: Partial<UserFill>): string | undefined {
  return (fill.tid ?? fill.hash ?? fill.oid)?.toString();
}

/** The newest fills, newest first. A fill that is known already stays as it is. */
export function mergeUserFills(
  existing: unknown,
  incoming: readonly UserFill[],
  most = MOST_FILLS,
): UserFill[] {
  const known: UserFill[] = Array.isArray(existing) ? existing : [];
  const fills = new Map(known.map((fill) => [getFillId(fill), fill]));
  for (const fill of incoming) {
    if (!fills.has(getFillId(fill))) fills.set(getFillId(fill), fill);
  }
  fills.delete(undefined);
  return [...fills.values()].sort((a, b) => getFillTime(b) - getFillTime(a)).slice(0, most);
}

export function getFillTime({ time, timestamp, ts }: UserFill): number {
  return parseNumeric(time ?? timestamp ?? ts) ?? 0;
}
