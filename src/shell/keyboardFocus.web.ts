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
  const { activeElement, body } = document;
  // What the sheet covers loses the focus only with the next frame.
  if (activeElement !== body && !activeElement?.closest('[inert]')) return;
  const sheet = [...document.querySelectorAll<HTMLElement>('[role="dialog"]')].at(-1);
  if (!sheet) return;
  // A ring is for controls: around a whole sheet that came up by itself it looks like a fault.
  sheet.style.outline = 'none';
  sheet.focus({ preventScroll: true });
}
