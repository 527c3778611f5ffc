import type { ChartMarker } from '../chartData';
import { OFF_CANVAS, type Plot, shownX, valueToY } from '../engine/plot';

/** A marker on the canvas. In a cluster, the earliest stands for all. */
export interface PlacedMarker {
  marker: ChartMarker;
  x: number;
  y: number;
  count: number;
}

export const MARKER_SIZE = 18;
const SIDE_GAP = 6;

/** The markers in the window. Those closer than `clusterDistance` to an earlier one join it. */
export function placeMarkers(
  markers: readonly ChartMarker[],
  plot: Plot,
  clusterDistance: number,
): PlacedMarker[] {
  'worklet';
  const placed: PlacedMarker[] = [];
  for (const marker of markers.slice().sort((one, other) => one.time - other.time)) {
    const x = shownX(plot, marker.time);
    if (x < 0) continue;
    const side = Number(marker.side === 'below') - Number(marker.side === 'above');
    const y = valueToY(plot, marker.value) + side * ((marker.size ?? MARKER_SIZE) / 2 + SIDE_GAP);
    const cluster = placed.find((other) => Math.hypot(other.x - x, other.y - y) < clusterDistance);
    if (cluster) cluster.count += 1;
    else placed.push({ marker, x, y, count: 1 });
  }
  return placed;
}

export function markerSpot(placed: readonly PlacedMarker[], id: string) {
  'worklet';
  const found = placed.find(({ marker }) => marker.id === id);
  return { x: found?.x ?? OFF_CANVAS, y: found?.y ?? OFF_CANVAS };
}

/** The nearest marker within reach of a press. */
export function markerAt(
  placed: readonly PlacedMarker[],
  x: number,
  y: number,
  reach: number,
): PlacedMarker | undefined {
  const distances = placed.map((one) => Math.hypot(one.x - x, one.y - y));
  return placed[distances.indexOf(Math.min(reach, ...distances))];
}
