/** The subscribers of each key. The server gets one subscription per key, however many there are. */
export class Followers<Follower extends object> {
  /** In the order in which the keys were added; every set has a member. */
  readonly #followers = new Map<string, Set<Follower>>();

  get keys(): string[] {
    return [...this.#followers.keys()];
  }

  get isEmpty(): boolean {
    return this.#followers.size === 0;
  }

  has(key: string): boolean {
    return this.#followers.has(key);
  }

  /** True when a key is followed that nobody followed before. */
  add(follower: Follower, keys: readonly string[]): boolean {
    const before = this.#followers.size;
    for (const key of keys) {
      const followers = this.#followers.get(key);
      if (followers) followers.add(follower);
      else this.#followers.set(key, new Set([follower]));
    }
    return this.#followers.size > before;
  }

  /** Returns the keys that nobody follows any more. */
  remove(follower: Follower, keys: readonly string[]): string[] {
    return keys.filter((key) => {
      const followers = this.#followers.get(key);
      return followers?.delete(follower) && followers.size === 0 && this.#followers.delete(key);
    });
  }

  /** The followers of any of the keys, each once. */
  of(keys: readonly string[]): Iterable<Follower> {
    const [key] = keys;
    if (key === undefined) return [];
    // By far the most messages name one token.
    if (keys.length === 1) return this.#followers.get(key) ?? [];
    return new Set(keys.flatMap((one) => [...(this.#followers.get(one) ?? [])]));
  }
}
