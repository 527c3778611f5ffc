/*
 * Holds a conversation over a socket that may be replaced at any time: `connect` gets a session,
 * dials with its ticket and settles when the socket opens. A later call can overtake each wait, so
 * `#lastCall` is compared after the token, `#opening` after the session, and the socket's own
 * identity in its handlers. A cut or a silent link leads to a new session after a growing wait,
 * and the new socket asks for what followed the last number taken. Incoming text passes the
 * envelope check, then `EventOrder`, then the full event schema before listeners hear it.
 */
import * as v from 'valibot';
import { type SocketPulse, startPulse } from '@/core/realtime/socketPulse';
import { parseJson } from '@/core/records';
import { type BackendRequest, noteSender } from '@/core/sdk/sendToBackend';
import { serverNow } from '@/core/serverClock';
import {
  type AssistantClientFrame,
  type AssistantConnectionStatus,
  AssistantEnvelopeSchema,
  AssistantServerEvent,
  type AssistantSession,
  type AssistantTurn,
  PREDICTION_ASSISTANT_PROTOCOL_VERSION,
} from './assistantProtocol';
import { EventOrder } from './eventOrder';
import { requestSession } from './requestSession';

/**
 * Just the members that the client touches, so a factory may return anything that has them.
 */
export type AssistantSocket = Pick<
  WebSocket,
  'readyState' | 'send' | 'close' | 'onopen' | 'onmessage' | 'onerror' | 'onclose'
>;

export interface PredictionAssistantClientOptions {
  /** The backend's root. */
  baseUrl: string;
  /** Used only without `getAccessToken`. */
  token?: string | null;
  /**
   * Asked anew for each `connect` and each session, so a reconnection does not depend on the token
   * of the first one.
   */
  getAccessToken?: () => Promise<string | null>;
  /** Gives a newer token than the refused one. */
  onTokenRefresh?: (refusedToken: string) => Promise<string>;
  fetch?: BackendRequest['send'];
  /** The first wait before reconnecting; it doubles up to 15 seconds. */
  reconnectDelayMs?: number;
  /**
   * Five if left out. With 0 the first cut is final, as the count of attempts starts at 0.
   */
  maxReconnectAttempts?: number;
  pingIntervalMs?: number;
  webSocketFactory?: (url: string, protocols: string[]) => AssistantSocket;
}

type EventListener = (event: AssistantServerEvent) => void;
type StatusListener = (status: AssistantConnectionStatus) => void;
type CloseReason = 'new session' | 'client disconnect' | 'connection timeout';

/**
 * The `readyState` of an open WebSocket, written out because the platform may have no global
 * `WebSocket` to read it from.
 */
const OPEN = 1;
/**
 * Runs from the making of the socket; the time spent on the session is not part of it.
 */
const OPENING_LIMIT_MS = 10_000;
const LONGEST_WAIT_MS = 15_000;

function openPlatformSocket(url: string, protocols: string[]): AssistantSocket {
  if (typeof WebSocket === 'undefined') throw new Error('A WebSocket factory is required');
  return new WebSocket(url, protocols);
}

function tell<Value>(listeners: Iterable<(value: Value) => void>, value: Value): void {
  // Goes through a copy, so a listener that adds or removes one while being told does not change
  // this round.
  for (const listener of [...listeners]) {
    try {
      listener(value);
    } catch {
      // One faulty listener must not keep the others from hearing it.
    }
  }
}

/**
 * One conversation with the assistant: its session, its socket and its events, each of them once and in order,
 * also after a cut. It knows nothing of messages or screens.
 */
export class PredictionAssistantClient {
  readonly #options: PredictionAssistantClientOptions;
  readonly #eventListeners = new Set<EventListener>();
  readonly #statusListeners = new Set<StatusListener>();
  #token: string | null;
  #status: AssistantConnectionStatus = 'idle';
  #conversationId: string | undefined;
  #session: AssistantSession | undefined;
  #socket: AssistantSocket | undefined;
  #events = new EventOrder();
  #shouldReconnect = false;
  #reconnectAttempts = 0;
  #reconnectTimer: ReturnType<typeof setTimeout> | undefined;
  #pulse: SocketPulse | undefined;
  /** Counts what callers asked for: only the last `connect` or `disconnect` may go on after a wait. */
  #lastCall = 0;
  /** The number of the opening that counts. An older one has nothing more to say or to change. */
  #opening = 0;

