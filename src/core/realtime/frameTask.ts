interface FrameTask {
  request(): void;
  cancel(): void;
}

/**
 * Does the work at most once per display frame, however often it is asked for, and not again before `pauseMs` are over. A
 * hidden page has no frames.
 */
export function createFrameTask(work: () => void, pauseMs = 0): FrameTask {
  let frame: number | undefined;
  let pause: ReturnType<typeof setTimeout> | undefined;
  let isWanted = false;
  function request(): void {
    isWanted = true;
    if (pause !== undefined) return;
    frame ??= requestAnimationFrame(() => {
      frame = undefined;
      isWanted = false;
      if (pauseMs > 0) pause = setTimeout(endPause, pauseMs);
      work();
    });
  }
  function endPause(): void {
    pause = undefined;
    if (isWanted) request();
  }
  return {
    request,
    cancel() {
      if (frame !== undefined) cancelAnimationFrame(frame);
      clearTimeout(pause);
      [frame, pause, isWanted] = [undefined, undefined, false];
    },
  };
}
