/** Work that must not overlap: each piece starts when every earlier one has settled, in the order of the calls. */
export class Turns {
  private queue: Promise<unknown> = Promise.resolve();

  /** The caller sees the result or failure of its own work; a failure never holds up what follows. */
  run<Result>(work: () => Promise<Result>): Promise<Result> {
    const turn = this.queue.then(work, work);
    this.queue = turn;
    return turn;
  }
}

/**
 * The turns for the secure items that begin with "nuvra_mpc_". The wallet keeps its ids and keys there, and a
 * sign-in deletes what earlier versions of the app left there. Whoever reads and changes them takes a turn, so
 * that the clean-up of the old never reaches into the new. Never take a turn inside a turn.
 */
export const walletItemTurns = new Turns();
