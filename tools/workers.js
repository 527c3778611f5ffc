const { availableParallelism, totalmem } = require('node:os');

/** For the system, and for what else is open. */
const LEFT_FREE = 2e9;
/** What a process that runs tests grows to. */
const TEST_WORKER = 2.5e9;

/** How many processes of this size can work side by side: one for each core, if there is memory for them. */
exports.countWorkers = (bytes = TEST_WORKER) => {
  // A container may use less than its machine has.
  const memory = Math.min(totalmem(), process.constrainedMemory() || Number.POSITIVE_INFINITY);
  return Math.max(1, Math.min(availableParallelism(), Math.floor((memory - LEFT_FREE) / bytes)));
};
