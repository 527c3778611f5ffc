/**
 * A length of the design as it is drawn on this device. Lengths are density-independent already and text follows the
 * system's font scale, so the factor is 1; everything that should ever scale with the device passes through here.
 */
export function responsiveSize(size: number): number {
  return size;
}
