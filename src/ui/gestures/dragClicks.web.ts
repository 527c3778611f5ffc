/** What moves along with a mouse is still under it at the end, and the browser would report a click on it. */
export function ignoreClickAfterDrag(): void {
  const done = new AbortController();
  const options = { capture: true, signal: done.signal };
  window.addEventListener('click', (event) => event.stopPropagation(), options);
  for (const end of ['pointerup', 'pointercancel', 'pointerdown']) {
    window.addEventListener(end, () => setTimeout(() => done.abort()), options);
  }
}
