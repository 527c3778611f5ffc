import type {
  AssistantConnectionStatus,
  AssistantServerEvent,
} from '@/core/predictions/assistant/assistantProtocol';
import { PredictionAssistantClient } from '@/core/predictions/assistant/PredictionAssistantClient';
import { PREDICTIONS_BASE_URL, predictionsAuthOptions } from '@/core/predictions/predictionsClient';
import { PredictionsApiError } from '@/core/predictions/transport/errors';
import { t } from '@/ui/language';
import { type AssistantOwner, StaleAssistantOwnerError } from './assistantOwner';

interface ConnectionListener {
  onEvent(event: AssistantServerEvent): void;
  onStatus(status: AssistantConnectionStatus): void;
}

/** The one client of a conversation. What an earlier one still has to say reaches nobody. */
export class AssistantConnection {
  readonly #listener: ConnectionListener;
  #client: PredictionAssistantClient | null = null;
  #connecting: Promise<void> | null = null;

  constructor(listener: ConnectionListener) {
    this.#listener = listener;
  }

  /** Whether somebody waits for `connect`, and will hear of its failure. */
  get isConnecting(): boolean {
    return this.#connecting !== null;
  }

  get client(): PredictionAssistantClient | null {
    return this.#client;
  }

  /** All who ask meanwhile wait for the same connection. Throws `StaleAssistantOwnerError` once it was dropped. */
  async connect(owner: AssistantOwner, conversationId: string): Promise<PredictionAssistantClient> {
    this.#client ??= this.#create(owner);
    const client = this.#client;
    const assertCurrent = () => {
      if (client === this.#client && owner.isCurrent()) return;
      client.disconnect();
      throw new StaleAssistantOwnerError();
    };
    if (!client.connected) {
      this.#connecting ??= client.connect(conversationId);
      const connecting = this.#connecting;
      try {
        await connecting;
      } catch (failure) {
        assertCurrent();
        throw failure;
      } finally {
        if (this.#connecting === connecting) this.#connecting = null;
      }
    }
    assertCurrent();
    return client;
  }

  drop(): void {
    const client = this.#client;
    this.#client = null;
    this.#connecting = null;
    client?.disconnect();
  }

  #create(owner: AssistantOwner): PredictionAssistantClient {
    const client = new PredictionAssistantClient({
      baseUrl: PREDICTIONS_BASE_URL,
      getAccessToken: owner.getAccessToken,
      onTokenRefresh: (refusedToken) => owner.settle(predictionsAuthOptions.onTokenRefresh(refusedToken)),
    });
    const isCurrent = () => client === this.#client && owner.isCurrent();
    client.onStatus((status) => {
      if (isCurrent()) this.#listener.onStatus(status);
    });
    client.onEvent((event) => {
      if (isCurrent()) this.#listener.onEvent(event);
    });
    return client;
  }
}

export function describeConnectionFailure(failure?: unknown): string {
  const { code, status } = failure instanceof PredictionsApiError ? failure : {};
  if (code === 'ASSISTANT_NOT_CONFIGURED')
    return t('assistant.connection.notConfigured', 'Ask Nuvra is not configured in this environment.');
  if (code === 'FEATURE_DISABLED')
    return t('assistant.connection.disabled', 'Ask Nuvra is not available for this account yet.');
  if (status === 401) return t('assistant.connection.signIn', 'Sign in again to reconnect Ask Nuvra.');
  return t(
    'assistant.connection.failed',
    'Ask Nuvra could not connect. Check your connection and try again.',
  );
}
