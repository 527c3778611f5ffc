import { NetworkError } from '../errors';

interface WSClientOptions {
  url: string;
  authToken: string;
  onMessage?: (message: unknown) => void;
  onError?: (error: Error) => void;
  onClose?: (code: number, reason: string) => void;
  reconnect?: boolean;
  /** Milliseconds before the first new attempt; each further one waits this much longer. */
  reconnectDelay?: number;
  maxReconnectAttempts?: number;
}

/** JSON messages over a socket. What is sent while it is closed goes out, in order, as soon as it is open. */
export class WSClient {
  private readonly options: WSClientOptions;
  private readonly reconnectDelay: number;
  private readonly maxReconnectAttempts: number;
  private reconnect: boolean;
  private ws: WebSocket | undefined;
  private connected = false;
  private reconnectAttempts = 0;
  private reconnectTimer: ReturnType<typeof setTimeout> | undefined;
  private messageQueue: object[] = [];

  constructor(options: WSClientOptions) {
    this.options = options;
    this.reconnect = options.reconnect ?? true;
    this.reconnectDelay = options.reconnectDelay ?? 1000;
    this.maxReconnectAttempts = options.maxReconnectAttempts ?? 5;
  }

  connect(): Promise<void> {
    const { url, authToken, onMessage, onError, onClose } = this.options;
    return new Promise((resolve, reject) => {
      const ws = new WebSocket(`${url}?token=${encodeURIComponent(authToken)}`);
      this.ws = ws;
      ws.onopen = () => {
        this.connected = true;
        this.reconnectAttempts = 0;
        for (const message of this.messageQueue.splice(0)) this.send(message);
        resolve();
      };
      ws.onmessage = ({ data }) => {
        let message: unknown;
        try {
          message = JSON.parse(String(data));
        } catch {
          onError?.(new Error('Failed to parse WebSocket message'));
          return;
        }
        onMessage?.(message);
      };
      ws.onerror = () => {
        const error = new NetworkError('WebSocket error');
        onError?.(error);
        reject(error);
      };
      ws.onclose = ({ code, reason }) => {
        // A socket that was replaced or dropped says nothing about the present one.
        if (this.ws === ws || !this.ws) this.connected = false;
        onClose?.(code, reason);
        reject(new NetworkError('WebSocket error'));
        this.scheduleReconnect();
      };
    });
  }

  send(message: object): void {
    if (this.connected && this.ws) this.ws.send(JSON.stringify(message));
    else this.messageQueue.push(message);
  }

  close(): void {
    this.reconnect = false;
    clearTimeout(this.reconnectTimer);
    this.ws?.close();
    this.ws = undefined;
    this.connected = false;
  }

  isConnected(): boolean {
    return this.connected;
  }

  private scheduleReconnect(): void {
    if (!this.reconnect || this.reconnectAttempts >= this.maxReconnectAttempts) return;
    this.reconnectAttempts += 1;
    this.reconnectTimer = setTimeout(() => {
      // A failed attempt closes its socket, and that schedules the next one.
      this.connect().catch(() => undefined);
    }, this.reconnectDelay * this.reconnectAttempts);
  }
}
