import { useDerivedValue } from 'react-native-reanimated';
import type { ChartMarker, Live } from '../chartData';
import type { CommonChartProps, MarkerContext } from '../chartProps';
import type { Plot } from '../engine/plot';
import { resolve } from '../engine/settings';
import { useSnapshot } from '../legend/seriesSnapshot';
import { type PlacedMarker, placeMarkers } from './markers';

const NO_MARKERS: PlacedMarker[] = [];

export const markerContext = (count: number): MarkerContext => ({ isGrouped: count > 1, groupCount: count });

function describeGroups(placed: readonly PlacedMarker[]): string {
  'worklet';
  return JSON.stringify(placed.map(({ marker, count }) => ({ marker, count })));
}

/** Where the markers are, on the UI thread; and which there are, with the caller's view for each, in React. */
export function useMarkers(
  markers: CommonChartProps['markers'],
  plot: Live<Plot>,
  cluster: CommonChartProps['markerCluster'],
  renderMarker: CommonChartProps['renderMarker'],
) {
  const distance = resolve(cluster, { distance: 20 })?.distance ?? 0;
  const placed: Live<PlacedMarker[]> = useDerivedValue(() => {
    'worklet';
    return markers ? placeMarkers(markers.get(), plot.get(), distance) : NO_MARKERS;
  });
  const shown: { marker: ChartMarker; count: number }[] = useSnapshot(placed, describeGroups);
  const groups = shown.map(({ marker, count }) => ({
    marker,
    count,
    view: renderMarker?.(marker, markerContext(count)),
  }));
  return { placed, groups };
}
