import type { AssistantServerEvent, AssistantTurn } from '@/core/predictions/assistant/assistantProtocol';

interface AskedTurn {
  turn: AssistantTurn;
  messageId: string;
  /** The connection ended before the assistant had taken it. */
  mayBeLost?: boolean;
}

/** Knows which answer an event of the assistant belongs to. */
export class AnswerTurns {
  /** Questions that have left and that the assistant has not taken yet, under our own name for them. */
  readonly #asked = new Map<string, AskedTurn>();
  /** The answers to those that it has taken, under its name. */
  readonly #taken = new Map<string, string>();
  /** Answers that nobody waits for any more. Whatever still arrives of them is dropped. */
  readonly #dropped = new Set<string>();

  ask(turn: AssistantTurn, messageId: string): void {
    this.#asked.set(turn.clientTurnId, { turn, messageId });
  }

  noteCut(): void {
    for (const asked of this.#asked.values()) asked.mayBeLost = true;
  }

  /**
   * The questions to ask again, once the assistant has repeated all that was missed. It tells by our name for them
   * whether it has them already.
   */
  takeLost(): AskedTurn[] {
    const lost = [...this.#asked.values()].filter((one) => one.mayBeLost && !this.isDropped(one.messageId));
    for (const asked of lost) asked.mayBeLost = false;
    return lost;
  }

  /** Gives the turn that the assistant is to stop, if the question has left. It has a name once it was taken. */
  drop(messageId: string): { turnId?: string } | null {
    this.#dropped.add(messageId);
    const taken = [...this.#taken].find(([, one]) => one === messageId);
    if (taken) return { turnId: taken[0] };
    return this.#askedMessages().includes(messageId) ? {} : null;
  }

  isDropped(messageId: string): boolean {
    return this.#dropped.has(messageId);
  }

  messageOf(event: AssistantServerEvent, activeMessageId: string | null): string | null {
    if (event.type === 'turn.accepted') {
      const messageId = this.#asked.get(event.clientTurnId)?.messageId ?? null;
      this.#asked.delete(event.clientTurnId);
      if (messageId) this.#taken.set(event.turnId, messageId);
      return messageId;
    }
    if (event.turnId === undefined) return activeMessageId;
    const messageId = this.#taken.get(event.turnId);
    if (messageId) return messageId;
    // A refused question was never taken. It is the active one when no other can be meant.
    const asked = this.#askedMessages();
    const isRefusal = event.type === 'turn.failed' && asked.length > 0;
    return isRefusal && asked.every((one) => one === activeMessageId) ? activeMessageId : null;
  }

  end(messageId: string): void {
    this.#dropped.delete(messageId);
    for (const [turn, asked] of this.#asked) if (asked.messageId === messageId) this.#asked.delete(turn);
    for (const [turn, one] of this.#taken) if (one === messageId) this.#taken.delete(turn);
  }

  clear(): void {
    this.#asked.clear();
    this.#taken.clear();
    this.#dropped.clear();
  }

  #askedMessages(): string[] {
    return [...this.#asked.values()].map(({ messageId }) => messageId);
  }
}
