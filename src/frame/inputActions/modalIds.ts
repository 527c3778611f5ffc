/** Names one opening of a trade modal: the route carries nothing else. */
export function createModalId(prefix: string): string {
  return `${prefix}-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 8)}`;
}
