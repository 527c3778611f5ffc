import { isRecord, readText, type UnknownRecord } from '@/core/records';
import type { Curve } from '../curves';
import { SigningError } from '../errors';
import type { SignedApproval } from '../HTTPClient';
import { WSClient } from './WSClient';

interface TSSSessionOptions {
  wsUrl: string;
  authToken: string;
  /** Milliseconds for one key generation or one signature. */
  timeout?: number;
  onProgress?: (sessionId: string, progress: string) => void;
}

interface KeygenResult {
  walletId: string;
  address: string;
  publicKey: string;
}

interface PendingOperation {
  /** The socket it was asked on. Answers name no operation, so only answers on this socket are its own. */
  client: WSClient;
  complete(answer: UnknownRecord): void;
  fail(error: Error): void;
}

type Kind = 'keygen' | 'sign';

const NAME = { keygen: 'Keygen', sign: 'Signing' };

/** Makes keys and signatures together with the wallet service, over a socket: one of each at a time. */
export class TSSSession {
  private readonly options: TSSSessionOptions;
  private readonly timeout: number;
  private wsClient: WSClient;
  private readonly pending: Partial<Record<Kind, PendingOperation>> = {};
  private awaitsLateAnswer = false;

  constructor(options: TSSSessionOptions) {
    this.options = options;
    this.timeout = options.timeout ?? 60000;
    this.wsClient = this.createClient();
  }

  connect(): Promise<void> {
    return this.wsClient.connect();
  }

  async keygen(curve: Curve, approval?: SignedApproval, recoveryEmail?: string): Promise<KeygenResult> {
    const answer = await this.start('keygen', { type: 'keygen_start', curve, approval, recoveryEmail });
    return {
      walletId: String(answer.walletId),
      address: String(answer.address),
      publicKey: String(answer.publicKey),
    };
  }

  async sign(walletId: string, messageHash: string, approval?: SignedApproval): Promise<string> {
    const answer = await this.start('sign', { type: 'sign_start', walletId, messageHash, approval });
    return String(answer.signature);
  }

  close(): void {
    this.wsClient.close();
  }

  private start(kind: Kind, message: object): Promise<UnknownRecord> {
    if (this.pending[kind]) return Promise.reject(new SigningError(`${NAME[kind]} already in progress`));
    if (this.awaitsLateAnswer) this.changeSocket();
    const client = this.wsClient;
    return new Promise((resolve, reject) => {
      const end = () => {
        clearTimeout(timer);
        delete this.pending[kind];
      };
      const fail = (error: Error) => {
        end();
        reject(error);
      };
      const timer = setTimeout(() => {
        this.awaitsLateAnswer = true;
        fail(new SigningError(`${NAME[kind]} timeout`));
      }, this.timeout);
      const complete = (answer: UnknownRecord) => {
        end();
        resolve(answer);
      };
      this.pending[kind] = { client, complete, fail };
      client.send(message);
    });
  }

  /** After a time-out the answer may still come; on a socket of its own, the next operation cannot take it. */
  private changeSocket(): void {
    const old = this.wsClient;
    if (!Object.values(this.pending).some(({ client }) => client === old)) old.close();
    this.wsClient = this.createClient();
    this.awaitsLateAnswer = false;
    this.wsClient.connect().catch(() => undefined); // `onError` has told the operation.
  }

  private createClient(): WSClient {
    const client: WSClient = new WSClient({
      url: this.options.wsUrl,
      authToken: this.options.authToken,
      reconnect: false,
      onMessage: (message) => this.handle(client, message),
      onError: (error) => this.failAll(client, error),
    });
    return client;
  }

  private handle(client: WSClient, message: unknown): void {
    if (!isRecord(message)) return;
    const { type, sessionId, progress, error } = message;
    const failure = (usual: string) => new SigningError(String(error ?? usual));
    const pendingHere = (kind: Kind) =>
      this.pending[kind]?.client === client ? this.pending[kind] : undefined;
    switch (type) {
      case 'keygen_progress':
      case 'sign_progress':
        this.options.onProgress?.(readText(sessionId) ?? '', String(progress ?? ''));
        return;
      case 'keygen_complete':
        pendingHere('keygen')?.complete(message);
        return;
      case 'sign_complete':
        pendingHere('sign')?.complete(message);
        return;
      case 'keygen_error':
        pendingHere('keygen')?.fail(failure('Keygen failed'));
        return;
      case 'sign_error':
        pendingHere('sign')?.fail(failure('Signing failed'));
        return;
      case 'error':
        this.failAll(client, failure('Unknown error'));
    }
  }

  private failAll(client: WSClient, error: Error): void {
    for (const operation of Object.values(this.pending))
      if (operation.client === client) operation.fail(error);
  }
}
