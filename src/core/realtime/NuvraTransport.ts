import { isRecord, parseJson, readText } from '@/core/records';
import { WS_URL } from '@/core/sdk/environment';
import { type AppStateName, subscribeToAppState } from '@/platform/appState';
import { createListeners } from '@/platform/listeners';
import { type SocketPulse, startPulse } from './socketPulse';

export type TransportState = 'disconnected' | 'connecting' | 'connected' | 'reconnecting';

/** One JSON object in one text frame; its other fields belong to the family of its type. */
export interface TransportMessage {
  type: string;
  [field: string]: unknown;
}

type Listener = () => void;
type MessageHandler = (message: TransportMessage) => void;
type Timer = ReturnType<typeof setTimeout>;

interface Registration {
  types: readonly string[];
  handler: MessageHandler;
}

const PING_PERIOD_MS = 10_000;
const CONNECT_TIMEOUT_MS = 10_000;
const FIRST_BACKOFF_MS = 3000;
const BACKOFF_ATTEMPTS = 5;
const PERIODIC_RETRY_MS = 60_000;
/** The server needs a moment after the open before it takes subscriptions. */
const CONNECT_LISTENER_DELAY_MS = 500;

const SIGNS_OF_LIFE = new Set(['PING', 'PONG', 'ping', 'pong']);

/** One faulty listener must not keep the others from running. */
const ignoreFailure = () => undefined;

/**
 * The one socket to the backend that all live data shares. It is open while somebody is registered for
 * messages. It remembers no subscriptions: every family sends its own again whenever `onConnected` fires.
 */
export class NuvraTransport {
  readonly #url: string;
  #socket: WebSocket | undefined;
  #state: TransportState = 'disconnected';
  /** Grows whenever a socket is made or given up: callbacks of any earlier one do nothing. */
  #socketGeneration = 0;
  #refCount = 0;
  #reconnectAttempts = 0;
  #lastAppState: AppStateName = 'active';
  readonly #typeIndex = new Map<string, Set<Registration>>();
  readonly #connectListeners = createListeners(ignoreFailure);
  readonly #disconnectListeners = createListeners(ignoreFailure);
  readonly #maxRetriesListeners = createListeners(ignoreFailure);
  #connectionTimeout: Timer | undefined;
  #reconnectTimeout: Timer | undefined;
  #pulse: SocketPulse | undefined;
  #periodicRetryInterval: Timer | undefined;

  constructor(url: string = WS_URL) {
    this.#url = url;
    subscribeToAppState((state) => this.#appStateChanged(state));
  }

  /** Subscribes to messages of exactly these types, and keeps the socket open until released. */
  onMessage(types: readonly string[], handler: MessageHandler): () => void {
    const registration = { types, handler };
    for (const type of types) {
      const registered = this.#typeIndex.get(type) ?? new Set();
      this.#typeIndex.set(type, registered.add(registration));
    }
    this.ref();
    let isReleased = false;
    return () => {
      if (isReleased) return;
      isReleased = true;
      for (const type of types) {
        const registered = this.#typeIndex.get(type);
        registered?.delete(registration);
        if (registered?.size === 0) this.#typeIndex.delete(type);
      }
      this.unref();
    };
  }

  /** Runs shortly after every successful open: the time to send subscriptions. Opens nothing by itself. */
  onConnected(listener: Listener): () => void {
    return this.#connectListeners.subscribe(listener);
  }

  onDisconnected(listener: Listener): () => void {
    return this.#disconnectListeners.subscribe(listener);
  }

  /** Runs whenever a series of quick attempts is used up; slow ones go on. */
  onMaxRetriesExhausted(listener: Listener): () => void {
    return this.#maxRetriesListeners.subscribe(listener);
  }

  /** Sends now or never: without an open socket the message is dropped. */
  send(message: TransportMessage): void {
    this.#sendText(JSON.stringify(message));
  }

  getState(): TransportState {
    return this.#state;
  }

  isConnected(): boolean {
    return this.#state === 'connected';
  }

  /** Whether anybody is waiting for messages; otherwise the socket is closed on purpose. */
  isWanted(): boolean {
    return this.#refCount > 0;
  }

  /** For developer tools; a made-up message reaches nobody. */
  simulateMessage(_message: TransportMessage): void {}

  ref(): void {
    this.#refCount += 1;
    if (this.#refCount !== 1 || this.#state !== 'disconnected') return;
    this.#state = 'connecting';
    this.connect();
  }

  unref(): void {
    this.#refCount = Math.max(this.#refCount - 1, 0);
    if (this.#refCount === 0) this.disconnect();
  }

  /** One attempt. */
  connect(): void {
    if (this.#state !== 'connecting') return;
    this.#forgetSocket();
    this.#socketGeneration += 1;
    const generation = this.#socketGeneration;
    const isCurrent = () => generation === this.#socketGeneration;

    let socket: WebSocket;
    try {
      socket = new WebSocket(this.#url);
    } catch {
      this.#closed();
      return;
    }
    this.#socket = socket;
    this.#connectionTimeout = setTimeout(() => {
      if (isCurrent() && socket.readyState !== WebSocket.OPEN) this.#closed();
    }, CONNECT_TIMEOUT_MS);
    socket.onopen = () => {
      if (isCurrent()) this.#opened(isCurrent);
    };
    socket.onmessage = ({ data }) => {
      if (isCurrent()) this.#received(data);
    };
    socket.onclose = () => {
      if (isCurrent()) this.#closed();
    };
  }

  /** Ends the connection without telling anybody: nobody is left to care. */
  disconnect(): void {
    this.#stopRetrying();
    this.#forgetSocket();
    this.#state = 'disconnected';
  }

  forceReconnect(): void {
    this.#stopRetrying();
    this.#state = 'connecting';
    this.connect();
  }

  #opened(isCurrent: () => boolean): void {
    clearTimeout(this.#connectionTimeout);
    this.#stopRetrying();
    this.#state = 'connected';
    this.#pulse = startPulse({
      periodMs: PING_PERIOD_MS,
      ping: () => this.#sendText('PING'),
      // This server does, from the first ping on. A link may be dead before that.
      before: { isAnswered: true },
      onSilence: () => this.#closed(),
    });
    setTimeout(() => {
      if (isCurrent()) this.#connectListeners.emit();
    }, CONNECT_LISTENER_DELAY_MS);
  }

  #received(data: unknown): void {
    this.#pulse?.heard(data);
    const frame = String(data);
    if (SIGNS_OF_LIFE.has(frame)) return;
    const text = frame.trim();
    if (text.startsWith('{') || text.startsWith('[')) this.#dispatch(parseJson(text));
  }

