/** Timers whose handles are numbers, as on the phone. Returns what ends them all, for good. */
exports.installTimers = (phone) => {
  const running = new Map();
  let lastId = 0;
  let isStopped = false;

  function add(start, stop, isOnce, work) {
    const id = ++lastId;
    if (isStopped) return id;
    const timer = start(() => {
      if (isOnce) running.delete(id);
      work();
    });
    running.set(id, () => stop(timer));
    return id;
  }
  function clear(id) {
    running.get(id)?.();
    running.delete(id);
  }
  const timed =
    (start, isOnce) =>
    (work, ms, ...args) =>
      add(
        (run) => start(run, ms),
        clearTimeout,
        isOnce,
        () => work(...args),
      );

  Object.assign(phone, {
    setTimeout: timed(setTimeout, true),
    setInterval: timed(setInterval, false),
    setImmediate: (work, ...args) => add(setImmediate, clearImmediate, true, () => work(...args)),
    requestIdleCallback: (work) => phone.setTimeout(work, 1, { didTimeout: false, timeRemaining: () => 50 }),
    clearTimeout: clear,
    clearInterval: clear,
    clearImmediate: clear,
    cancelIdleCallback: clear,
  });
  return () => {
    isStopped = true;
    for (const id of running.keys()) clear(id);
  };
};
