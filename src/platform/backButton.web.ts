/** A browser has no back button of its own to offer: its arrow belongs to the page's history. */
export function subscribeToBackButton(_listener: () => boolean): () => void {
  return () => undefined;
}
