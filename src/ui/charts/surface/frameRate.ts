/** The least time between two steps of a chart. A phone takes every frame. */
export function getLeastStepSeconds(): number {
  return 0;
}
