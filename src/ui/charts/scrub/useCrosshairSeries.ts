import { type GestureTouchEvent, usePanGesture } from 'react-native-gesture-handler';
import { useAnimatedReaction, useDerivedValue, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { lettingPageScroll } from '@/ui/gestures/pageScroll';
import type { Live } from '../chartData';
import type { CommonChartProps } from '../chartProps';
import { clampWorklet, type Plot } from '../engine/plot';
import { deriveScrubValueSeries } from '../engine/sampling';
import type { SeriesEngine } from '../engine/useSeriesEngine';
import {
  computeCrosshairOpacity,
  computeScrubDotY,
  computeScrubTime,
  crosshairFade,
  NO_LISTENER,
  NO_VALUE,
  NOT_SCRUBBING,
  readScrubSignature,
  scrubSignature,
} from './crosshair';
import { delayedPanTouchDown, delayedPanTouchMove, NO_HOLD, shouldStartDelayedPan } from './holdGuard';
import { computePerSeriesTooltipLayout, HIDDEN_TOOLTIP, type TooltipSettings } from './tooltipLayout';
import { useListener } from './useListener';

interface CrosshairOptions extends Pick<CommonChartProps, 'onScrub' | 'onGestureStart' | 'onGestureEnd'> {
  enabled: boolean;
  clampToPlot: boolean;
  panGestureDelay: number;
  scrollActive?: Live<boolean>;
  tooltip?: TooltipSettings;
  testID: string;
}

/** Without a delay a sideways drag scrubs at once, and so does a finger that rests this long. */
export const HOLD_MS = 220;

export type Crosshair = ReturnType<typeof useCrosshairSeries>['crosshair'];
export type ScrubGestures = ReturnType<typeof useCrosshairSeries>['scrubGestures'];

/** The finger on a chart: the gestures that scrub, and everything that follows from where it is. */
export function useCrosshairSeries(engine: SeriesEngine, plot: Live<Plot>, options: CrosshairOptions) {
  const { series, displaySeriesValues, liveEdge } = engine;
  const { enabled, clampToPlot, panGestureDelay, scrollActive, tooltip, onScrub, testID } = options;
  const scrubX = useSharedValue(0);
  const scrubY = useSharedValue(0);
  const scrubActive = useSharedValue(false);
  const guard = useSharedValue(NO_HOLD);
  const tellStart = useListener(options.onGestureStart);
  const tellEnd = useListener(options.onGestureEnd);
  const tellSample = useListener((signature: string) => onScrub?.(readScrubSignature(signature)));

  const updatePlainScrub = ({ x, y }: { x: number; y: number }) => {
    'worklet';
    const { left, right } = plot.get();
    scrubX.set(clampToPlot ? clampWorklet(x, left, right) : x);
    scrubY.set(y);
  };
  const startPlainScrub = (touch: { x: number; y: number }) => {
    'worklet';
    updatePlainScrub(touch);
    if (scrubActive.get()) return;
    scrubActive.set(true);
    scheduleOnRN(tellStart);
  };
  const endScrub = () => {
    'worklet';
    if (!scrubActive.get()) return;
    scrubActive.set(false);
    scheduleOnRN(tellEnd);
  };
  const resetDelayedPanGuard = () => {
    'worklet';
    guard.set(NO_HOLD);
  };

  const drag = usePanGesture(
    lettingPageScroll({
      enabled: enabled && panGestureDelay <= 0,
      testID: `${testID}.drag`,
      maxPointers: 1,
      activeOffsetX: [-6, 6],
      failOffsetY: [-12, 12],
      onActivate: startPlainScrub,
      onUpdate: updatePlainScrub,
      onDeactivate: endScrub,
    }),
  );
  const hold = usePanGesture(
    lettingPageScroll({
      enabled,
      testID: `${testID}.hold`,
      maxPointers: 1,
      activateAfterLongPress: panGestureDelay > 0 ? panGestureDelay : HOLD_MS,
      onTouchesDown: ({ changedTouches: [touch] }: GestureTouchEvent) => {
        'worklet';
        if (touch) guard.set(delayedPanTouchDown(touch.absoluteX, touch.absoluteY, Date.now()));
      },
      onTouchesMove: ({ changedTouches: [touch] }: GestureTouchEvent) => {
        'worklet';
        if (touch) guard.set(delayedPanTouchMove(guard.get(), touch.absoluteX, touch.absoluteY));
      },
      onActivate: (touch) => {
        'worklet';
        const isScrolling = scrollActive ? scrollActive.get() : false;
        if (shouldStartDelayedPan(panGestureDelay, guard.get(), Date.now(), isScrolling))
          startPlainScrub(touch);
      },
      onUpdate: updatePlainScrub,
      onDeactivate: endScrub,
      onFinalize: resetDelayedPanGuard,
    }),
  );

  const scrubTime = useDerivedValue(() => {
    'worklet';
    return computeScrubTime(scrubActive.get(), scrubX.get(), plot.get());
  });
  const selectionY = useDerivedValue(() => {
    'worklet';
    return computeScrubDotY(
      deriveScrubValueSeries(scrubActive.get(), scrubTime.get(), series.get()),
      plot.get(),
    );
  });
  const crosshairOpacity = useDerivedValue(() => {
    'worklet';
    return computeCrosshairOpacity(scrubActive.get(), scrubX.get(), plot.get());
  });
  const tooltipLayout = useDerivedValue(() => {
    'worklet';
    if (!tooltip) return HIDDEN_TOOLTIP;
    const scene = {
      scrubActive: scrubActive.get(),
      scrubX: scrubX.get(),
      scrubTime: scrubTime.get(),
      maxTime: liveEdge.get(),
      series: series.get(),
      displayValues: displaySeriesValues.get(),
      plot: plot.get(),
    };
    return computePerSeriesTooltipLayout(scene, tooltip);
  });

  const hasListener = onScrub !== undefined;
  useAnimatedReaction(
    () => {
      'worklet';
      return hasListener
        ? scrubSignature(scrubActive.get(), scrubX.get(), series.get(), plot.get())
        : NO_LISTENER;
    },
    (signature, previous) => {
      'worklet';
      if (signature === NO_LISTENER || signature === NO_VALUE || signature === (previous ?? NOT_SCRUBBING))
        return;
      scheduleOnRN(tellSample, signature);
    },
  );

  const crosshair = { scrubX, scrubY, scrubActive, scrubTime, selectionY, crosshairOpacity, tooltipLayout };
  return { crosshair, scrubGestures: { drag, hold } };
}

/** The opacity of the crosshair and its pills. */
export function useCrosshairVisibleOpacity(
  { scrubX, scrubActive }: Pick<Crosshair, 'scrubX' | 'scrubActive'>,
  plot: Live<Plot>,
  fades = true,
  distance = 4,
) {
  return useDerivedValue(() => {
    'worklet';
    return crosshairFade(scrubActive.get(), scrubX.get(), plot.get(), fades ? distance : 0);
  });
}
