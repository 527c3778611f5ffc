import type { ISubscription, SubscriptionClient, WebSocketTransport } from '@nktkas/hyperliquid';
import { isOutOfTime } from '@/platform/timeLimit';
import { loadSubscriptionClient } from '../loadClients';
import { onNetworkSwitch } from '../network';

const RETRY_MS = 5000;

/**
 * Subscribes to one channel and waits for the confirmation; `options` must be handed to the client. A refusal fails
 * the start, unless `onRefused` takes it: then the answer is false.
 */
export type Subscribe = (
  request: (
    client: SubscriptionClient,
    options: { signal: AbortSignal; onError(): void },
  ) => Promise<ISubscription>,
  onRefused?: (error: unknown) => void,
) => Promise<boolean>;

export interface StreamOptions {
  /** Default: the app's shared client. */
  client?: SubscriptionClient;
  /** Makes the subscriptions, once the socket is open. Every retry runs it again. */
  start(subscribe: Subscribe): Promise<unknown>;
  /** The start failed for good. What it had subscribed to stays open until the stream is closed. */
  onFailure?(error: unknown): void;
}

export interface Stream {
  /** Settles when the first start is over, however it went. Never fails. */
  ready: Promise<void>;
  /** No listener is called from here on. Never fails. */
  close(): Promise<void>;
}

/**
 * Subscriptions that belong together. The transport renews them after a reconnect; the stream starts anew where the
 * transport does not: when the socket closed during the start, when a renewal failed, and on a switch of network.
 */
export function openStream({ client, start, onFailure }: StreamOptions): Stream {
  let current: Attempt | undefined;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;

  function retryLater() {
    retryTimer ??= setTimeout(connect, RETRY_MS);
  }

  async function disconnect() {
    clearTimeout(retryTimer);
    retryTimer = undefined;
    await current?.end();
  }

  async function connect() {
    void disconnect();
    const attempt = createAttempt(retryLater);
    current = attempt;
    try {
      const subscribe = await attempt.open(client ?? (await loadSubscriptionClient()));
      await start(subscribe);
    } catch (error) {
      if (attempt.hasEnded()) return;
      if (isConnectionLost(error)) retryLater();
      else onFailure?.(error);
    }
  }

  const stopFollowingNetwork = onNetworkSwitch(connect);
  return {
    ready: connect(),
    close() {
      stopFollowingNetwork();
      return disconnect();
    },
  };
}

/** The socket went away under a request, or is silent and will be found dead: that is no answer of the exchange's. */
function isConnectionLost(error: unknown): boolean {
  return isOutOfTime(error) || (error instanceof Error && error.message.includes('connection closed'));
}

type Attempt = ReturnType<typeof createAttempt>;

function createAttempt(onLost: () => void) {
  const ending = new AbortController();
  const { signal } = ending;
  const accepted: ISubscription[] = [];

  async function end() {
    // The signal detaches the listeners that still wait for their confirmation.
    ending.abort();
    await Promise.allSettled(accepted.splice(0).map((subscription) => subscription.unsubscribe()));
  }

  async function open(client: SubscriptionClient): Promise<Subscribe> {
    await (client.config_.transport as WebSocketTransport).ready(signal);
    return async (request, onRefused) => {
      try {
        accepted.push(await request(client, { signal, onError: onLost }));
      } catch (error) {
        if (!onRefused || signal.aborted || isConnectionLost(error)) throw error;
        onRefused(error);
        return false;
      }
      if (signal.aborted) await end();
      return true;
    };
  }

  return { open, end, hasEnded: () => signal.aborted };
}
