/**
 * A screen that something covers loses the focus. Once it can be reached again, the control that had it gets it back:
 * otherwise the keyboard would start over at the top of the page. A button that is disabled for a moment, as while it is
 * busy, doesn't lose it at all. Returns what ends this.
 */
export function keepFocus(): () => void {
  const places = new WeakMap<Node, HTMLElement>();
  const observer = new MutationObserver((changes) => {
    for (const { target, attributeName } of changes) {
      const { activeElement, body } = document;
      if (!(target instanceof HTMLElement)) continue;
      if (attributeName === 'disabled') {
        // `aria-disabled` still says so.
        if (target === activeElement && target instanceof HTMLButtonElement) target.disabled = false;
      } else if (!target.hasAttribute('inert')) {
        if (activeElement === body) places.get(target)?.focus({ preventScroll: true });
      } else if (activeElement instanceof HTMLElement && target.contains(activeElement)) {
        places.set(target, activeElement);
      }
    }
  });
  observer.observe(document, { subtree: true, attributeFilter: ['inert', 'disabled'] });
  document.addEventListener('click', dropIfDisabled, true);
  return () => {
    observer.disconnect();
    document.removeEventListener('click', dropIfDisabled, true);
  };
}

/** Else the card around a disabled button would take the press. */
function dropIfDisabled(event: MouseEvent): void {
  if (event.target instanceof Element && event.target.closest('button[aria-disabled="true"]')) {
    event.stopPropagation();
  }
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
