/** Call it when a drag takes over. On the phone the press under the finger is cancelled by itself. */
export function ignoreClickAfterDrag(): void {}
