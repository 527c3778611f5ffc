/** Runs tasks one at a time, in the order of the calls. A task must never wait for another task of its own queue. */
export class SerialQueue {
  private last: Promise<unknown> = Promise.resolve();

  /** The caller sees the result or failure of its own task; a failure never holds up what follows. */
  run<Result>(task: () => Promise<Result>): Promise<Result> {
    const result = this.last.then(task, task);
    this.last = result;
    return result;
  }
}
