import { type UpOrDownAssetGroup, UpOrDownCatalog, type UpOrDownMarket } from '@/core/rounds/round';
import { askBackend } from '@/core/sdk/askBackend';

const POLL_MS = 30_000;

/** Reads rounds from time to time while the socket does not come back. */
export class FallbackPolling {
  readonly #tell: (rounds: readonly UpOrDownMarket[]) => void;
  readonly #wantedAssets: () => readonly string[] | undefined;
  #interval: ReturnType<typeof setInterval> | undefined;

  constructor(
    wantedAssets: () => readonly string[] | undefined,
    tell: (rounds: readonly UpOrDownMarket[]) => void,
  ) {
    this.#wantedAssets = wantedAssets;
    this.#tell = tell;
  }

  start(): void {
    if (this.#interval) return;
    this.#interval = setInterval(() => void this.#poll(), POLL_MS);
    void this.#poll();
  }

  stop(): void {
    clearInterval(this.#interval);
    this.#interval = undefined;
  }

  async #poll(): Promise<void> {
    const startedIn = this.#interval;
    const groups: UpOrDownAssetGroup[] = [];
    for (const asset of this.#wantedAssets() ?? [undefined]) groups.push(...(await readGroups(asset)));
    const rounds = flattenGroupedMarkets(groups);
    // The socket may be back by now, and know more.
    if (rounds.length > 0 && this.#interval === startedIn) this.#tell(rounds);
  }
}

/** A read that fails costs only its own asset. */
async function readGroups(asset: string | undefined): Promise<UpOrDownAssetGroup[]> {
  try {
    const question = { params: { asset }, isPublic: true };
    return (await askBackend(UpOrDownCatalog, '/up-or-down/markets', question)).data;
  } catch {
    return [];
  }
}

/** Every round of a catalogue, each once. */
export function flattenGroupedMarkets(groups: readonly UpOrDownAssetGroup[]): UpOrDownMarket[] {
  const rounds = groups
    .flatMap(({ timeframes }) => Object.values(timeframes))
    .flatMap(({ current, upcoming, past }) => [...(current ? [current] : []), ...upcoming, ...past]);
  return [...new Map(rounds.map((round) => [round.slug, round])).values()];
}
