import {
  focusManager,
  type InvalidateOptions,
  type InvalidateQueryFilters,
  MutationCache,
  type Query,
  QueryClient,
  type QueryClientConfig,
  type QueryKey,
} from '@tanstack/react-query';
import { noteOwner, OwnerChangedError, type WorkOwner } from '@/core/session/owner';

type Write = (variables: unknown, run: object) => Promise<unknown>;

/** Who began each run of a write. All tries of one run are handed the same object. */
const owners = new WeakMap<object, WorkOwner>();
const guards = new WeakMap<Write, Write>();

/** By then every copy that the backend reads from has heard of a change. */
export const HEARD_WITHIN_MS = 5000;

/**
 * A client whose writes are sent, and tried again, only for the person who asked for them. By then somebody else may
 * be signed in, and the request would go out in their name.
 *
 * What a write has read anew is read once more a little later: the first answer may come from a copy that has not heard of
 * it, and nothing else would ask again for minutes.
 */
export class OwnedQueryClient extends QueryClient {
  #changed = new Set<Query>();
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(config: Omit<QueryClientConfig, 'mutationCache'>) {
    super({
      ...config,
      mutationCache: new MutationCache({
        // The first thing that happens in a run; what a screen does before its write may wait.
        onMutate: (_variables, _mutation, run) => void owners.set(run, noteOwner()),
      }),
    });
  }

  override invalidateQueries<Key extends QueryKey = QueryKey>(
    filters?: InvalidateQueryFilters<Key>,
    options?: InvalidateOptions,
  ): Promise<void> {
    // A write is under way until all that it calls at its end is done.
    if (this.isMutating() > 0 && filters?.refetchType !== 'none') this.readOnceMore(filters);
    return super.invalidateQueries(filters, options);
  }

  /** For a change that is no mutation: whatever it has read anew on screen is read again, once for several changes in a row. */
  readOnceMore<Key extends QueryKey = QueryKey>(filters?: InvalidateQueryFilters<Key>): void {
    for (const query of this.getQueryCache().findAll({ ...filters, type: 'active' })) {
      // The exchange has no such copies, and counts the questions.
      if (query.queryKey[0] !== 'hyperliquid') this.#changed.add(query);
    }
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#readChanged(), HEARD_WITHIN_MS);
  }

  /** A sign-out has taken them out of the cache, and so nothing is read for whoever has left. */
  #readChanged(): void {
    if (!focusManager.isFocused()) {
      const stop = focusManager.subscribe(() => {
        stop();
        this.#readChanged();
      });
      return;
    }
    const changed = this.#changed;
    this.#changed = new Set();
    const predicate = (query: Query) => changed.has(query);
    void this.refetchQueries({ type: 'active', predicate }, { cancelRefetch: false });
  }

  override defaultMutationOptions<Options extends object>(options?: Options): Options {
    const complete: Options & { mutationFn?: Write } = super.defaultMutationOptions(
      options ?? ({} as Options),
    );
    return complete.mutationFn ? { ...complete, mutationFn: guard(complete.mutationFn) } : complete;
  }
}

function guard(write: Write): Write {
  const known = guards.get(write);
  if (known) return known;
  const guarded: Write = async (variables, run) => {
    const owner = owners.get(run) ?? noteOwner();
    owners.set(run, owner);
    const { subject } = noteOwner();
    if (subject !== null && subject !== owner.subject) throw new OwnerChangedError();
    return await write(variables, run);
  };
  guards.set(write, guarded);
  // Options that are completed twice are guarded once.
  guards.set(guarded, guarded);
  return guarded;
}
