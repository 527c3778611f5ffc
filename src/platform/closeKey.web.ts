/** What closes a menu that lies over the screen: in a browser the Escape key. Answering true takes the press. */
export function subscribeToCloseKey(listener: () => boolean): () => void {
  const press = (event: KeyboardEvent) => {
    // Whatever lies above the menu comes first.
    if (event.key === 'Escape' && !event.defaultPrevented && listener()) event.preventDefault();
  };
  document.addEventListener('keydown', press);
  return () => document.removeEventListener('keydown', press);
}
