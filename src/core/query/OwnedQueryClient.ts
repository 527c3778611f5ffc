import { MutationCache, QueryClient, type QueryClientConfig } from '@tanstack/react-query';
import { noteOwner, OwnerChangedError, type WorkOwner } from '@/core/session/owner';

type Write = (variables: unknown, run: object) => Promise<unknown>;

/** Who began each run of a write. All tries of one run are handed the same object. */
const owners = new WeakMap<object, WorkOwner>();
const guards = new WeakMap<Write, Write>();

/**
 * A client whose writes are sent, and tried again, only for the person who asked for them. By then somebody else may
 * be signed in, and the request would go out in their name.
 */
export class OwnedQueryClient extends QueryClient {
  constructor(config: Omit<QueryClientConfig, 'mutationCache'>) {
    super({
      ...config,
      mutationCache: new MutationCache({
        // The first thing that happens in a run; what a screen does before its write may wait.
        onMutate: (_variables, _mutation, run) => void owners.set(run, noteOwner()),
      }),
    });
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
