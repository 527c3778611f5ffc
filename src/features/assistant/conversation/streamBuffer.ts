import type { AssistantStreamTextStore } from './streamText';

/** Often enough for a steady flow, and far less often than words arrive. */
const FLUSH_MS = 50;

/** Gathers the pieces of an answer, so that a quick assistant does not draw its row for every word. */
export class StreamBuffer {
  readonly #store: AssistantStreamTextStore;
  readonly #texts = new Map<string, string>();
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(store: AssistantStreamTextStore) {
    this.#store = store;
  }

  append(messageId: string, delta: string): void {
    this.#texts.set(messageId, (this.#texts.get(messageId) ?? '') + delta);
    this.#timer ??= setTimeout(this.flush, FLUSH_MS);
  }

  flush = (): void => {
    const texts = [...this.#texts];
    this.clear();
    for (const [messageId, text] of texts) this.#store.appendText(messageId, text);
  };

  drop(messageId: string): void {
    this.#texts.delete(messageId);
    if (this.#texts.size === 0) this.clear();
  }

  clear(): void {
    this.#texts.clear();
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }
}
