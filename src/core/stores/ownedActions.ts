import type { StateCreator, StoreApi } from 'zustand';
import { isRecord } from '@/core/records';

/**
 * A store's own actions work for whoever is there when they are called. What one of them brings after a wait changes
 * nothing when that person has signed out meanwhile: it then sees an empty store of its own, which nobody reads.
 */
export function ownActions<State>(initial: StateCreator<State>) {
  /** The state as it was made for the person who is there now, with actions that write for nobody else. */
  let own: State;
  let makeOwn = () => {};

  const create: StateCreator<State> = (set, get, api) => {
    let owners = 0;
    makeOwn = () => {
      owners += 1;
      const owner = owners;
      const isThere = () => owner === owners;
      const write = (...change: Parameters<StoreApi<State>['setState']>) => {
        if (isThere()) set(...change);
      };
      const made: State = initial(write as typeof set, () => (isThere() ? get() : made), api);
      own = made;
    };
    makeOwn();
    return forwardActions(own, () => own);
  };
  return { create, startAnew: () => makeOwn() };
}

/** Whoever took an action from the store long ago calls the present one. */
function forwardActions<Part>(part: Part, readNewest: () => Part): Part {
  const forwarded = { ...part };
  for (const name in part) {
    const value = part[name];
    if (typeof value === 'function') {
      const call = (...args: unknown[]) => (readNewest()[name] as (...args: unknown[]) => unknown)(...args);
      forwarded[name] = call as typeof value;
    } else if (isRecord(value) && Object.values(value).some((inner) => typeof inner === 'function')) {
      forwarded[name] = forwardActions(value, () => readNewest()[name] as typeof value);
    }
  }
  return forwarded;
}
