import type { TransportMessage } from '@/core/realtime/NuvraTransport';
import { collectSportsGameIdentifiers } from './scoreUpdates';

type Ids = readonly (string | number | null | undefined)[];

/** Which games all screens together want to hear of. A screen that names none wants every game. */
export class SportsScoreSubscriptionRegistry {
  allGamesRefCount = 0;
  readonly gameIdRefCounts = new Map<string, number>();

  add(ids: Ids): void {
    this.#count(ids, 1);
  }

  remove(ids: Ids): void {
    this.#count(ids, -1);
  }

  /** Whether somebody follows all of these games already. */
  covers(ids: Ids): boolean {
    const named = collectSportsGameIdentifiers(...ids);
    const isEachNamed = named.length > 0 && named.every((id) => this.gameIdRefCounts.has(id));
    return this.allGamesRefCount > 0 || isEachNamed;
  }

  #count(ids: Ids, change: 1 | -1): void {
    const named = collectSportsGameIdentifiers(...ids);
    if (named.length === 0) this.allGamesRefCount = Math.max(this.allGamesRefCount + change, 0);
    for (const id of named) {
      const count = (this.gameIdRefCounts.get(id) ?? 0) + change;
      if (count > 0) this.gameIdRefCounts.set(id, count);
      else this.gameIdRefCounts.delete(id);
    }
  }

  /** In ascending order; undefined for every game. */
  getGameIds(): string[] | undefined {
    if (this.allGamesRefCount > 0 || this.gameIdRefCounts.size === 0) return undefined;
    return [...this.gameIdRefCounts.keys()].sort();
  }

  reset(): void {
    this.allGamesRefCount = 0;
    this.gameIdRefCounts.clear();
  }
}

/** Each such message takes the place of the one before. */
export function buildSportsScoreSubscriptionMessage(
  registry: SportsScoreSubscriptionRegistry,
): TransportMessage {
  const gameIds = registry.getGameIds();
  return { type: 'SUBSCRIBE_SPORTS_SCORES', ...(gameIds && { gameIds }) };
}
