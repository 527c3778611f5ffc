/*
 * Keeps a cache of token prices that REST answers and socket frames both feed through merge.
 * Opening a socket first waits for an access token, then follow ties the event handlers to that
 * one socket. An unexpected close or an error schedules a retry with a growing delay, while
 * disconnect ends the socket, the timer and any opening still under way. Listeners hear socket
 * frames only, not the results of fetchPrices.
 */
import { isRecord, parseJson, type UnknownRecord } from '@/core/records';
import { createListeners } from '@/platform/listeners';
import { BaseService, type SdkConnection } from '../BaseService';

/** Token address to price entry, as the backend sends it. */
type PriceMap = UnknownRecord;
type PriceListener = (prices: PriceMap) => void;

/**
 * Limits both the number of retries and the factor by which the delay grows.
 */
const MAX_ATTEMPTS = 5;
const RECONNECT_DELAY = 5000;
const NORMAL_CLOSE = 1000;

/** Current token prices: read over REST, pushed over a socket, kept in one cache. */
export class PriceService extends BaseService {
  private readonly endpoint: string;
  private readonly listeners = createListeners<[prices: PriceMap]>();
  /**
   * Keys are lowercased addresses; merge writes them so and getTokenPrice looks them up so.
   */
  private prices = new Map<string, unknown>();
  private lastUpdated: Date | null = null;
  private socket: WebSocket | null = null;
  private isOpen = false;
  /** Ends the wait of whoever opened the current socket. */
  private settleOpening: (() => void) | null = null;
  /**
   * Retries since the last successful opening or disconnect, both of which set it back to 0.
   */
  private attempts = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** Counts disconnects, so that an opening that was still waiting for its token gives up. */
  private generation = 0;

  constructor(sdk: SdkConnection) {
    super(sdk);
    this.endpoint = `${this.baseUrl.replace(/^http/, 'ws')}/price-service-ws`;
  }

  /** All prices when no address is given. */
  async fetchPrices(addresses: readonly string[] = []): Promise<unknown> {
    const params = addresses.length > 0 ? { addresses: addresses.join(',') } : {};
    const prices = await this.get('/price-service', { params });
    this.merge(prices);
    return prices;
  }

  getTokenPrice(address: string): unknown {
    // An address without an entry gives null, and so does a falsy entry such as 0.
    return this.prices.get(address.toLowerCase()) || null;
  }

  getAllPrices(): Map<string, unknown> {
    // A copy of the map, so adding or removing keys in it leaves the cache alone.
    return new Map(this.prices);
  }

  getLastUpdated(): Date | null {
    return this.lastUpdated;
  }

  getWsUrl(): string {
    return this.endpoint;
  }

  isSocketConnected(): boolean {
    return this.isOpen && this.socket?.readyState === 1;
  }

  subscribeToPriceUpdates(listener: PriceListener): void {
    this.listeners.subscribe(listener);
  }

  unsubscribeFromPriceUpdates(listener: PriceListener): void {
    this.listeners.unsubscribe(listener);
  }

  /** Done when the socket is open; fails when the socket does. */
  async initializeWebSocket(): Promise<void> {
    if (this.socket) return;
    // Remembered before the wait for the token; disconnect raises the field, so a different number
    // afterwards means that this opening was called off.
    const { generation } = this;
    let socket: WebSocket;
    try {
      const token = await this.sdk.getAccessToken();
      // Somebody else may have opened one during the wait, or wanted none any more.
      if (this.socket || generation !== this.generation) return;
      if (!token) return this.disconnect();
      socket = new WebSocket(`${this.endpoint}?token=${encodeURIComponent(token)}`);
    } catch {
      // Reached when getting the token or constructing the socket threw. A retry is scheduled only
      // if a token can be read now; the caller sees no error in either case.
      const token = await this.readToken();
      if (token && !this.socket && generation === this.generation) this.scheduleReconnect();
      return;
    }
    await this.follow(socket);
  }

