import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { noteOrderFill } from '@/core/positions/freshTrades';
import { listFill } from '@/core/positions/listedFills';
import { serverNow } from '@/core/serverClock';
import { noteOwner, OwnerChangedError, type WorkOwner } from '@/core/session/owner';
import { createSharedRuns } from '@/core/session/sharedRuns';
import { createPersonStore } from '@/core/stores/createStore';
import { getAppState } from '@/platform/appState';
import { triggerPostTradeRefetch } from '../../tradeRefetch';
import { generateOrderKey, getOrderStore } from '../../tradingStore';
import { isOnScreen, tellEachStep, tellOnlyEnd } from '../ordersOnScreen';
import { forgetOpenOrder, keepOpenOrder, readOpenOrders, type SentOrder } from './openOrders';
import { judgeOrder, type OrderStanding, type PlacedOrderEnd, UNCLEAR_MS } from './orderStanding';
import { type PlacedOrder, readPlacedOrder } from './readPlacedOrder';
import { isSameOrder, type OrderTerms } from './sameOrder';
import { haveSharesMoved } from './sharesMoved';
import { tellOrderEnd } from './tellOrderEnd';

/**
 * Follows orders whose answer was lost or said too little, until it is known what became of them: whichever screen sent
 * them, after it was left, and after a restart. It asks, and never sends anything.
 */

interface FollowedOrders {
  /** By the order's id; also of those that have ended since the app started. */
  standings: Readonly<Record<string, OrderStanding | undefined>>;
  /** Those whose end the person can hardly have read yet. */
  justEnded: readonly SentOrder[];
}

export const useFollowedOrders = createPersonStore<FollowedOrders>(() => ({ standings: {}, justEnded: [] }));

const standingOf = (orderId: string) => useFollowedOrders.getState().standings[orderId];

const findKept = (personId: string, orderId: string): SentOrder | undefined =>
  readOpenOrders(personId).find((order) => order.orderId === orderId);

/** Most answers come within a second or two. */
function getPause(followedFor: number): number {
  if (followedFor < 1000) return 1000;
  if (followedFor < 3000) return 2000;
  return followedFor < 180_000 ? 4000 : 20_000;
}

/** Longer than any round of waiting and asking takes: what goes beyond, the phone slept. */
const LONGEST_ROUND_MS = 60_000;

interface Search {
  owner: WorkOwner;
  /** Counted by rounds: a phone's clock can be set, and nobody was asked while it slept or the app was closed. */
  askedForMs: number;
}

const searches = new Map<string, Search>();

/** How long this run of the app has been asking what became of an order. */
export const askedFor = (orderId: string): number => searches.get(orderId)?.askedForMs ?? 0;

/** For an order that was kept as an open one: the person hears once how it ends. */
export function followOpenOrder(order: SentOrder): void {
  tellOnlyEnd(order.orderId);
  followOrder(order);
}

/** The same for an order that was answered, but not with how much it has traded. */
export function leaveOrderOpen(order: SentOrder): void {
  const personId = noteOwner().subject ?? '';
  try {
    // One whose answer was lost has been kept since it left.
    if (!findKept(personId, order.orderId)) keepOpenOrder(personId, order);
    followOpenOrder(order);
  } catch (error) {
    captureHandledError(error, { location: 'openOrders.keep', level: 'warning', deduplicate: true });
  }
}

/** May be called again for the same order. */
export function followOrder(order: PlacedOrder): void {
  const { orderId } = order;
  const owner = noteOwner();
  const known = standingOf(orderId);
  // Another screen has asked for it.
  if (known?.end) end(owner.subject, orderId, known.end, known);
  if (known?.end || searches.get(orderId)?.owner.isCurrent()) return;
  const search = { owner, askedForMs: 0 };
  searches.set(orderId, search);
  void follow(order, search);
}

async function follow(order: PlacedOrder, search: Search): Promise<void> {
  const { owner } = search;
  while (owner.isCurrent() && !standingOf(order.orderId)?.end) {
    const since = serverNow();
    const pause = getPause(search.askedForMs);
    await new Promise((resolve) => setTimeout(resolve, pause));
    if (!owner.isCurrent() || getAppState() !== 'active') continue;
    await lookUpOrder(order);
    search.askedForMs += Math.min(Math.max(serverNow() - since, pause), LONGEST_ROUND_MS);
  }
  if (searches.get(order.orderId) === search) searches.delete(order.orderId);
}

/** Takes up what an earlier run of the app, or an earlier visit of the person, has left open. */
export function followOpenOrders(): void {
  const { subject } = noteOwner();
  if (!subject) return;
  for (const order of readOpenOrders(subject)) if (!isAwaited(order.orderId)) followOpenOrder(order);
}

/** Orders whose own answer may still come, by who waits for it. */
const awaited = new Map<string, WorkOwner>();
const isAwaited = (orderId: string): boolean => awaited.get(orderId)?.isCurrent() === true;

/** For as long as an order's own sender has it in hand: nobody else asks for it, and finds it missing. */
export async function whileAwaited<Answer>(orderId: string, work: () => Promise<Answer>): Promise<Answer> {
  awaited.set(orderId, noteOwner());
  return work().finally(() => awaited.delete(orderId));
}

