import * as v from 'valibot';
import { nuvraTransport } from '@/core/realtime/NuvraTransport';
import { validItems } from '@/core/schemas';
import { createListeners, type Listeners } from '@/platform/listeners';
import { ActivityStreamItem } from './activityStream';

interface ChannelEvents {
  activity: [activities: ActivityStreamItem[]];
  connected: [];
  disconnected: [];
}

/** One faulty listener must not keep the others from hearing. */
const ignoreFailure = () => undefined;

const subscribeToActivity = () => nuvraTransport.send({ type: 'SUBSCRIBE_ACTIVITY' });

/** The live feed of notable events. However many views follow it, the server is asked once for each connection. */
export class ActivityStreamChannel {
  #subscribers = 0;
  /** Held all together, or not at all. */
  #releases: (() => void)[] = [];
  readonly #listeners: { [Event in keyof ChannelEvents]: Listeners<ChannelEvents[Event]> } = {
    activity: createListeners(ignoreFailure),
    connected: createListeners(ignoreFailure),
    disconnected: createListeners(ignoreFailure),
  };

  subscribe(): void {
    this.#subscribers += 1;
    if (this.#subscribers !== 1 || this.#releases.length > 0) return;
    this.#releases = [
      nuvraTransport.onMessage(['ACTIVITY_UPDATE'], ({ activities }) => {
        if (!Array.isArray(activities)) return;
        this.#listeners.activity.emit(v.parse(validItems(ActivityStreamItem), activities));
      }),
      // The server forgets everything with each connection.
      nuvraTransport.onConnected(() => {
        subscribeToActivity();
        this.#listeners.connected.emit();
      }),
      nuvraTransport.onDisconnected(() => this.#listeners.disconnected.emit()),
    ];
    if (this.isConnected()) subscribeToActivity();
  }

  unsubscribe(): void {
    this.#subscribers = Math.max(0, this.#subscribers - 1);
    if (this.#subscribers > 0) return;
    if (this.isConnected()) nuvraTransport.send({ type: 'UNSUBSCRIBE_ACTIVITY' });
    for (const release of this.#releases) release();
    this.#releases = [];
  }

  on<Event extends keyof ChannelEvents>(
    event: Event,
    listener: (...args: ChannelEvents[Event]) => void,
  ): void {
    this.#listeners[event].subscribe(listener);
  }

  off<Event extends keyof ChannelEvents>(
    event: Event,
    listener: (...args: ChannelEvents[Event]) => void,
  ): void {
    this.#listeners[event].unsubscribe(listener);
  }

  isConnected(): boolean {
    return nuvraTransport.isConnected();
  }
}

export const activityStreamChannel = new ActivityStreamChannel();