  constructor(options: PredictionAssistantClientOptions) {
    this.#options = { ...options, baseUrl: options.baseUrl.replace(/\/$/, '') };
    this.#token = options.token ?? null;
  }

  get status(): AssistantConnectionStatus {
    return this.#status;
  }

  /**
   * Read from the socket at each call, so it can already be false while `status` still says
   * "connected", until the close is heard.
   */
  get connected(): boolean {
    return this.#socket?.readyState === OPEN;
  }

  get resumeAfterSequence(): number {
    return this.#events.lastSequence;
  }

  get sessionInfo(): AssistantSession | undefined {
    return this.#session;
  }

  /**
   * Counts from the next session on; an open socket is left as it is. With `getAccessToken` the
   * stored token is not read at all.
   */
  setToken(token: string | null): void {
    this.#token = token;
  }

  async resolveToken(): Promise<string | null> {
    const { getAccessToken } = this.#options;
    return getAccessToken ? ((await getAccessToken()) ?? null) : this.#token;
  }

  onEvent(listener: EventListener): () => void {
    // A set holds the same function once: added twice, it hears each event once, and the first
    // removal ends it.
    this.#eventListeners.add(listener);
    return () => this.#eventListeners.delete(listener);
  }

  /** The listener hears the current status at once. */
  onStatus(listener: StatusListener): () => void {
    this.#statusListeners.add(listener);
    tell([listener], this.#status);
    return () => this.#statusListeners.delete(listener);
  }

  /**
   * Settles once the conversation's socket is open, or quietly when a later `connect` or `disconnect` has taken
   * over. The same conversation goes on where it was cut.
   */
  async connect(conversationId: string): Promise<void> {
    this.#lastCall += 1;
    const call = this.#lastCall;
    // Checked before anything is ended: without a token the call fails, but a socket that is
    // already open stays, and so does the status.
    if (!(await this.resolveToken())) throw new Error('Authentication is required');
    if (call !== this.#lastCall) return;
    this.#leave('new session');
    // Only another conversation loses its count. For the same one the last number stays, and
    // `#opened` resumes from it.
    if (conversationId !== this.#conversationId) this.#events = new EventOrder();
    this.#conversationId = conversationId;
    this.#shouldReconnect = true;
    this.#reconnectAttempts = 0;
    await this.#openSession('connecting');
  }

  disconnect(): void {
    this.#lastCall += 1;
    this.#leave('client disconnect');
    this.#conversationId = undefined;
    // The count goes too, so even the same conversation begins anew after this, with
    // `resumeAfterSequence` at 0.
    this.#events = new EventOrder();
    this.#setStatus('disconnected');
  }

  sendTurn(turn: AssistantTurn): void {
    const { clientTurnId, text, context = [], history = [], checkpoint } = turn;
    const conversationId = this.#requireConversation();
    // A text of exactly the limit passes. Lengths are checked before `send`, so nothing of a
    // refused question leaves; a limit of `Infinity` refuses nothing.
    if (this.#session) {
      const { maxPromptCharacters, maxContextItems, maxHistoryMessages } = this.#session.limits;
      requireAtMost(maxPromptCharacters, text.length, 'Prompt', 'characters');
      requireAtMost(maxContextItems, context.length, 'Context', 'items');
      requireAtMost(maxHistoryMessages, history.length, 'History', 'messages');
    }
    this.send({
      type: 'turn.create',
      ...this.#envelope(conversationId),
      clientTurnId,
      text,
      context,
      history,
      checkpoint: checkpoint ?? undefined,
    });
  }

  /** Without an id it stops the turn that the assistant has not named yet. */
  cancelTurn(turnId?: string): void {
    // Quiet without a connection, unlike `sendTurn`, where the caller has to learn that the
    // question did not go out.
    if (!this.#conversationId || !this.connected) return;
    this.send({ type: 'turn.cancel', ...this.#envelope(this.#conversationId), turnId });
  }

  syncCheckpoint(checkpoint: unknown): void {
    if (!this.#conversationId || !this.connected) return;
    this.send({ type: 'context.sync', ...this.#envelope(this.#conversationId), checkpoint });
  }

  async createSession(): Promise<AssistantSession> {
    const { baseUrl, fetch: send } = this.#options;
    const sender = await noteSender({
      getAccessToken: () => this.resolveToken(),
      onUnauthorized: (refused) => this.#renewToken(refused),
    });
    if (!sender.token) throw new Error('Authentication is required');
    // The conversation is read after the wait for the sender. If `disconnect` came meanwhile this
    // throws, and `#openSession` swallows it as overtaken.
    return requestSession({ baseUrl, sender, conversationId: this.#requireConversation(), send });
  }

  send(frame: AssistantClientFrame): void {
    if (!this.#socket || !this.connected) throw new Error('Assistant is not connected');
    this.#socket.send(JSON.stringify(frame));
  }

  async #renewToken(refusedToken: string): Promise<string | null> {
    const { getAccessToken, onTokenRefresh } = this.#options;
    if (!onTokenRefresh) return null;
    const renewed = await onTokenRefresh(refusedToken);
    // With `getAccessToken` the stored token would never be read again, so it is kept only without
    // it.
    if (!getAccessToken) this.#token = renewed;
    return renewed;
  }

  #requireConversation(): string {
    if (!this.#conversationId) throw new Error('No active conversation');
    return this.#conversationId;
  }

  #envelope(conversationId: string) {
    return { protocolVersion: PREDICTION_ASSISTANT_PROTOCOL_VERSION, conversationId } as const;
  }

  async #openSession(mode: 'connecting' | 'reconnecting'): Promise<void> {
    this.#opening += 1;
    const opening = this.#opening;
    this.#setStatus(mode);
    try {
      const session = await this.createSession();
      if (opening !== this.#opening) return;
      this.#session = session;
      await this.#openSocket(session);
    } catch (failure) {
      // An overtaken opening ends without an error, whatever befell it, so its `connect` settles
      // quietly and the status stays with the newer call.
      if (opening !== this.#opening) return;
      // A reconnection is started by a timer and nobody awaits it, so its failure becomes the next
      // wait. Only a failed `connect` reaches its caller, and it is not tried again.
      if (mode === 'reconnecting') {
        this.#scheduleReconnect();
        return;
      }
      this.#shouldReconnect = false;
      this.#setStatus('failed');
      throw failure;
    }
  }

  #openSocket({ websocketUrl, ticket }: AssistantSession): Promise<void> {
    // If this throws, `#socket` is still unset, and the `try` in `#openSession` takes the failure.
    const socket = this.#makeSocket(websocketUrl, ticket);
    this.#socket = socket;
    const isCurrent = () => this.#socket === socket;
    return new Promise((resolve, reject) => {
      let hasOpened = false;
      // Also settles the promise of a socket that was left while opening and never reports its
      // end. Such a socket is no longer current, so a newer one is not dropped.
      const timer = setTimeout(() => {
        if (isCurrent()) this.#dropSocket('connection timeout');
        reject(new Error('Assistant WebSocket connection timed out'));
      }, OPENING_LIMIT_MS);
      const fail = (message: string) => {
        clearTimeout(timer);
        reject(new Error(message));
      };
      socket.onopen = () => {
        clearTimeout(timer);
        resolve();
        // Android cannot close a socket that is still opening; one that was left meanwhile is closed here.
        if (!isCurrent()) return socket.close(1000, 'client disconnect' satisfies CloseReason);
        hasOpened = true;
        this.#opened();
      };
      socket.onmessage = ({ data }) => {
        if (isCurrent()) this.#handleMessage(data);
      };
      socket.onerror = () => {
        // After the opening, the close that follows says it all.
        if (!hasOpened) fail('Assistant WebSocket connection failed');
      };
      socket.onclose = () => {
        if (!hasOpened) fail('Assistant WebSocket closed before connecting');
        if (!isCurrent()) return;
        this.#pulse?.stop();
        this.#socket = undefined;
        // A close before the opening has already rejected the promise, and `#openSession` decides
        // what follows. Scheduling here as well would count one failure twice.
        if (!hasOpened) return;
        if (this.#shouldReconnect) this.#scheduleReconnect();
        else this.#setStatus('disconnected');
      };
    });
  }

  #makeSocket(url: string, ticket: string): AssistantSocket {
    const open = this.#options.webSocketFactory ?? openPlatformSocket;
    try {
      return open(url, ['nuvra-assistant-v1', `nuvra-ticket.${ticket}`]);
    } catch (failure) {
      // A platform that refuses a subprotocol names it in its message, and errors get reported.
      if (String(failure).includes(ticket)) throw new Error('Assistant WebSocket connection failed');
      throw failure;
    }
  }

  #opened(): void {
    // Only a real opening sets the count back, so a server that keeps cutting during the opening
    // still uses up the attempts.
    this.#reconnectAttempts = 0;
    this.#pulse = startPulse({
      periodMs: this.#options.pingIntervalMs ?? 15_000,
      ping: () => this.#ping(),
      before: this.#pulse,
      // The socket is dropped first and its own close then changes nothing, so the reconnection
      // must be started here.
      onSilence: () => {
        this.#dropSocket('connection timeout');
        this.#scheduleReconnect();
      },
    });
    const { lastSequence } = this.#events;
    if (lastSequence > 0 && this.#conversationId) {
      // Announced before the request goes out, so the order is ready for repeated numbers when the
      // first answer comes.
      this.#events.expectReplay();
      this.send({
        type: 'stream.resume',
        ...this.#envelope(this.#conversationId),
        afterSequence: lastSequence,
      });
    }
    // Told last: a listener that sends a question on hearing "connected" sends it after the resume
    // request.
    this.#setStatus('connected');
  }

  #handleMessage(data: unknown): void {
    this.#pulse?.heard(data);
    // The bare "pong" that answers a ping is no JSON, and ends here, too.
    const frame = typeof data === 'string' ? parseJson(data) : undefined;
    const envelope = v.safeParse(AssistantEnvelopeSchema, frame);
    if (!envelope.success || envelope.output.conversationId !== this.#conversationId) return;
    // The number is taken before the event itself is checked. An event of unknown type with number
    // 5 is not delivered, yet a later resume asks for what follows 5 and not for it again.
    if (!this.#events.takes(envelope.output)) return;
    const event = v.safeParse(AssistantServerEvent, frame);
    if (event.success) tell(this.#eventListeners, event.output);
  }

  #scheduleReconnect(): void {
    if (!this.#shouldReconnect) return;
    const { reconnectDelayMs = 1000, maxReconnectAttempts = 5 } = this.#options;
    if (this.#reconnectAttempts >= maxReconnectAttempts) {
      this.#setStatus('failed');
      return;
    }
    // By default 1000, 2000, 4000 and 8000 milliseconds, then 15,000 in place of 16,000. If the
    // fifth attempt fails too, the status becomes "failed".
    const wait = Math.min(reconnectDelayMs * 2 ** this.#reconnectAttempts, LONGEST_WAIT_MS);
    this.#reconnectAttempts += 1;
    clearTimeout(this.#reconnectTimer);
    this.#reconnectTimer = setTimeout(() => void this.#openSession('reconnecting'), wait);
    this.#setStatus('reconnecting');
  }

  #ping(): void {
    // Checked here because `send` throws without an open socket, and a missed ping is no error.
    if (!this.#conversationId || !this.connected) return;
    this.send({
      type: 'ping',
      ...this.#envelope(this.#conversationId),
      sentAt: new Date(serverNow()).toISOString(),
    });
  }

  /** Ends whatever runs: the opening under way, the wait for a new attempt, the socket. */
  #leave(reason: CloseReason): void {
    // Raised first, so an opening that fails because its socket is closed below finds itself
    // overtaken and reports nothing.
    this.#opening += 1;
    this.#shouldReconnect = false;
    clearTimeout(this.#reconnectTimer);
    this.#dropSocket(reason);
    this.#session = undefined;
    this.#events.forgetReplay();
  }

  /** Forgotten before it is closed, so that its last words change nothing. */
  #dropSocket(reason: CloseReason): void {
    const socket = this.#socket;
    this.#socket = undefined;
    this.#pulse?.stop();
    socket?.close(1000, reason);
  }

  #setStatus(status: AssistantConnectionStatus): void {
    // A repeated status is not told, so several attempts in a row are heard as one "reconnecting".
    if (status === this.#status) return;
    this.#status = status;
    tell(this.#statusListeners, status);
  }
}

function requireAtMost(limit: number, count: number, what: string, unit: string): void {
  if (count > limit) throw new Error(`${what} exceeds ${limit} ${unit}`);
}