  async reconnect(): Promise<void> {
    // Must come before generation is read, because disconnect raises it and the comparison below
    // would otherwise never match.
    this.disconnect();
    const { generation } = this;
    const token = await this.readToken();
    if (token && generation === this.generation) await this.initializeWebSocket();
  }

  disconnect(): void {
    this.generation += 1;
    this.attempts = 0;
    clearTimeout(this.timer);
    const { socket } = this;
    // Forgotten before it is closed, so the close event finds a socket that is no longer current
    // and schedules nothing.
    this.forgetSocket();
    socket?.close(NORMAL_CLOSE);
  }

  cleanup(): void {
    this.disconnect();
    this.listeners.clear();
  }

  /** Events of a socket that is no longer the current one are ignored. */
  private follow(socket: WebSocket): Promise<void> {
    // Set without an await since the check in initializeWebSocket, so a second caller waiting for
    // its token finds this socket and opens none.
    this.socket = socket;
    return new Promise((resolve, reject) => {
      this.settleOpening = resolve;
      const whileCurrent =
        <SocketEvent>(handle: (event: SocketEvent) => void) =>
        (event: SocketEvent) => {
          if (this.socket === socket) handle(event);
        };
      socket.onopen = whileCurrent(() => {
        this.isOpen = true;
        this.attempts = 0;
        resolve();
      });
      socket.onmessage = whileCurrent(({ data }: MessageEvent) => this.receive(data));
      socket.onclose = whileCurrent(({ code }: CloseEvent) => {
        // Rejects before forgetSocket, which resolves the same promise; the first call wins. Once
        // the socket has opened, the rejection has no effect.
        reject(new Error('The price connection was closed'));
        this.forgetSocket();
        if (code !== NORMAL_CLOSE) this.scheduleReconnect();
      });
      socket.onerror = whileCurrent((event: Event) => {
        const message = 'message' in event && typeof event.message === 'string' ? event.message : '';
        reject(new Error(message || 'The price connection failed'));
        this.forgetSocket();
        // The close event that follows is ignored as the socket is already forgotten, so one
        // failure leads to one retry.
        socket.close();
        this.scheduleReconnect();
      });
    });
  }

  private forgetSocket(): void {
    this.socket = null;
    this.isOpen = false;
    this.settleOpening?.();
    this.settleOpening = null;
  }

  private receive(data: unknown): void {
    const frame = typeof data === 'string' ? parseJson(data) : undefined;
    if (!isRecord(frame)) return;
    if (frame.type === 'AUTH_ERROR') {
      // A refused token ends the connection without a retry.
      this.disconnect();
    } else if (Object.keys(frame).length > 0) {
      // The cache is filled first, so a listener that calls getTokenPrice already gets the new
      // price.
      this.merge(frame);
      this.listeners.emit(frame);
    }
  }

  private merge(prices: unknown): void {
    if (!isRecord(prices)) return;
    // Entries are added or replaced; addresses missing from this answer keep their last price.
    for (const [address, entry] of Object.entries(prices)) this.prices.set(address.toLowerCase(), entry);
    this.lastUpdated = new Date();
  }

  private scheduleReconnect(): void {
    clearTimeout(this.timer);
    // Waits 5, 10, 15, 20 and 25 seconds for attempts 0 to 4, and stays at 25 from then on.
    const delay = RECONNECT_DELAY * Math.min(this.attempts + 1, MAX_ATTEMPTS);
    this.timer = setTimeout(() => void this.tryAgain(), delay);
  }

  private async tryAgain(): Promise<void> {
    // Somebody has opened one meanwhile.
    if (this.socket) return;
    // The fifth failed retry still sets a timer; when that one fires, it gives up here and
    // disconnect resets the count.
    if (this.attempts >= MAX_ATTEMPTS) return this.disconnect();
    this.attempts += 1;
    // A failed opening has already scheduled the next attempt.
    await this.initializeWebSocket().catch(() => undefined);
  }

  private async readToken(): Promise<string | null> {
    return (await this.sdk.getAccessToken().catch(() => null)) || null;
  }
}
