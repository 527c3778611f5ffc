/** A browser lets nobody clear what belongs to other sites. */
export function clearWebViewData(): void {}
