/** Runs work of this name in one page of the browser at a time: they share what is stored. */
export function inTurnWithOtherPages<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  // Pages without https have no locks.
  return navigator.locks ? navigator.locks.request(name, work) : work();
}
