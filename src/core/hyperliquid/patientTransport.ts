import { WebSocketTransport } from '@nktkas/hyperliquid';

/** The library looks into every message before it hands it on, and fails at one without data. Here it gets none of those. */
export class PatientTransport extends WebSocketTransport {
  override subscribe<Data>(
    channel: string,
    payload: unknown,
    listener: (message: CustomEvent<Data>) => void,
    options?: Parameters<WebSocketTransport['subscribe']>[3],
  ) {
    const listenToData = (message: CustomEvent<Data>) => {
      if (message.detail !== null && message.detail !== undefined) listener(message);
    };
    return super.subscribe(channel, payload, listenToData, options);
  }
}
