interface FrameTask {
  request(): void;
  cancel(): void;
}

/** Does the work at most once per display frame, however often it is asked for. A hidden page has no frames. */
export function createFrameTask(work: () => void): FrameTask {
  let frame: number | undefined;
  return {
    request() {
      frame ??= requestAnimationFrame(() => {
        frame = undefined;
        work();
      });
    },
    cancel() {
      if (frame !== undefined) cancelAnimationFrame(frame);
      frame = undefined;
    },
  };
}