/** For an order whose sender finds out itself how it ends. Only what ends the app leaves it to the next start. */
export async function whileKept<Result>(order: SentOrder, work: () => Promise<Result>): Promise<Result> {
  const owner = noteOwner();
  const personId = owner.subject ?? '';
  keepOpenOrder(personId, order);
  let isOpen = false;
  try {
    return await whileAwaited(order.orderId, work);
  } catch (error) {
    // The work also ends with the wallet that it was for, which the person can change while the order is out.
    isOpen = error instanceof OwnerChangedError;
    throw error;
  } finally {
    if (owner.isCurrent()) {
      if (isOpen) followOpenOrder(order);
      else dropOpenOrder(personId, order.orderId);
    }
  }
}

const shareLookUp = createSharedRuns<OrderStanding | undefined>();

/** Asks now, together with whoever is asking already. Nothing as long as nobody has answered. */
export function lookUpOrder(order: PlacedOrder): Promise<OrderStanding | undefined> {
  const { orderId } = order;
  const known = standingOf(orderId);
  if (known?.end || isAwaited(orderId)) return Promise.resolve(known);
  return shareLookUp(orderId, () => ask(order));
}

async function ask(order: PlacedOrder): Promise<OrderStanding | undefined> {
  const owner = noteOwner();
  const reading = await readPlacedOrder(order);
  if (!owner.isCurrent()) return undefined;
  // What was written down as it left knows best when that was.
  const kept = findKept(owner.subject ?? '', order.orderId);
  const judged = judgeOrder(kept ?? order, reading, serverNow(), standingOf(order.orderId));
  // The exchange itself answers for its orders, for those on Polymarket a backend does.
  const isProven = judged?.end !== 'missing' || order.platform === 'hyperliquid';
  const standing = isProven ? judged : await proveMissing(judged, kept);
  if (!standing || !owner.isCurrent()) return undefined;
  useFollowedOrders.setState(({ standings }) => ({ standings: { ...standings, [order.orderId]: standing } }));
  if (standing.end) {
    listFill(order.orderId, standing.answer?.fillReceipt);
    if (kept) noteOrderFill(kept, standing.answer?.fillReceipt);
    end(owner.subject, order.orderId, standing.end, standing);
  }
  return standing;
}

/** Nothing was traded only where the chain shows as many shares as before. */
async function proveMissing(
  { end, ...standing }: OrderStanding,
  order: SentOrder | undefined,
): Promise<OrderStanding> {
  const haveMoved = order && (await haveSharesMoved(order));
  if (haveMoved === false) return { ...standing, end };
  const canTell = haveMoved === undefined && order?.sharesBefore !== undefined;
  const isDue = serverNow() - standing.answeredSince >= UNCLEAR_MS;
  return canTell && !isDue ? standing : { ...standing, end: 'unknown' };
}

/** Nobody reads an end sooner. A slide that comes before began without knowing of it. */
const READING_MS = 1500;

/** The same order has ended so lately that whoever sends this one was sliding already. */
export const hasJustEnded = (order: OrderTerms): boolean =>
  useFollowedOrders.getState().justEnded.some((ended) => isSameOrder(ended, order));

/** The person has been told how it ended, by a toast or by its screen. */
function closeOrder(personId: string, order: SentOrder): void {
  const change = (by: (orders: readonly SentOrder[]) => SentOrder[]) =>
    useFollowedOrders.setState(({ justEnded }) => ({ justEnded: by(justEnded) }));
  change((orders) => [...orders, order]);
  setTimeout(() => change((orders) => orders.filter((one) => one !== order)), READING_MS);
  dropOpenOrder(personId, order.orderId);
}

/** Orders whose ends are just being told, by who is told. */
const telling = new Map<string, WorkOwner>();

function end(
  personId: string | null,
  orderId: string,
  outcome: PlacedOrderEnd,
  standing: OrderStanding,
): void {
  const order = personId ? findKept(personId, orderId) : undefined;
  if (!personId || !order || telling.get(orderId)?.isCurrent()) return;
  const { platform, marketId, side, size, price, strategy } = order;
  // The same order once more is a new one, and must not be refused as this one's twin.
  getOrderStore(platform)
    .getState()
    .removeInFlightOrder(generateOrderKey(platform, marketId, side, size, price));
  // A limit order may go on trading, and of one that could not be found the venue may still have news.
  if (strategy === 'LIMIT' || outcome === 'missing' || outcome === 'unknown') tellEachStep(orderId);
  triggerPostTradeRefetch(undefined, true);
  if (isOnScreen(orderId)) {
    closeOrder(personId, order);
    return;
  }
  const owner = noteOwner();
  telling.set(orderId, owner);
  // Until it is told it is kept: the app can end before, or the person order the same again.
  void tellOrderEnd(order, outcome, standing).finally(() => {
    if (!owner.isCurrent()) return;
    telling.delete(orderId);
    closeOrder(personId, order);
  });
}

/** For an order whose fate is known, or that never left. */
export function dropOpenOrder(personId: string, orderId: string): void {
  try {
    forgetOpenOrder(personId, orderId);
  } catch (error) {
    // The next start asks for it once more.
    captureHandledError(error, { location: 'openOrders.drop', level: 'warning', deduplicate: true });
  }
}
