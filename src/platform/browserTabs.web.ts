export const hasOtherTabs = true;

/** Runs work of this name in one browser tab at a time: the tabs share what is stored. */
export function withCrossTabLock<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  // Pages without https have no locks.
  return navigator.locks ? navigator.locks.request(name, work) : work();
}

export function notifyOtherTabs(event: string): void {
  try {
    // The storage event fires only when the value changes.
    localStorage.setItem(event, String(performance.timeOrigin + performance.now()));
  } catch {
    // Storage is full or blocked, so subscribers must not rely on this alone.
  }
}

export function subscribeToOtherTabs(event: string, listener: () => void): void {
  window.addEventListener('storage', ({ key }) => {
    if (key === event) listener();
  });
}

export function reloadApp(): void {
  window.location.reload();
}
