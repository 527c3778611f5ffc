import { useTapGesture } from 'react-native-gesture-handler';
import { scheduleOnRN } from 'react-native-worklets';
import { lettingPageScroll } from '@/ui/gestures/pageScroll';
import type { CommonChartProps } from '../chartProps';
import type { LiveChartSeriesModel } from '../layers/useChartModel';
import { useListener } from '../scrub/useListener';
import { markerAt } from './markers';
import { placeTags, referenceLineAt } from './referenceLines';
import { markerContext } from './useMarkers';

/** The tap on a marker or a reference line. Where both are in reach, the marker gets it. */
export function useMarkTap(model: LiveChartSeriesModel, chart: CommonChartProps) {
  const { onMarkerPress, onReferenceLinePress, markerHitRadius = 22, testID = 'chart' } = chart;
  const press = useListener((x: number, y: number) => {
    const hit = markerAt(model.markers.placed.get(), x, y, markerHitRadius);
    if (hit && onMarkerPress) return onMarkerPress(hit.marker, markerContext(hit.count));
    const { allRefLines: lines, formatValue, fonts, refLineGrouping } = model;
    const plot = model.plot.get();
    const index = referenceLineAt(
      lines,
      placeTags(lines, plot, formatValue, fonts.axis, refLineGrouping),
      plot,
      x,
      y,
    );
    const line = lines[index];
    if (line) onReferenceLinePress?.(line, index);
  });
  return useTapGesture(
    lettingPageScroll({
      enabled: Boolean(onMarkerPress || onReferenceLinePress),
      testID: `${testID}.tap`,
      onActivate: ({ x, y }) => {
        'worklet';
        scheduleOnRN(press, x, y);
      },
    }),
  );
}
