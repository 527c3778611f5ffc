/** Runs what a sheet has confirmed once the sheet is told to close, also when closing fails. */
export async function closeThenRun(close: () => unknown, run: () => Promise<unknown>): Promise<void> {
  try {
    await close();
  } finally {
    await run();
  }
}
