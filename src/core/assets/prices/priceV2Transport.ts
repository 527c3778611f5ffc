/*
 * Shares one price subscription among all callers of `subscribe`. The first asset attaches the
 * socket listeners, and later changes to the counts schedule a flush that sends the full list.
 * Incoming batches pass through `readPriceTicks` and `entriesFromTicks` into the price store. When
 * the last asset is released, the server is told and the listeners go.
 */
import { nuvraTransport } from '@/core/realtime/NuvraTransport';
import { serverNow } from '@/core/serverClock';
import { normalizePriceAssetIds } from '../identity/priceIdentity';
import { priceStoreApi } from './priceStore';
import { entriesFromTicks, readPriceTicks } from './priceTicks';

const PROTOCOL_VERSION = 2;
/** Screens come and go in bursts; the server hears the list once they have settled. */
const FLUSH_DELAY_MS = 80;

const setConnected = (isConnected: boolean) => priceStoreApi.getState().setConnected(isConnected);

/** The app's one price subscription: it counts who wants which asset, tells the server, and stores the ticks. */
export class PriceV2Transport {
  readonly #refCounts = new Map<string, number>();
  #transportRef: (() => void) | undefined;
  #offConnected: (() => void) | undefined;
  #offDisconnected: (() => void) | undefined;
  /**
   * The list as last sent, in JSON; undefined makes the next flush send even an unchanged list.
   */
  #lastSentKey: string | undefined;
  #flushTimeout: ReturnType<typeof setTimeout> | undefined;

  /** Keeps the prices of these assets live until the returned function is called. */
  subscribe(assetIds: readonly string[]): () => void {
    const ids = normalizePriceAssetIds(assetIds);
    if (ids.length === 0) return () => undefined;
    // Two screens that want the same asset bring its count to 2. When one leaves, 1 remains, the
    // list is unchanged, and the flush sends nothing.
    for (const id of ids) this.#refCounts.set(id, (this.#refCounts.get(id) ?? 0) + 1);
    this.#attach();
    this.#scheduleFlush();

    let isReleased = false;
    return () => {
      // A second call would otherwise take away another holder's count.
      if (isReleased) return;
      isReleased = true;
      for (const id of ids) {
        const left = (this.#refCounts.get(id) ?? 0) - 1;
        if (left > 0) this.#refCounts.set(id, left);
        else this.#refCounts.delete(id);
      }
      if (this.#refCounts.size > 0) this.#scheduleFlush();
      else this.#detach();
    };
  }

  /** Sends the list again, which the server answers with current prices. For after the store was emptied. */
  resubscribe(): void {
    if (!this.#transportRef) return;
    this.#lastSentKey = undefined;
    this.#scheduleFlush();
  }

  #attach(): void {
    if (this.#transportRef) return;
    this.#transportRef = nuvraTransport.onMessage(['PRICE_TICK_BATCH'], ({ updates }) =>
      this.#applyPriceTicks(updates),
    );
    this.#offConnected = nuvraTransport.onConnected(() => {
      // Cleared before the flush, which would otherwise skip the unchanged list and leave the new
      // connection without a subscription.
      this.#lastSentKey = undefined;
      setConnected(true);
      this.#flush();
    });
    this.#offDisconnected = nuvraTransport.onDisconnected(() => setConnected(false));
    // Covers a socket that was open before the listeners were added.
    if (nuvraTransport.isConnected()) setConnected(true);
  }

  #detach(): void {
    // A flush still waiting would send an empty subscription after the unsubscribe.
    this.#clearFlushTimeout();
    if (nuvraTransport.isConnected())
      nuvraTransport.send({ type: 'UNSUBSCRIBE_PRICES', version: PROTOCOL_VERSION });
    this.#transportRef?.();
    this.#offConnected?.();
    this.#offDisconnected?.();
    this.#transportRef = undefined;
    this.#offConnected = undefined;
    this.#offDisconnected = undefined;
    this.#lastSentKey = undefined;
    setConnected(false);
  }

  #applyPriceTicks(updates: unknown): void {
    const { prices, updatePrices } = priceStoreApi.getState();
    const batch = entriesFromTicks(readPriceTicks(updates), prices, serverNow());
    // `updatePrices` makes a new `prices` object even for an empty batch, which would wake
    // subscribers for nothing.
    if (Object.keys(batch).length === 0) return;
    updatePrices(batch);
    setConnected(true);
  }

  #scheduleFlush(): void {
    // Each change restarts the wait: changes at 0 and 50 ms lead to one flush at 130 ms.
    this.#clearFlushTimeout();
    this.#flushTimeout = setTimeout(() => this.#flush(), FLUSH_DELAY_MS);
  }

  #flush(): void {
    // Nothing is lost while offline, since the connect listener flushes the counts as they are
    // then.
    if (!nuvraTransport.isConnected()) return;
    // Sorted so that the same assets give the same key, whatever order they were subscribed in.
    const assetIds = [...this.#refCounts.keys()].sort();
    const key = JSON.stringify(assetIds);
    if (key === this.#lastSentKey) return;
    nuvraTransport.send({ type: 'SUBSCRIBE_PRICES', version: PROTOCOL_VERSION, replace: true, assetIds });
    this.#lastSentKey = key;
  }

  #clearFlushTimeout(): void {
    clearTimeout(this.#flushTimeout);
    this.#flushTimeout = undefined;
  }
}

export const priceV2Transport = new PriceV2Transport();
