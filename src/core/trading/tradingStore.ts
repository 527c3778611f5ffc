import type { StoreApi } from 'zustand';
import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { createPersonStore } from '@/core/stores/createStore';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import {
  forgetSentRedemption,
  keepSentRedemption,
  readSentRedemptions,
  type SentRedemption,
} from './sentRedemptions';
import { cancelRedemptionRefetch } from './tradeRefetch';

/** After this long, an order that nobody has taken off the list no longer blocks its twin. */
const IN_FLIGHT_MS = 35_000;

export interface InFlightOrder {
  key: string;
  startedAt: number;
  marketId: string;
  /** 0 buys, 1 sells. */
  side: number;
}

export type RedemptionPhase = 'preparing' | 'signing' | 'submitting' | 'confirming';

export interface PendingRedemption extends SentRedemption {
  phase: RedemptionPhase;
}

interface OrderState {
  inFlightOrders: ReadonlyMap<string, InFlightOrder>;
  addInFlightOrder(entry: InFlightOrder): void;
  removeInFlightOrder(key: string): void;
  isOrderInFlight(key: string): boolean;
  reset(): void;
}

interface PolymarketTradingState extends OrderState {
  pendingRedemptions: ReadonlyMap<string, PendingRedemption>;
  /** Sent without an answer, and not yet told of: they may be paid, while the person may try again. */
  unansweredRedemptions: ReadonlyMap<string, PendingRedemption>;
  redemptionIdempotencyKeys: ReadonlyMap<string, string>;
  /** False when that position is being redeemed already. */
  startRedemption(entry: Omit<PendingRedemption, 'phase' | 'startedAt'>): boolean;
  getRedemptionIdempotencyKey(key: string): string;
  /** Throws before "submitting" when the device can't keep it. Then it must not be sent. */
  setRedemptionPhase(key: string, phase: RedemptionPhase, transactionHash?: string): void;
  noteUnansweredRedemption(key: string): void;
  /** For one that the chain shows as paid: nobody has to be told again once its position goes. */
  noteToldRedemption(key: string): void;
  /** Keeps the idempotency key: another try is the same redemption. */
  failRedemption(key: string): void;
  /** Also forgets the idempotency key: what was sent is over, and another try is a redemption of its own. */
  endRedemption(key: string): void;
  /**
   * Removes the submitted redemptions whose position is gone, and gives those that nobody has been told of. One without
   * a token id is looked for by its market. What another account holds says nothing of them.
   */
  reconcileRedemptions(
    heldTokenIds: Iterable<string>,
    heldConditionIds?: Iterable<string>,
    accountAddress?: string,
  ): PendingRedemption[];
  /** The same for the submitted redemptions of every other account, with their idempotency keys. */
  dropRedemptionsOutside(accountAddress: string): PendingRedemption[];
  /** Takes up what had been sent when the app was closed or the person signed out. */
  restoreRedemptions(accountAddress: string): void;
}

export function generateOrderKey(
  platform: string,
  marketId: string,
  side: number,
  size: number,
  price: number,
): string {
  return [platform, marketId, side, Math.round(size * 100) / 100, Math.round(price * 10_000) / 10_000].join(
    '-',
  );
}

export const generateRedemptionKey = (conditionId: string, tokenId: string): string =>
  `${conditionId}:${tokenId}`;

const without = <Value>(map: ReadonlyMap<string, Value>, keys: readonly string[]) =>
  new Map([...map].filter(([key]) => !keys.includes(key)));

function orderState(set: (change: Partial<OrderState>) => void, get: () => OrderState): OrderState {
  return {
    inFlightOrders: new Map(),
    addInFlightOrder: (entry) => set({ inFlightOrders: new Map(get().inFlightOrders).set(entry.key, entry) }),
    removeInFlightOrder: (key) => set({ inFlightOrders: without(get().inFlightOrders, [key]) }),
    isOrderInFlight(key) {
      const entry = get().inFlightOrders.get(key);
      if (!entry) return false;
      if (Date.now() - entry.startedAt <= IN_FLIGHT_MS) return true;
      get().removeInFlightOrder(key);
      return false;
    },
    reset: () => set({ inFlightOrders: new Map() }),
  };
}

const isHeldIn = (entry: PendingRedemption, accountAddress: string | undefined): boolean =>
  !entry.accountAddress || !accountAddress || sameEvmAddress(entry.accountAddress, accountAddress);

function takeSubmitted(
  set: (change: Partial<PolymarketTradingState>) => void,
  get: () => PolymarketTradingState,
  isTaken: (entry: PendingRedemption) => boolean,
): PendingRedemption[] {
  const { pendingRedemptions, unansweredRedemptions, redemptionIdempotencyKeys } = get();
  // While another try is being prepared, the first one waits: otherwise that try would seem to fail afterwards.
  const sent = new Map([...unansweredRedemptions, ...pendingRedemptions]);
  const taken = [...sent.values()].filter((entry) => entry.phase === 'confirming' && isTaken(entry));
  if (taken.length === 0) return taken;
  const keys = taken.map(({ key }) => key);
  for (const key of keys) cancelRedemptionRefetch(key);
  for (const entry of taken) forgetSentRedemption(entry);
  set({
    pendingRedemptions: without(pendingRedemptions, keys),
    unansweredRedemptions: without(unansweredRedemptions, keys),
    redemptionIdempotencyKeys: without(redemptionIdempotencyKeys, keys),
  });
  return taken.filter(({ isTold }) => !isTold);
}

/** The record that it has already is enough where the device can't keep this one. */
function noteSubmission(redemption: PendingRedemption): void {
  try {
    keepSentRedemption(redemption);
  } catch (error) {
    captureHandledError(error, { location: 'redemption.keep', level: 'warning', deduplicate: true });
  }
}

