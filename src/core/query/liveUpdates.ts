import type { Query, QueryClient } from '@tanstack/react-query';
import { onSignedOut } from '@/core/signOut';
import type { QueryFamily } from './families';

/** No answer is on its way for longer. */
const REMEMBERED_MS = 60_000;

/**
 * The last word of a live feed on each thing that it tells of. An answer that was asked for before it doesn't know it: it
 * is laid over every such answer, or the answer would take it back.
 */
export class LiveUpdates<Update> {
  readonly #told = new Map<string, { update: Update; toldAt: number }>();
  readonly #clients = new WeakSet<QueryClient>();
  readonly #lagMs: number;

  /** `lagMs` is how long the backend's own answers may take to know of an update. */
  constructor(name: string, { lagMs = 0 } = {}) {
    this.#lagMs = lagMs;
    onSignedOut(name, () => this.#told.clear());
  }

  /** `merge` is for a feed that leaves out what stays as it was, `toldAt` for what is handed over later. */
  tell(
    name: string,
    update: Update,
    merge = (_before: Update, next: Update): Update => next,
    toldAt = Date.now(),
  ): void {
    this.#forgetOld();
    const before = this.#told.get(name);
    this.#told.delete(name);
    this.#told.set(name, { update: before ? merge(before.update, update) : update, toldAt });
  }

  /** What an answer can't know that was asked for at this moment, by the phone's clock; the latest last. */
  since(askedAt: number): Update[] {
    this.#forgetOld();
    return [...this.#told.values()]
      .filter(({ toldAt }) => toldAt > askedAt - this.#lagMs)
      .map(({ update }) => update);
  }

  /**
   * From here on, whatever is written into the queries of a family is completed by what was told since it was asked for,
   * in the moment in which it is written: no screen draws it without.
   */
  layOverAnswers(
    client: QueryClient,
    family: QueryFamily,
    lay: (data: unknown, updates: Update[], query: Query) => unknown,
  ): void {
    if (this.#clients.has(client)) return;
    this.#clients.add(client);
    followAnswers(client, family, (query, askedAt) => {
      const { data } = query.state;
      const updates = data === undefined ? [] : this.since(askedAt);
      const completed = updates.length > 0 ? lay(data, updates, query) : data;
      if (completed !== data) query.setState({ data: completed });
    });
  }

  #forgetOld(): void {
    const now = Date.now();
    for (const [name, { toldAt }] of this.#told) {
      // Of a clock that was put back, nobody knows how long ago it was.
      if (toldAt > now || now - toldAt > REMEMBERED_MS) this.#told.delete(name);
    }
  }
}

/** Hears of all data that comes into a family, and when it was asked for. A copy that was kept is as old as it says. */
function followAnswers(
  client: QueryClient,
  family: QueryFamily,
  receive: (query: Query, askedAt: number) => void,
): void {
  const askedAt = new WeakMap<Query, number>();
  client.getQueryCache().subscribe((event) => {
    const { query } = event;
    if (query.queryKey[0] !== family) return;
    if (event.type === 'added') receive(query, query.state.dataUpdatedAt);
    if (event.type !== 'updated') return;
    const { action } = event;
    // After a failure it is asked for again.
    if (action.type === 'fetch' || action.type === 'failed') askedAt.set(query, Date.now());
    if (action.type !== 'success') return;
    // A question that is not known was asked before anybody listened.
    receive(query, action.manual ? query.state.dataUpdatedAt : (askedAt.get(query) ?? 0));
  });
}
