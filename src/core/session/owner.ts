/**
 * Work belongs to the person who started it. Note the owner before the first wait, and ask again after
 * every wait, before anything is written, signed or shown.
 */
export interface WorkOwner {
  /** The person's id; null when nobody is signed in. */
  readonly subject: string | null;
  readonly generation: number;
  isCurrent(): boolean;
  /** Throws `OwnerChangedError` when somebody else, or nobody, is signed in by now. */
  assertCurrent(): void;
  /** Waits for the work, then makes sure that its result still has an owner. */
  settle<Result>(work: Promise<Result>): Promise<Result>;
}

export class OwnerChangedError extends Error {
  override name = 'OwnerChangedError';
  constructor() {
    super('The signed-in person changed while this was running');
  }
}

export interface SessionIdentity {
  subject: string | null;
  /** Grows with every sign-out, so that signing in again as the same person is a new owner. */
  generation: number;
}

let readIdentity: () => SessionIdentity = () => ({ subject: null, generation: 0 });

/**
 * The session tells here who is signed in. While it is still finding out, it hands everybody the same object
 * and fills in the subject at the end: what the app starts in its first moments belongs to the restored person.
 */
export function provideSessionIdentity(read: () => SessionIdentity): void {
  readIdentity = read;
}

/**
 * Notes who is starting this work. `account` names what else must stay the same, such as the trading
 * account the work is for.
 */
export function noteOwner({ account }: { account?: () => string | null | undefined } = {}): WorkOwner {
  const noted = readIdentity();
  const startedFor = account?.();
  const isCurrent = () => {
    const now = readIdentity();
    return now.subject === noted.subject && now.generation === noted.generation && account?.() === startedFor;
  };
  const assertCurrent = () => {
    if (!isCurrent()) throw new OwnerChangedError();
  };
  return {
    get subject() {
      return noted.subject;
    },
    generation: noted.generation,
    isCurrent,
    assertCurrent,
    async settle(work) {
      try {
        return await work;
      } finally {
        assertCurrent();
      }
    },
  };
}

/** A delayed step, dropped when the person who started it is no longer signed in. */
export function runLater(owner: WorkOwner, delayMs: number, step: () => unknown): void {
  setTimeout(() => owner.isCurrent() && step(), delayMs);
}