/** The orders and redemptions under way, so that neither is started twice. */
export const usePolymarketTradingStore = createPersonStore<PolymarketTradingState>((set, get) => ({
  ...orderState(set, get),
  pendingRedemptions: new Map(),
  unansweredRedemptions: new Map(),
  redemptionIdempotencyKeys: new Map(),

  startRedemption(entry) {
    const { pendingRedemptions, redemptionIdempotencyKeys } = get();
    if (pendingRedemptions.has(entry.key)) return false;
    const pending: PendingRedemption = { ...entry, phase: 'preparing', startedAt: Date.now() };
    set({
      pendingRedemptions: new Map(pendingRedemptions).set(entry.key, pending),
      redemptionIdempotencyKeys: new Map(redemptionIdempotencyKeys).set(entry.key, entry.idempotencyKey),
    });
    return true;
  },

  getRedemptionIdempotencyKey(key) {
    const { redemptionIdempotencyKeys } = get();
    const known = redemptionIdempotencyKeys.get(key);
    if (known) return known;
    const fresh = `redeem-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 11)}`;
    set({ redemptionIdempotencyKeys: new Map(redemptionIdempotencyKeys).set(key, fresh) });
    return fresh;
  },

  setRedemptionPhase(key, phase, transactionHash) {
    const { pendingRedemptions } = get();
    const pending = pendingRedemptions.get(key);
    if (!pending) return;
    const changed = {
      ...pending,
      phase,
      ...(phase === 'confirming' && { submittedAt: Date.now() }),
      ...(transactionHash && { transactionHash }),
    };
    if (phase === 'submitting') keepSentRedemption({ ...changed, submittedAt: Date.now() });
    set({ pendingRedemptions: new Map(pendingRedemptions).set(key, changed) });
    if (phase === 'confirming') noteSubmission(changed);
  },

  noteUnansweredRedemption(key) {
    const { pendingRedemptions, unansweredRedemptions } = get();
    const pending = pendingRedemptions.get(key);
    if (!pending) return;
    const sent = { ...pending, phase: 'confirming', submittedAt: Date.now() } as const;
    set({ unansweredRedemptions: new Map(unansweredRedemptions).set(key, sent) });
  },

  noteToldRedemption(key) {
    const { pendingRedemptions, unansweredRedemptions } = get();
    const pending = pendingRedemptions.get(key);
    if (!pending) return;
    const told = { ...pending, phase: 'confirming', submittedAt: Date.now(), isTold: true } as const;
    noteSubmission(told);
    set({
      pendingRedemptions: new Map(pendingRedemptions).set(key, told),
      unansweredRedemptions: without(unansweredRedemptions, [key]),
    });
  },

  failRedemption(key) {
    const { pendingRedemptions, unansweredRedemptions } = get();
    const pending = pendingRedemptions.get(key);
    // That another try has failed says nothing of the first one.
    if (pending && !unansweredRedemptions.has(key)) forgetSentRedemption(pending);
    set({ pendingRedemptions: without(pendingRedemptions, [key]) });
  },

  endRedemption(key) {
    const { pendingRedemptions, unansweredRedemptions } = get();
    const sent = pendingRedemptions.get(key) ?? unansweredRedemptions.get(key);
    if (sent) forgetSentRedemption(sent);
    set({
      pendingRedemptions: without(pendingRedemptions, [key]),
      unansweredRedemptions: without(unansweredRedemptions, [key]),
      redemptionIdempotencyKeys: without(get().redemptionIdempotencyKeys, [key]),
    });
  },

  reconcileRedemptions(heldTokenIds, heldConditionIds = [], accountAddress) {
    const [tokens, markets] = [new Set(heldTokenIds), new Set(heldConditionIds)];
    return takeSubmitted(
      set,
      get,
      (entry) =>
        isHeldIn(entry, accountAddress) &&
        !(entry.tokenId ? tokens.has(entry.tokenId) : markets.has(entry.conditionId)),
    );
  },

  dropRedemptionsOutside: (accountAddress) =>
    takeSubmitted(set, get, (entry) => !isHeldIn(entry, accountAddress)),

  restoreRedemptions(accountAddress) {
    const { pendingRedemptions, unansweredRedemptions, redemptionIdempotencyKeys } = get();
    const restored = readSentRedemptions(accountAddress)
      .filter(({ key }) => !pendingRedemptions.has(key) && !unansweredRedemptions.has(key))
      .map((sent) => [sent.key, { ...sent, phase: 'confirming' }] as const);
    if (restored.length === 0) return;
    set({
      pendingRedemptions: new Map([...pendingRedemptions, ...restored]),
      unansweredRedemptions: new Map([...unansweredRedemptions, ...restored]),
      redemptionIdempotencyKeys: new Map([
        ...redemptionIdempotencyKeys,
        ...restored.map(([key, { idempotencyKey }]) => [key, idempotencyKey] as const),
      ]),
    });
  },

  reset() {
    for (const key of get().pendingRedemptions.keys()) cancelRedemptionRefetch(key);
    set({
      inFlightOrders: new Map(),
      pendingRedemptions: new Map(),
      unansweredRedemptions: new Map(),
      redemptionIdempotencyKeys: new Map(),
    });
  },
}));

type OrderStore = Pick<StoreApi<OrderState>, 'getState' | 'subscribe'>;

const orderStores = new Map<string, OrderStore>([['polymarket', usePolymarketTradingStore]]);

export function getOrderStore(platform: string): OrderStore {
  const store = orderStores.get(platform) ?? createPersonStore<OrderState>(orderState);
  orderStores.set(platform, store);
  return store;
}
