import type { AssistantServerEvent } from '@/core/predictions/assistant/assistantProtocol';

/** Knows which answer an event of the assistant belongs to. */
export class AnswerTurns {
  /** Questions that have left and that the assistant has not taken yet: our name for the turn, and the answer's id. */
  readonly #asked = new Map<string, string>();
  /** Those that it has taken, under its own name. */
  readonly #taken = new Map<string, string>();
  /** Answers that nobody waits for any more. Whatever still arrives of them is dropped. */
  readonly #dropped = new Set<string>();

  ask(clientTurnId: string, messageId: string): void {
    this.#asked.set(clientTurnId, messageId);
  }

  /** Gives the turn that the assistant is to stop, if the question has left. It has a name once it was taken. */
  drop(messageId: string): { turnId?: string } | null {
    this.#dropped.add(messageId);
    const taken = [...this.#taken].find(([, one]) => one === messageId);
    if (taken) return { turnId: taken[0] };
    return [...this.#asked.values()].includes(messageId) ? {} : null;
  }

  isDropped(messageId: string): boolean {
    return this.#dropped.has(messageId);
  }

  messageOf(event: AssistantServerEvent, activeMessageId: string | null): string | null {
    if (event.type === 'turn.accepted') {
      const messageId = this.#asked.get(event.clientTurnId) ?? null;
      this.#asked.delete(event.clientTurnId);
      if (messageId) this.#taken.set(event.turnId, messageId);
      return messageId;
    }
    if (event.turnId === undefined) return activeMessageId;
    const messageId = this.#taken.get(event.turnId);
    if (messageId) return messageId;
    // A refused question was never taken. It is the active one when no other can be meant.
    const asked = [...this.#asked.values()];
    const isRefusal = event.type === 'turn.failed' && asked.length > 0;
    return isRefusal && asked.every((one) => one === activeMessageId) ? activeMessageId : null;
  }

  end(messageId: string): void {
    this.#dropped.delete(messageId);
    for (const turns of [this.#asked, this.#taken]) {
      for (const [turn, one] of turns) if (one === messageId) turns.delete(turn);
    }
  }

  clear(): void {
    this.#asked.clear();
    this.#taken.clear();
    this.#dropped.clear();
  }
}
