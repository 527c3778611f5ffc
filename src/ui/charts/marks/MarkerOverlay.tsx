import { Group, RoundedRect, Text } from '@shopify/react-native-skia';
import type { ReactNode } from 'react';
import Animated, { useAnimatedStyle, useDerivedValue } from 'react-native-reanimated';
import type { ChartMarker } from '../chartData';
import { centredBaseline } from '../engine/textMetrics';
import type { LiveChartSeriesModel } from '../layers/useChartModel';
import { MARKER_SIZE, markerSpot } from './markers';

interface MarkersProps {
  model: LiveChartSeriesModel;
}

/** The markers that the caller does not draw itself. */
export function MarkerOverlay({ model }: MarkersProps) {
  return model.markers.groups.map(
    ({ marker, count, view }) =>
      !view && <Marker key={marker.id} model={model} marker={marker} count={count} />,
  );
}

function Marker({ model, marker, count }: MarkersProps & { marker: ChartMarker; count: number }) {
  const { placed } = model.markers;
  const { id, size = MARKER_SIZE } = marker;
  const font = model.fonts.label;
  const ground = model.palette.badgeOuterBg;
  const transform = useDerivedValue(() => {
    'worklet';
    const { x, y } = markerSpot(placed.get(), id);
    return [{ translateX: x }, { translateY: y }];
  });
  const text = count > 1 ? String(count) : (marker.icon ?? '');
  const textWidth = font.measureText(text).width;
  const width = Math.max(size, textWidth + (marker.pill ? 14 : 8));
  const box = { x: -width / 2, y: -size / 2, width, height: size, r: size / 2 };
  return (
    <Group transform={transform}>
      <RoundedRect {...box} color={ground} style="stroke" strokeWidth={3} />
      <RoundedRect {...box} color={marker.color ?? model.accentColor} />
      <Text text={text} x={-textWidth / 2 - 0.5} y={centredBaseline(font, 0)} font={font} color={ground} />
    </Group>
  );
}

/** The caller's own markers: views above the canvas, each centred on its place. */
export function CustomMarkers({ model }: MarkersProps) {
  return model.markers.groups.map(
    ({ marker, view }) =>
      view && (
        <CustomMarker key={marker.id} model={model} id={marker.id}>
          {view}
        </CustomMarker>
      ),
  );
}

const ROOM = 96;
const CENTRED = {
  position: 'absolute',
  left: -ROOM / 2,
  top: -ROOM / 2,
  width: ROOM,
  height: ROOM,
  alignItems: 'center',
  justifyContent: 'center',
  pointerEvents: 'none',
} as const;

function CustomMarker({ model, id, children }: MarkersProps & { id: string; children: ReactNode }) {
  const { placed } = model.markers;
  const { overlayScrubFade } = model;
  const place = useAnimatedStyle(() => {
    'worklet';
    const { x, y } = markerSpot(placed.get(), id);
    return { opacity: overlayScrubFade.get(), transform: [{ translateX: x }, { translateY: y }] };
  });
  return <Animated.View style={[CENTRED, place]}>{children}</Animated.View>;
}
