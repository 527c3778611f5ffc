import type { AssistantEnvelope } from './assistantProtocol';

/** Lets each event of one conversation through once and in order, also when a cut makes the server repeat some. */
export class EventOrder {
  /** The highest number taken so far; a new socket asks for what comes after it. */
  lastSequence = 0;
  #replay: 'none' | 'expected' | { readyEventId: string } = 'none';

  /** The server puts a replay between two "session.ready" of the same event. */
  expectReplay(): void {
    this.#replay = 'expected';
  }

  forgetReplay(): void {
    this.#replay = 'none';
  }

  takes({ type, eventId, sequence }: AssistantEnvelope): boolean {
    if (type === 'session.ready') {
      if (this.#replay === 'expected') {
        // It carries the newest number, which would shut out the events that are about to be repeated.
        this.#replay = { readyEventId: eventId };
        return false;
      }
      if (this.#replay !== 'none' && this.#replay.readyEventId === eventId) this.#replay = 'none';
    }
    if (sequence <= this.lastSequence) return false;
    this.lastSequence = sequence;
    return true;
  }
}
