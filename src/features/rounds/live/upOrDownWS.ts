import { nuvraTransport, type TransportState } from '@/core/realtime/NuvraTransport';
import type { UpOrDownMarket } from '@/core/rounds/round';
import { serverNow } from '@/core/serverClock';
import { getAppState } from '@/platform/appState';
import { createListeners, type Listeners } from '@/platform/listeners';
import { FallbackPolling } from './fallbackPolling';
import { MarketSubscriptions } from './marketSubscriptions';
import type { EmitRoundEvent, UpOrDownEvents } from './roundEvents';
import { ROUND_MESSAGE_TYPES, RoundStream } from './roundStream';

const PROTOCOL_VERSION = 2;
/** A screen that takes another's place finds the subscription as it was. */
const CLEANUP_MS = 100;

/** One faulty listener must not keep the others from running. */
const ignoreFailure = () => undefined;

type ListenersByEvent = { [Name in keyof UpOrDownEvents]?: Listeners<UpOrDownEvents[Name]> };

/**
 * Up-or-down rounds over the app's socket. Everybody shares one subscription for rounds, which covers what all want
 * together, and one for the live bets of a round.
 */
export class UpOrDownWebSocketService {
  readonly #marketSubscriptions = new MarketSubscriptions();
  readonly #listeners: ListenersByEvent = {};
  readonly #emit: EmitRoundEvent = (event, ...payload) => this.#listenersOf(event).emit(...payload);
  readonly #stream = new RoundStream(this.#emit, () => this.#requestBaseline());
  readonly #polling = new FallbackPolling(
    () => this.#marketSubscriptions.effectiveMarketAssets(),
    (markets) =>
      this.#emit('up_or_down_update', { type: 'UP_OR_DOWN_UPDATE', timestamp: serverNow(), markets }),
  );
  /** Whether the server knows of the subscription, or will with the next connection. */
  #subscribedToMarkets = false;
  #subscribedToLiveBets = false;
  #liveBetsRefCount = 0;
  #liveBetsMarketSlug: string | undefined;
  #disconnectTimeout: ReturnType<typeof setTimeout> | undefined;
  #releases: (() => void)[] = [];

  /** Without assets, or with an empty list: the rounds of all. */
  subscribeToMarkets(assets?: readonly string[]): void {
    clearTimeout(this.#disconnectTimeout);
    const filterBefore = this.#marketSubscriptions.effectiveMarketFilterKey();
    this.#marketSubscriptions.add(assets);
    const isNew = !this.#subscribedToMarkets;
    this.#subscribedToMarkets = true;
    this.#ensureTransport();
    if (isNew) this.#sendMarketSubscription();
    else this.#sendChangedFilter(filterBefore);
  }

  /** Takes the same assets as the subscription that it ends. */
  unsubscribeFromMarkets(assets?: readonly string[]): void {
    const filterBefore = this.#marketSubscriptions.effectiveMarketFilterKey();
    if (!this.#marketSubscriptions.remove(assets)) return;
    if (this.#marketSubscriptions.isEmpty) this.#scheduleCleanup();
    else this.#sendChangedFilter(filterBefore);
  }

  /** Whether the server tells of this round: what was heard of any other goes out of date. */
  isFollowed({ asset }: UpOrDownMarket): boolean {
    return asset === undefined || this.#marketSubscriptions.covers(asset);
  }

  /** Everybody sees the bets of the round that was named last. */
  subscribeToLiveBets(marketSlug?: string): void {
    clearTimeout(this.#disconnectTimeout);
    this.#liveBetsRefCount += 1;
    this.#liveBetsMarketSlug = marketSlug || this.#liveBetsMarketSlug;
    this.#subscribedToLiveBets = true;
    this.#ensureTransport();
    this.#sendLiveBetsSubscription();
  }

  unsubscribeFromLiveBets(): void {
    this.#liveBetsRefCount = Math.max(this.#liveBetsRefCount - 1, 0);
    if (this.#liveBetsRefCount === 0) this.#scheduleCleanup();
  }

  /** Returns what removes the listener. */
  on<Name extends keyof UpOrDownEvents>(
    event: Name,
    listener: (...payload: UpOrDownEvents[Name]) => void,
  ): () => void {
    return this.#listenersOf(event).subscribe(listener);
  }

  off<Name extends keyof UpOrDownEvents>(
    event: Name,
    listener: (...payload: UpOrDownEvents[Name]) => void,
  ): void {
    this.#listenersOf(event).unsubscribe(listener);
  }

  getConnectionState(): TransportState {
    return nuvraTransport.getState();
  }

  isConnected(): boolean {
    return nuvraTransport.isConnected();
  }

  /** Drops the subscriptions of all screens at once. */
  disconnectAll(): void {
    clearTimeout(this.#disconnectTimeout);
    this.#teardown();
  }

  /** Rounds that a screen has read, so that changes make sense before the server has told them all. */
  seedMarkets(rounds: readonly UpOrDownMarket[]): void {
    this.#stream.seedMarkets(rounds);
  }

  #listenersOf<Name extends keyof UpOrDownEvents>(event: Name): Listeners<UpOrDownEvents[Name]> {
    const byEvent = this.#listeners as Record<Name, Listeners<UpOrDownEvents[Name]> | undefined>;
    byEvent[event] ??= createListeners<UpOrDownEvents[Name]>(ignoreFailure);
    return byEvent[event];
  }

  #ensureTransport(): void {
    if (this.#releases.length > 0) return;
    this.#releases = [
      nuvraTransport.onMessage(ROUND_MESSAGE_TYPES, (message) => this.#stream.handleMessage(message)),
      nuvraTransport.onConnected(() => this.#connected()),
      nuvraTransport.onDisconnected(() => this.#emit('disconnected')),
      nuvraTransport.onMaxRetriesExhausted(() => {
        if (!this.#marketSubscriptions.isEmpty) this.#polling.start();
      }),
    ];
  }

  #connected(): void {
    this.#stream.restart();
    this.#polling.stop();
    if (!this.#marketSubscriptions.isEmpty) this.#sendMarketSubscription();
    if (this.#subscribedToLiveBets) this.#sendLiveBetsSubscription();
    this.#emit('connected');
  }

  #sendMarketSubscription(): void {
    if (!this.isConnected()) return;
    const assets = this.#marketSubscriptions.effectiveMarketAssets();
    nuvraTransport.send({
      type: 'SUBSCRIBE_UP_OR_DOWN',
      ...(assets && { assets }),
      protocolVersion: PROTOCOL_VERSION,
    });
  }

  #sendChangedFilter(filterBefore: string | null): void {
    if (this.#marketSubscriptions.effectiveMarketFilterKey() === filterBefore) return;
    this.#sendMarketSubscription();
    this.#emit('assets_changed');
  }

  #sendLiveBetsSubscription(): void {
    const marketSlug = this.#liveBetsMarketSlug;
    if (marketSlug && this.isConnected()) nuvraTransport.send({ type: 'SUBSCRIBE_LIVE_BETS', marketSlug });
  }

  #requestBaseline(): boolean {
    if (!this.#subscribedToMarkets || !this.isConnected()) return false;
    this.#sendMarketSubscription();
    return true;
  }

  #scheduleCleanup(): void {
    clearTimeout(this.#disconnectTimeout);
    // Phones stop the timers of an app in the background.
    if (getAppState() === 'background') this.#cleanUp();
    else this.#disconnectTimeout = setTimeout(() => this.#cleanUp(), CLEANUP_MS);
  }

  #cleanUp(): void {
    if (this.#subscribedToMarkets && this.#marketSubscriptions.isEmpty) {
      this.#subscribedToMarkets = false;
      nuvraTransport.send({ type: 'UNSUBSCRIBE_UP_OR_DOWN' });
    }
    if (this.#subscribedToLiveBets && this.#liveBetsRefCount === 0) {
      this.#subscribedToLiveBets = false;
      const marketSlug = this.#liveBetsMarketSlug;
      if (marketSlug) nuvraTransport.send({ type: 'UNSUBSCRIBE_LIVE_BETS', marketSlug });
      this.#liveBetsMarketSlug = undefined;
    }
    if (!this.#subscribedToMarkets) this.#polling.stop();
    if (!this.#subscribedToMarkets && !this.#subscribedToLiveBets) this.#teardown();
  }

  #teardown(): void {
    for (const release of this.#releases.splice(0)) release();
    this.#polling.stop();
    this.#stream.clear();
    this.#marketSubscriptions.clear();
    this.#subscribedToMarkets = false;
    this.#subscribedToLiveBets = false;
    this.#liveBetsRefCount = 0;
    this.#liveBetsMarketSlug = undefined;
  }
}

/** The one for all screens. */
export const upOrDownWS = new UpOrDownWebSocketService();
