import { isRecord, parseJson } from '@/core/records';

interface PredictionsWebSocketOptions {
  url: string;
  /** The first wait before reconnecting; it doubles up to 30 seconds. */
  reconnectDelay?: number;
  /** Reconnections in a row before giving up; without it there is no end. */
  maxReconnectAttempts?: number;
  pingIntervalMs?: number;
}

type Handler = (payload: unknown) => void;
interface SocketMessage {
  type: string;
  [field: string]: unknown;
}

const LONGEST_WAIT_MS = 30_000;

/** Whether ending one subscription ends the other, too: the server knows topics, not who asked for them. */
function sharesTopic(one: SocketMessage, other: SocketMessage): boolean {
  if (one.type !== other.type) return false;
  const { tokenIds } = other;
  if (!Array.isArray(one.tokenIds) || !Array.isArray(tokenIds)) return true;
  return one.tokenIds.some((tokenId) => tokenIds.includes(tokenId));
}

/** A frame as text; some servers send the same JSON as bytes. */
function textOf(data: unknown): string {
  return typeof data === 'string' ? data : new TextDecoder().decode(new Uint8Array(data as ArrayBuffer));
}

/** A socket of its own for the venue's messages. It remembers what was subscribed, and says so again. */
export class PredictionsWebSocket {
  readonly #url: string;
  readonly #reconnectDelay: number;
  readonly #maxReconnectAttempts: number;
  readonly #pingIntervalMs: number;
  readonly #handlers = new Map<string, Set<Handler>>();
  readonly #subscriptions: SocketMessage[] = [];
  #socket: WebSocket | undefined;
  #reconnectAttempts = 0;
  #shouldReconnect = false;
  #pingTimer: ReturnType<typeof setInterval> | undefined;
  #reconnectTimer: ReturnType<typeof setTimeout> | undefined;

  constructor({ url, reconnectDelay, maxReconnectAttempts, pingIntervalMs }: PredictionsWebSocketOptions) {
    this.#url = url;
    this.#reconnectDelay = reconnectDelay ?? 2000;
    this.#maxReconnectAttempts = maxReconnectAttempts ?? Number.POSITIVE_INFINITY;
    this.#pingIntervalMs = pingIntervalMs ?? 10_000;
  }

  get isConnected(): boolean {
    return this.#socket?.readyState === WebSocket.OPEN;
  }

  connect(): void {
    this.#shouldReconnect = true;
    // An earlier wait or socket ends here, so that there are never two.
    clearTimeout(this.#reconnectTimer);
    const before = this.#socket;
    const socket = new WebSocket(this.#url);
    socket.binaryType = 'arraybuffer';
    this.#socket = socket;
    before?.close();
    socket.onopen = () => {
      if (this.#socket === socket) this.#opened();
    };
    socket.onmessage = ({ data }) => {
      if (this.#socket === socket) this.#received(data);
    };
    socket.onerror = (event) => {
      if (this.#socket === socket) this.#emit('error', event);
    };
    socket.onclose = () => {
      // A socket that another has replaced says nothing more; one that was left on purpose still does.
      if (this.#socket && this.#socket !== socket) return;
      this.#stopPing();
      this.#emit('disconnected', {});
      // Unless a handler has connected again by itself.
      if (this.#socket === socket) this.#scheduleReconnect();
    };
  }

  disconnect(): void {
    this.#shouldReconnect = false;
    clearTimeout(this.#reconnectTimer);
    this.#stopPing();
    const socket = this.#socket;
    this.#socket = undefined;
    socket?.close();
  }

  on(event: string, handler: Handler): this {
    const handlers = this.#handlers.get(event) ?? new Set();
    this.#handlers.set(event, handlers.add(handler));
    return this;
  }

  off(event: string, handler: Handler): this {
    this.#handlers.get(event)?.delete(handler);
    return this;
  }

  /** Sends a message if the socket is open, and drops it otherwise. */
  send(message: object): void {
    if (this.isConnected) this.#socket?.send(JSON.stringify(message));
  }

  /** Remembers a subscription until the returned function releases it. */
  subscribe(message: SocketMessage, release: SocketMessage): () => void {
    this.#subscriptions.push(message);
    this.send(message);
    return () => {
      const index = this.#subscriptions.indexOf(message);
      if (index >= 0) this.#subscriptions.splice(index, 1);
      this.send(release);
      for (const other of this.#subscriptions) if (sharesTopic(message, other)) this.send(other);
    };
  }

  subscribePolymarketOrderbook(tokenIds: readonly string[]): () => void {
    return this.subscribe(
      { type: 'SUBSCRIBE_POLYMARKET_ORDERBOOK', tokenIds },
      { type: 'UNSUBSCRIBE_POLYMARKET_ORDERBOOK', tokenIds },
    );
  }

  subscribePolymarketTrades(tokenIds: readonly string[]): () => void {
    return this.subscribe(
      { type: 'SUBSCRIBE_POLYMARKET_TRADES', tokenIds },
      { type: 'UNSUBSCRIBE_POLYMARKET_TRADES', tokenIds },
    );
  }

  subscribePolymarketUser(userId: string, conditionIds: readonly string[] = []): () => void {
    return this.subscribe(
      { type: 'SUBSCRIBE_POLYMARKET_USER', userId, conditionIds },
      { type: 'UNSUBSCRIBE_POLYMARKET_USER' },
    );
  }

  subscribePolymarketPrices(): () => void {
    return this.subscribe({ type: 'SUBSCRIBE_POLYMARKET_PRICES' }, { type: 'UNSUBSCRIBE_POLYMARKET_PRICES' });
  }

  #opened(): void {
    this.#reconnectAttempts = 0;
    this.#stopPing();
    this.#pingTimer = setInterval(() => {
      if (this.isConnected) this.#socket?.send('PING');
    }, this.#pingIntervalMs);
    for (const message of this.#subscriptions) this.send(message);
    this.#emit('connected', {});
  }

  #received(data: unknown): void {
    const text = textOf(data);
    if (text === 'PONG' || text === 'pong') return;
    const frame = parseJson(text);
    if (isRecord(frame) && typeof frame.type === 'string') this.#emit(frame.type, frame);
  }

  #scheduleReconnect(): void {
    if (!this.#shouldReconnect) return;
    if (this.#reconnectAttempts >= this.#maxReconnectAttempts) {
      this.#emit('maxReconnectAttemptsReached', {});
      return;
    }
    const wait = Math.min(this.#reconnectDelay * 2 ** this.#reconnectAttempts, LONGEST_WAIT_MS);
    this.#reconnectAttempts += 1;
    this.#reconnectTimer = setTimeout(() => {
      if (this.#shouldReconnect) this.connect();
    }, wait);
  }

  #stopPing(): void {
    clearInterval(this.#pingTimer);
    this.#pingTimer = undefined;
  }

  #emit(event: string, payload: unknown): void {
    for (const handler of [...(this.#handlers.get(event) ?? [])]) {
      try {
        handler(payload);
      } catch {
        // One faulty handler must not keep the others from running.
      }
    }
  }
}
