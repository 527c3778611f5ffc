import { createListeners } from './listeners';

/** The head of an answer, as far as something can be learned from any. */
export interface AnswerHead {
  url: string;
  method: string;
  headers: Headers;
  /** When it was asked for, by the phone's clock. */
  askedAt: number;
}

const listeners = createListeners<[AnswerHead]>();

/** Hears of every answer that the app gets. Returns what unsubscribes the listener. */
export const subscribeToAnswers = listeners.subscribe;

export function tellAnswers(send: typeof fetch): typeof fetch {
  return async (input, init) => {
    const askedAt = Date.now();
    const response = await send(input, init);
    const request = input instanceof Request ? input : undefined;
    listeners.emit({
      url: request?.url ?? String(input),
      method: init?.method ?? request?.method ?? 'GET',
      headers: response.headers,
      askedAt,
    });
    return response;
  };
}
