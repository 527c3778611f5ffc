import { type SocketPulse, startPulse } from '@/core/realtime/socketPulse';
import { createListeners, type Listeners } from '@/platform/listeners';
import {
  type ChatClientFrame,
  type ChatPublishPayload,
  type ChatServerFrame,
  readServerFrame,
  resumeFrame,
  subscribeFrame,
} from './chatFrames';
import type { ChatMessage } from './chatRecords';
import type { ChatRoomId } from './chatRooms';

type FrameEvents = { [Frame in ChatServerFrame as Frame['type']]: Omit<Frame, 'type'> };

interface ChatClientEvents extends FrameEvents {
  connect: object;
  disconnect: { code: number; reason: string };
}
export type ChatClientEvent = keyof ChatClientEvents;

interface ChatWSClientConfig {
  /** The address with its token, or null while there is none. */
  getUrl(): string | null;
  WebSocketImpl?: typeof WebSocket;
}

type SeenMessage = Pick<ChatMessage, 'id' | 'createdAt'>;

const RECONNECT_DELAYS_MS = [1000, 2000, 4000, 8000, 15_000, 30_000];
const PING_INTERVAL_MS = 20_000;
/** Older than any message. */
const LONG_AGO = new Date(0).toISOString();

/**
 * One socket to the chat server. It knows which rooms are wanted and the newest message seen in each, and takes them up
 * again after every reconnect. The messages themselves go to its listeners.
 */
export class ChatWSClient {
  readonly #getUrl: () => string | null;
  readonly #Socket: typeof WebSocket;
  #socket: WebSocket | undefined;
  #wantOpen = false;
  /** Attempts since the server last greeted us. */
  #attempt = 0;
  #pulse: SocketPulse | undefined;
  #reconnectTimer: ReturnType<typeof setTimeout> | undefined;
  readonly #listeners = new Map<ChatClientEvent, Listeners<[never]>>();
  readonly #lastSeenByRoom = new Map<ChatRoomId, SeenMessage>();
  /** The subscriptions of each wanted room: several views may show the same one. */
  readonly #desiredRooms = new Map<ChatRoomId, Set<object>>();
  /** Rooms that have missed too much: what arrives before their newest page is nothing to resume from. */
  readonly #roomsWithGap = new Set<ChatRoomId>();

  constructor({ getUrl, WebSocketImpl = globalThis.WebSocket }: ChatWSClientConfig) {
    if (!WebSocketImpl) throw new Error('[ChatWSClient] no WebSocket implementation available');
    this.#getUrl = getUrl;
    this.#Socket = WebSocketImpl;
  }

  open(): void {
    this.#wantOpen = true;
    this.#connect();
  }

  /** Ends the connection without an event. Wanted rooms and what was seen of them stay. */
  close(): void {
    this.#wantOpen = false;
    clearTimeout(this.#reconnectTimer);
    this.#forgetSocket();
  }

  isOpen(): boolean {
    return this.#socket?.readyState === this.#Socket.OPEN;
  }

  on<Event extends ChatClientEvent>(
    event: Event,
    listener: (payload: ChatClientEvents[Event]) => void,
  ): () => void {
    const listeners: Listeners<[never]> =
      this.#listeners.get(event) ??
      createListeners<[never]>(() => {
        // One faulty listener must not keep the others from running.
      });
    this.#listeners.set(event, listeners);
    return listeners.subscribe(listener);
  }

  /** Returns what ends this one subscription; the room stays wanted while it has another. */
  subscribe(roomId: ChatRoomId, sinceId?: string): () => void {
    const subscription = {};
    const subscriptions = this.#desiredRooms.get(roomId) ?? new Set();
    this.#desiredRooms.set(roomId, subscriptions.add(subscription));
    if (sinceId) this.#lastSeenByRoom.set(roomId, { id: sinceId, createdAt: LONG_AGO });
    this.#sendFrame(subscribeFrame(roomId, sinceId));
    return () => {
      if (subscriptions.delete(subscription) && subscriptions.size === 0) this.unsubscribe(roomId);
    };
  }

  /** Ends the room for every view of it. */
  unsubscribe(roomId: ChatRoomId): void {
    this.#desiredRooms.get(roomId)?.clear();
    this.#desiredRooms.delete(roomId);
    this.#sendFrame({ type: 'unsubscribe', roomId });
  }

  /** Nothing of these rooms is wanted, or known, any more. */
  clearRooms(): void {
    for (const roomId of [...this.#desiredRooms.keys()]) this.unsubscribe(roomId);
    this.#lastSeenByRoom.clear();
    this.#roomsWithGap.clear();
  }

  /** Like every frame, it is dropped while no socket is open. */
  publish(payload: ChatPublishPayload): void {
    this.#sendFrame({ type: 'publish', ...payload });
  }

  presence(roomId: ChatRoomId): void {
    this.#sendFrame({ type: 'presence', roomId });
  }

  noteMessageSeen(roomId: ChatRoomId, { id, createdAt }: SeenMessage): void {
    if (this.#roomsWithGap.has(roomId)) return;
    const lastSeen = this.#lastSeenByRoom.get(roomId);
    if (!lastSeen || createdAt > lastSeen.createdAt) this.#lastSeenByRoom.set(roomId, { id, createdAt });
  }

  #connect(): void {
    if (!this.#wantOpen || this.#socket) return;
    const socket = this.#createSocket();
    if (!socket) {
      this.#scheduleReconnect();
      return;
    }
    this.#socket = socket;
    const isCurrent = () => socket === this.#socket;
    socket.onopen = () => {
      if (isCurrent()) this.#opened();
    };
    socket.onmessage = ({ data }) => {
      if (isCurrent()) this.#received(data);
    };
    socket.onclose = (event?: Partial<CloseEvent>) => {
      if (isCurrent()) this.#closed(event?.code ?? 0, event?.reason ?? '');
    };
  }

  #createSocket(): WebSocket | undefined {
    const url = this.#getUrl();
    try {
      return url ? new this.#Socket(url) : undefined;
    } catch {
      // Not reported: the error quotes the address, and with it the token.
      return undefined;
    }
  }

  #opened(): void {
    this.#pulse = startPulse({
      periodMs: PING_INTERVAL_MS,
      ping: () => this.#sendFrame({ type: 'ping' }),
      before: this.#pulse,
      onSilence: () => this.#closed(0, ''),
    });
    this.#emit('connect', {});
    this.#restoreSubscriptions();
  }

