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
  enter([...document.querySelectorAll<HTMLElement>('[role="dialog"]')].at(-1));
}

/** Nobody is called away from where they are. */
function enter(place: HTMLElement | undefined): void {
  const { activeElement, body } = document;
  // What is covered loses the focus only with the next frame.
  if (!place || (activeElement !== body && !activeElement?.closest('[inert]'))) return;
  // A ring is for controls: around what came up by itself it looks like a fault.
  place.style.outline = 'none';
  place.focus({ preventScroll: true });
}

const NAME = 'Nuvra';
const LOOK_EVERY_MS = 150;
/** Some pages have to be loaded first. */
const MOST_LOOKS = 60;

const namePage = (name: string | null | undefined) => {
  document.title = name ? `${name} · ${NAME}` : NAME;
};

/**
 * Names the page that has just opened, and takes the focus to its heading, so that a screen reader tells of it. A tab is named
 * after itself, and whoever has pressed it stays there. Returns what ends the wait for the heading.
 */
export function enterPage(tabName?: string | null): () => void {
  if (tabName) {
    namePage(tabName);
    return () => undefined;
  }
  let looks = 0;
  let last: HTMLElement | undefined;
  const timer = setInterval(() => {
    looks += 1;
    const heading = findHeading();
    // A page that is leaving is still there for a moment.
    const isThere = heading !== undefined && heading === last;
    last = heading;
    if (!isThere && looks < MOST_LOOKS) return;
    clearInterval(timer);
    namePage(heading?.textContent);
    if (heading) heading.tabIndex = -1;
    enter(heading);
  }, LOOK_EVERY_MS);
  return () => clearInterval(timer);
}

const findHeading = (): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLElement>('h1, h2, h3, [role="heading"]')].find(
    (heading) =>
      !heading.closest('[inert], [aria-hidden="true"], [role="dialog"]') &&
      (heading.checkVisibility?.() ?? true),
  );
