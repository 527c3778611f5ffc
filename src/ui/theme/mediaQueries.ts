/**
 * Chromium tells nobody of a change that somebody has read from the same query before its next frame. Libraries listen to
 * the query that they read, and views that missed a change of the theme kept the colours of the other one. So a query is
 * read from a twin that nobody listens to.
 */
export function keepChangesWhileReading(): void {
  if (typeof MediaQueryList === 'undefined') return;
  const read = Object.getOwnPropertyDescriptor(MediaQueryList.prototype, 'matches')?.get;
  if (!read) return;
  const twins = new Map<string, MediaQueryList>();
  Object.defineProperty(MediaQueryList.prototype, 'matches', {
    configurable: true,
    enumerable: true,
    get(this: MediaQueryList): boolean {
      const twin = twins.get(this.media) ?? window.matchMedia(this.media);
      twins.set(this.media, twin);
      return read.call(twin);
    },
  });
}
