import type { Json } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import type { Network } from './signing.ts';

/** What the exchange has been asked, and what it is to refuse: for tests and levers. */

export interface SeenAction {
  type: string;
  action: Json;
  nonce: number;
  network: Network;
  signer?: string | undefined;
  /** The account that it acted for. */
  owner?: string;
  /** Why the whole action was refused. */
  refusal?: string;
}

export type Request = Json & { type: string };

type Door = 'subscription' | 'info' | 'action';

/** A server that runs for days keeps only the latest requests. */
const KEPT = 2000;

const traffic = defineState(() => ({
  actions: [] as SeenAction[],
  info: [] as Request[],
  subscriptions: new Set<Request>(),
  refusals: new Map<string, string>(),
  spent: { minute: 0, points: 0 },
  isPatient: false,
}));

function keep<Entry>(list: Entry[], entry: Entry): void {
  if (list.push(entry) > KEPT) list.shift();
}

export const noteAction = (sandbox: Sandbox, seen: SeenAction) => keep(traffic(sandbox).actions, seen);
export const noteInfo = (sandbox: Sandbox, request: Request) => keep(traffic(sandbox).info, request);

/** Returns a function for when the subscription ends. */
export function noteSubscription(sandbox: Sandbox, request: Request): () => void {
  traffic(sandbox).subscriptions.add(request);
  return () => traffic(sandbox).subscriptions.delete(request);
}

/** In a minute, for each address on the internet. Whoever asks more gets no answers until it is over. */
const POINTS = 1200;
const MINUTE = 60_000;
const CHEAP = ['l2Book', 'allMids', 'clearinghouseState', 'spotClearinghouseState', 'orderStatus'];
/** These cost one more for every so many items in their answer. */
const LISTS = ['userFills', 'userFillsByTime', 'historicalOrders', 'userNonFundingLedgerUpdates'];
const ITEMS_FOR_A_POINT = 20;
const costOf = (type: string): number => (CHEAP.includes(type) ? 2 : type === 'userRole' ? 60 : 20);

/** For tests that start the app more often than anybody does: from now on every question is answered. */
export function liftLimit(sandbox: Sandbox): void {
  traffic(sandbox).isPatient = true;
}

/** Counts a question. False: it is one too many. */
export function isWithinLimit(sandbox: Sandbox, type: string): boolean {
  const { spent, isPatient } = traffic(sandbox);
  if (isPatient) return true;
  const minute = Math.floor(sandbox.now() / MINUTE);
  if (spent.minute !== minute) Object.assign(spent, { minute, points: 0 });
  spent.points += costOf(type);
  return spent.points <= POINTS;
}

/** What it costs beyond the question. */
export function countAnswer(sandbox: Sandbox, type: string, answer: unknown): void {
  const { spent } = traffic(sandbox);
  if (LISTS.includes(type) && Array.isArray(answer)) {
    spent.points += Math.floor(answer.length / ITEMS_FOR_A_POINT);
  }
}

const only = <Entry extends { type: string }>(entries: Iterable<Entry>, type?: string) =>
  [...entries].filter((entry) => type === undefined || entry.type === type);

/** Every well-formed action that was posted, refused or not. */
export const seenActions = (sandbox: Sandbox, type?: string) => only(traffic(sandbox).actions, type);
export const seenInfo = (sandbox: Sandbox, type?: string) => only(traffic(sandbox).info, type);
export const openSubscriptions = (sandbox: Sandbox, type?: string) =>
  only(traffic(sandbox).subscriptions, type);

/** Refuses every subscription, info request or action of a type, until the returned function is called. */
export function refuse(sandbox: Sandbox, door: Door, type: string, reason = 'Not available.'): () => void {
  const { refusals } = traffic(sandbox);
  refusals.set(`${door}/${type}`, reason);
  return () => void refusals.delete(`${door}/${type}`);
}

export const refusalOf = (sandbox: Sandbox, door: Door, type: string): string | undefined =>
  traffic(sandbox).refusals.get(`${door}/${type}`);

export const stopRefusing = (sandbox: Sandbox): void => traffic(sandbox).refusals.clear();