  #restoreSubscriptions(): void {
    const seen: { roomId: ChatRoomId; sinceId: string }[] = [];
    for (const roomId of this.#desiredRooms.keys()) {
      const lastSeen = this.#lastSeenByRoom.get(roomId);
      if (lastSeen) seen.push({ roomId, sinceId: lastSeen.id });
      else this.#sendFrame(subscribeFrame(roomId));
    }
    if (seen.length > 0) this.#sendFrame(resumeFrame(seen));
  }

  /** What follows when a socket has closed, or is given up because it no longer answers. */
  #closed(code: number, reason: string): void {
    this.#forgetSocket();
    this.#emit('disconnect', { code, reason });
    this.#scheduleReconnect();
  }

  #forgetSocket(): void {
    this.#pulse?.stop();
    const socket = this.#socket;
    this.#socket = undefined;
    try {
      socket?.close(1000, 'client closed');
    } catch {
      // It was closed already.
    }
  }

  #scheduleReconnect(): void {
    if (!this.#wantOpen) return;
    clearTimeout(this.#reconnectTimer);
    const delay = RECONNECT_DELAYS_MS[Math.min(this.#attempt, RECONNECT_DELAYS_MS.length - 1)];
    this.#attempt += 1;
    this.#reconnectTimer = setTimeout(() => this.#connect(), delay);
  }

  #received(data: unknown): void {
    this.#pulse?.heard(data);
    const frame = readServerFrame(data);
    if (!frame) return;
    this.#follow(frame);
    const { type, ...payload } = frame;
    this.#emit(type, payload as never);
  }

  /** What a frame means for the connection itself. */
  #follow(frame: ChatServerFrame): void {
    const noteAll = (roomId: ChatRoomId, messages: SeenMessage[]) => {
      for (const message of messages) this.noteMessageSeen(roomId, message);
    };
    switch (frame.type) {
      case 'welcome':
        // Not as soon as it opens: a refused person's socket opens, too, and would be back every second.
        this.#attempt = 0;
        break;
      case 'access-revoked':
        this.unsubscribe(frame.roomId);
        this.#lastSeenByRoom.delete(frame.roomId);
        break;
      case 'subscribed':
        this.#roomsWithGap.delete(frame.roomId);
        noteAll(frame.roomId, frame.recent);
        break;
      case 'resumed':
        if (frame.truncated) this.#startAfresh(frame.roomId);
        else noteAll(frame.roomId, frame.messages);
        break;
      case 'message':
        this.noteMessageSeen(frame.roomId, frame.message);
        break;
      case 'publish-ack':
        this.noteMessageSeen(frame.message.roomId, frame.message);
        break;
    }
  }

  /** Too much was missed: asks for the newest page, as if the room had just been opened. */
  #startAfresh(roomId: ChatRoomId): void {
    this.#lastSeenByRoom.delete(roomId);
    this.#roomsWithGap.add(roomId);
    if (this.#desiredRooms.has(roomId)) this.#sendFrame(subscribeFrame(roomId));
  }

  #sendFrame(frame: ChatClientFrame): void {
    if (!this.isOpen()) return;
    try {
      this.#socket?.send(JSON.stringify(frame));
    } catch {
      // It has just closed. What was published is looked up later.
    }
  }

  #emit<Event extends ChatClientEvent>(event: Event, payload: ChatClientEvents[Event]): void {
    this.#listeners.get(event)?.emit(payload as never);
  }
}
