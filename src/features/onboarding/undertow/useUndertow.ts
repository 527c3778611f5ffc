import { useEffect } from 'react';
import { PointerType, usePanGesture } from 'react-native-gesture-handler';
import {
  Easing,
  useDerivedValue,
  useFrameCallback,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import type { Live } from '@/ui/charts/chartData';
import { useListener } from '@/ui/charts/scrub/useListener';
import {
  isUndertowSettled,
  releaseUndertow,
  sloshUndertow,
  stepUndertow,
  trackUndertowDetent,
} from './stepUndertow';
import { mixPalette, type UndertowColors } from './undertowPalette';
import {
  createUndertowState,
  levelForProbability,
  probabilityForLevel,
  SIM,
  type UndertowGeometry,
  type UndertowState,
} from './undertowState';

interface UndertowTouch {
  /** A drag is under way. */
  active: boolean;
  /** The finger on the canvas. */
  x: number;
  y: number;
  /** From the finger to the surface when the drag began. */
  grab: number;
}

type UndertowDetent = 'step' | 'flip';

interface UndertowOptions {
  /** Null until the stage is measured. */
  geometry: UndertowGeometry | null;
  /** What it starts with; `showMarket` changes both. */
  market: number;
  palette: UndertowColors;
  still: boolean;
  interactive: boolean;
  running: boolean;
  onDragStart(): void;
  onCommit(probability: number): void;
  onDetent(kind: UndertowDetent): void;
}

export type Undertow = ReturnType<typeof useUndertow>;

const CROSSFADE = { duration: 560, easing: Easing.inOut(Easing.cubic) };
const UNKNOWN_FRAME_MS = 16.667;
/** The liquid rises into view from here. */
const START_BELOW_BOTTOM = 90;
/** There is no view of one's own. */
const NO_VIEW = -1;

/** The sample market as a body of liquid. It moves on the UI thread; only what a finger did is told to the app. */
export function useUndertow(options: UndertowOptions) {
  const { geometry, market, palette: firstPalette, still, interactive, running } = options;
  const sim = useSharedValue<UndertowState>(createUndertowState(0));
  const place = useSharedValue<UndertowGeometry | null>(null);
  const touch = useSharedValue<UndertowTouch>({ active: false, x: 0, y: 0, grab: 0 });
  const velocityY = useSharedValue(0);
  const view = useSharedValue(NO_VIEW);
  const target = useSharedValue(market);
  const marketShown = useSharedValue(market);
  const paletteFrom = useSharedValue<UndertowColors>(firstPalette);
  const paletteTo = useSharedValue<UndertowColors>(firstPalette);
  const paletteProgress = useSharedValue(1);
  const palette = useDerivedValue((): UndertowColors => {
    'worklet';
    const progress = paletteProgress.get();
    return progress >= 1 ? paletteTo.get() : mixPalette(paletteFrom.get(), paletteTo.get(), progress);
  });
  const tellDragStart = useListener(options.onDragStart);
  const tellCommit = useListener(options.onCommit);
  const tellDetent = useListener(options.onDetent);

  useEffect(() => {
    if (!geometry) return;
    scheduleOnUI(() => {
      'worklet';
      if (!place.get()) {
        const state = sim.get();
        state[SIM.level] = still
          ? levelForProbability(target.get(), geometry)
          : geometry.bottom + START_BELOW_BOTTOM;
        state[SIM.levelVelocity] = 0;
        sim.modify();
      }
      place.set(geometry);
    });
  }, [geometry, still, sim, place, target]);

  const frames = useFrameCallback(({ timestamp, timeSincePreviousFrame }) => {
    'worklet';
    const current = place.get();
    if (!current) return;
    const state = sim.get();
    const { active, x, y, grab } = touch.get();
    const rest = target.get();
    if (still && !active && isUndertowSettled(state, current, rest)) return;
    const step = { market: rest, active, touchX: x, targetLevel: y + grab, time: timestamp / 1000, still };
    const interval = timeSincePreviousFrame ?? UNKNOWN_FRAME_MS;
    stepUndertow(state, step, current, interval / 1000);
    const crossing = active ? trackUndertowDetent(state, current, x, still) : 0;
    // The state is the same array as before: readers are told so that they look again.
    sim.modify();
    if (crossing > 0) scheduleOnRN(tellDetent, crossing === 2 ? 'flip' : 'step');
  }, false);
  const isRunning = running && geometry !== null;
  useEffect(() => {
    frames.setActive(isRunning);
    return () => frames.setActive(false);
  }, [frames, isRunning]);

  const gesture = usePanGesture({
    enabled: interactive,
    minDistance: 0,
    maxPointers: 1,
    shouldCancelWhenOutside: false,
    testID: 'onboarding.field.drag',
    onBegin: ({ x, y, pointerType }) => {
      'worklet';
      const current = place.get();
      // The enter key counts as a touch, too. Here it has another meaning.
      if (!current || pointerType === PointerType.KEY) return;
      const fingerY = y + current.fieldY;
      velocityY.set(0);
      touch.set({ active: true, x, y: fingerY, grab: (sim.get()[SIM.level] as number) - fingerY });
      scheduleOnRN(tellDragStart);
    },
    onUpdate: ({ x, y, velocityY: velocity }) => {
      'worklet';
      const current = place.get();
      const { active, grab } = touch.get();
      if (!current || !active) return;
      velocityY.set(velocity);
      touch.set({ active, x, y: y + current.fieldY, grab });
    },
    onDeactivate: ({ velocityY: velocity }) => {
      'worklet';
      velocityY.set(velocity);
    },
    // Comes after every drag, released or cut short.
    onFinalize: () => {
      'worklet';
      const current = place.get();
      const { active, x, y } = touch.get();
      if (!current || !active) return;
      const state = sim.get();
      const probability = probabilityForLevel(state[SIM.level] as number, current);
      releaseUndertow(state, x, velocityY.get(), current.width, still);
      sim.modify();
      touch.set({ active: false, x, y, grab: 0 });
      view.set(probability);
      scheduleOnRN(tellCommit, probability);
    },
  });

  const showMarket = (probability: number, next: UndertowColors) =>
    scheduleOnUI(() => {
      'worklet';
      // A crossfade that is cut short goes on from the colours that it had reached.
      paletteFrom.set(mixPalette(paletteFrom.get(), paletteTo.get(), paletteProgress.get()));
      paletteTo.set(next);
      paletteProgress.set(still ? 1 : 0);
      if (!still) paletteProgress.set(withTiming(1, CROSSFADE));
      const current = place.get();
      if (current && !still) {
        const jump = levelForProbability(probability, current) - levelForProbability(target.get(), current);
        sloshUndertow(sim.get(), jump);
        sim.modify();
      }
      target.set(probability);
      marketShown.set(still ? probability : withTiming(probability, CROSSFADE));
      view.set(NO_VIEW);
    });

  return { sim, geometry: place, touch, view, marketShown, palette, gesture, showMarket };
}

/** The probability that the stage shows: the surface's under a finger, else one's own view, else the market's. */
export function shownProbability(
  sim: Live<UndertowState>,
  geometry: Live<UndertowGeometry | null>,
  touch: Live<UndertowTouch>,
  view: Live<number>,
  marketShown: Live<number>,
): number {
  'worklet';
  const current = geometry.get();
  if (touch.get().active && current) return probabilityForLevel(sim.get()[SIM.level] as number, current);
  return view.get() >= 0 ? view.get() : marketShown.get();
}
