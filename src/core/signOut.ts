import { wipePersonHome } from './stores/homes';

/**
 * What one person leaves behind is gone before the next signs in. Stored data goes with the person's home; whoever
 * keeps something of theirs in memory registers here how to clear it.
 */
type Clear = () => unknown;

const clears = new Map<string, Clear>();

/**
 * Runs on every sign-out, forced ones included, and at the next start when the app was stopped in the middle of one.
 * Registering a name again replaces its work. It must be local work that ends soon and asks for no token: nobody can
 * sign in before. A file that was never loaded has registered nothing, so stored data belongs in the person's home.
 */
export function onSignedOut(name: string, clear: Clear): void {
  clears.set(name, clear);
}

/** Clears everything that is registered; one failure never stops the others. Returns the names that failed. */
export function clearAfterSignOut(): Promise<string[]> {
  // All synchronous clearing happens at once, before anybody else can sign in. The wipe comes last, so that it also
  // removes what the stores save when they are reset.
  return runAll(new Map([...clears, ['stored data', wipePersonHome]]), (clear) => clear());
}

type Remove = (evmAddress: string | null) => unknown;

const removals = new Map<string, Remove>();

/**
 * What only a logout that the person asked for removes: wallet secrets and agent keys. A forced sign-out keeps
 * them, because the same person is likely to come back. `evmAddress` is the address they had.
 */
export function onLogout(name: string, remove: Remove): void {
  removals.set(name, remove);
}

/** Tries every removal and returns the names that failed. */
export function removeAfterLogout(evmAddress: string | null): Promise<string[]> {
  return runAll(removals, (remove) => remove(evmAddress));
}

async function runAll<Work>(registered: Map<string, Work>, run: (work: Work) => unknown): Promise<string[]> {
  const running = [...registered].map(async ([name, work]) => {
    try {
      await run(work);
      return undefined;
    } catch {
      return name;
    }
  });
  return (await Promise.all(running)).filter((name) => name !== undefined);
}
