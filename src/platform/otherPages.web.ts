export const hasOtherPages = true;

/** Runs work of this name in one page of the browser at a time: they share what is stored. */
export function inTurnWithOtherPages<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  // Pages without https have no locks.
  return navigator.locks ? navigator.locks.request(name, work) : work();
}

/** Tells the other pages of this browser that something has happened here. */
export function tellOtherPages(news: string): void {
  try {
    // They hear only of a text that changes.
    localStorage.setItem(news, String(performance.timeOrigin + performance.now()));
  } catch {
    // A full or closed store: whoever needs to know must also look.
  }
}

export function hearOtherPages(news: string, listener: () => void): void {
  window.addEventListener('storage', ({ key }) => {
    if (key === news) listener();
  });
}

export function startAnew(): void {
  window.location.reload();
}
