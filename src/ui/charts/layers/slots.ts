/** 0 to count − 1. A canvas keeps a fixed set of nodes, and what each draws is decided on the UI thread. */
export function slots(count: number): number[] {
  return Array.from({ length: count }, (_, index) => index);
}
