/**
 * A screen that something covers loses the focus. Once it can be reached again, the control that had it gets it back:
 * otherwise the keyboard would start over at the top of the page. Returns what ends this.
 */
export function keepFocus(): () => void {
  const places = new WeakMap<Node, HTMLElement>();
  const observer = new MutationObserver((changes) => {
    for (const { target } of changes) {
      const { activeElement, body } = document;
      if (!(target instanceof HTMLElement)) continue;
      if (!target.hasAttribute('inert')) {
        if (activeElement === body) places.get(target)?.focus({ preventScroll: true });
      } else if (activeElement instanceof HTMLElement && target.contains(activeElement)) {
        places.set(target, activeElement);
      }
    }
  });
  observer.observe(document, { subtree: true, attributeFilter: ['inert'] });
  return () => observer.disconnect();
}

/** Takes the focus into the sheet that has just come up, so that a screen reader tells of it. */
export function enterSheet(): void {
  if (document.activeElement !== document.body) return;
  const sheets = document.querySelectorAll<HTMLElement>('[role="dialog"]');
  sheets.item(sheets.length - 1)?.focus({ preventScroll: true });
}