  #dispatch(message: unknown): void {
    const type = isRecord(message) && readText(message.type);
    const registered = type && this.#typeIndex.get(type);
    if (!registered) return;
    for (const registration of [...registered]) {
      // An earlier handler may have released this one.
      if (!registered.has(registration)) continue;
      try {
        registration.handler(message as TransportMessage);
      } catch {
        // The next handler still gets the message.
      }
    }
  }

  /** What follows when a socket has closed, or is given up because it no longer answers. */
  #closed(): void {
    const wasConnected = this.#state === 'connected';
    this.#forgetSocket();
    this.#state = 'disconnected';
    if (wasConnected) this.#disconnectListeners.emit();
    // A listener may have let go of the socket, or asked for a new one.
    if (this.#refCount > 0 && this.#state === 'disconnected') this.#scheduleReconnect();
  }

  #forgetSocket(): void {
    clearTimeout(this.#connectionTimeout);
    this.#pulse?.stop();
    const socket = this.#socket;
    if (!socket) return;
    this.#socket = undefined;
    this.#socketGeneration += 1;
    socket.close();
  }

  #stopRetrying(): void {
    clearTimeout(this.#reconnectTimeout);
    clearInterval(this.#periodicRetryInterval);
    this.#periodicRetryInterval = undefined;
    this.#reconnectAttempts = 0;
  }

  #scheduleReconnect(): void {
    if (this.#reconnectAttempts >= BACKOFF_ATTEMPTS) {
      this.#startPeriodicRetry();
      this.#maxRetriesListeners.emit();
      return;
    }
    clearTimeout(this.#reconnectTimeout);
    this.#state = 'reconnecting';
    const wait = FIRST_BACKOFF_MS * 2 ** this.#reconnectAttempts + Math.random() * 1000;
    this.#reconnectTimeout = setTimeout(() => {
      this.#reconnectAttempts += 1;
      this.#state = 'connecting';
      this.connect();
    }, wait);
  }

  #startPeriodicRetry(): void {
    this.#periodicRetryInterval ??= setInterval(() => {
      if (this.#refCount === 0 || this.#state !== 'disconnected') return;
      this.#reconnectAttempts = 0;
      this.#state = 'connecting';
      this.connect();
    }, PERIODIC_RETRY_MS);
  }

  #sendText(text: string): void {
    if (this.#socket?.readyState === WebSocket.OPEN) this.#socket.send(text);
  }

  #appStateChanged(state: AppStateName): void {
    const isBack = this.#lastAppState !== 'active' && state === 'active';
    this.#lastAppState = state;
    // Phones stop an app's timers in the background. The check that is overdue now would find silence, too, but put the next
    // attempt off by seconds.
    if (isBack && this.isConnected()) this.#pulse?.check();
    if (isBack && this.#refCount > 0 && !this.isConnected()) this.forceReconnect();
  }
}

/** The app's socket. It lives as long as the app. */
export const nuvraTransport = new NuvraTransport();
