let wait = (): Promise<void> => Promise.resolve();

/** The core does not see the screen: the shell tells how to wait for it. */
export function provideFreeScreen(whenFree: () => Promise<void>): void {
  wait = whenFree;
}

/** Ends once no sheet or form is open. Await it before asking something that the person has not asked for. */
export const waitForFreeScreen = (): Promise<void> => wait();
