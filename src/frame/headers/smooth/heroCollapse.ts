/** How a header's hero fades, rises and gives up its room as `progress` goes from 0 to 1. */
export function getHeroCollapse(progress: number, distance: number, height?: number) {
  'worklet';
  const gone = Math.min(1, Math.max(0, progress));
  const motion = { opacity: 1 - gone, transform: [{ translateY: -distance * gone }] };
  return height === undefined
    ? motion
    : { ...motion, height: height * (1 - gone), overflow: 'hidden' as const };
}
