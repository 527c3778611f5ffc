/** Which assets' rounds are wanted, by whom. The server is asked for all of them in one subscription. */

interface Wanted {
  /** Missing: every asset. */
  assets: readonly string[] | undefined;
  count: number;
}

/** Tickers in one form, each once; undefined stands for every asset. */
export function normalizeMarketAssets(assets: readonly string[] = []): string[] | undefined {
  const tickers = new Set(assets.map((asset) => asset.trim().toUpperCase()).filter(Boolean));
  return tickers.size > 0 ? [...tickers].sort() : undefined;
}

const EVERY_ASSET = '*';
const toFilterKey = (assets: readonly string[] | undefined) => assets?.join(',') ?? EVERY_ASSET;

export class MarketSubscriptions {
  readonly #byFilter = new Map<string, Wanted>();

  get isEmpty(): boolean {
    return this.#byFilter.size === 0;
  }

  add(assets: readonly string[] | undefined): void {
    const wanted = normalizeMarketAssets(assets);
    const key = toFilterKey(wanted);
    this.#byFilter.set(key, { assets: wanted, count: (this.#byFilter.get(key)?.count ?? 0) + 1 });
  }

  /** False when nobody had asked for this set. */
  remove(assets: readonly string[] | undefined): boolean {
    const key = toFilterKey(normalizeMarketAssets(assets));
    const wanted = this.#byFilter.get(key);
    if (!wanted) return false;
    if (wanted.count > 1) this.#byFilter.set(key, { ...wanted, count: wanted.count - 1 });
    else this.#byFilter.delete(key);
    return true;
  }

  clear(): void {
    this.#byFilter.clear();
  }

  covers(asset: string): boolean {
    return [...this.#byFilter.values()].some(({ assets }) => !assets || assets.includes(asset));
  }

  /** What all of them want together; undefined for every asset. */
  effectiveMarketAssets(): string[] | undefined {
    if (this.#byFilter.has(EVERY_ASSET)) return undefined;
    return normalizeMarketAssets([...this.#byFilter.values()].flatMap(({ assets = [] }) => assets));
  }

  /** The same as one text, to see whether it changed; null when nobody wants anything. */
  effectiveMarketFilterKey(): string | null {
    return this.isEmpty ? null : toFilterKey(this.effectiveMarketAssets());
  }
}
