import { UndertowPalettes } from '@/ui/theme/onboardingColors';
import {
  isUndertowSettled,
  releaseUndertow,
  stepUndertow,
  surfaceOffset,
  trackUndertowDetent,
  type UndertowStep,
} from './stepUndertow';
import { undertowShape } from './surfacePath';
import { isTagBelowLine } from './UndertowOverlay';
import { mixPalette } from './undertowPalette';
import {
  createUndertowState,
  levelForProbability,
  numberBaselineFor,
  probabilityForLevel,
  SIM,
  UNDERTOW_MAX,
  UNDERTOW_MODE_COUNT,
  type UndertowState,
  undertowGeometry,
} from './undertowState';

const geometry = undertowGeometry({ width: 390, height: 560 }, { y: 180 });
const rest: UndertowStep = {
  market: 0.4,
  active: false,
  touchX: 100,
  targetLevel: 0,
  time: 1,
  still: false,
};
const at = (probability: number) => createUndertowState(levelForProbability(probability, geometry));

function run(state: UndertowState, step: UndertowStep, seconds: number) {
  for (let frame = 0; frame < seconds * 60; frame += 1) {
    stepUndertow(state, { ...step, time: step.time + frame / 60 }, geometry, 1 / 60);
  }
}

test('levels and probabilities lead to each other, and the number stays in the range', () => {
  for (const probability of [0, 0.25, 1]) {
    expect(probabilityForLevel(levelForProbability(probability, geometry), geometry)).toBeCloseTo(
      probability,
    );
  }
  expect(probabilityForLevel(300, { ...geometry, top: 300, bottom: 300 })).toBe(0);
  const small = undertowGeometry({ width: 200, height: 300 }, { y: 250 });
  expect([small.numberSize, small.bottom - small.top]).toEqual([64, 120]);
  for (const shape of [geometry, small]) {
    for (const probability of [0, 0.5, 1]) {
      const baseline = numberBaselineFor(levelForProbability(probability, shape), shape);
      expect(baseline).toBeGreaterThan(shape.top + 0.74 * shape.numberSize);
      expect(baseline).toBeLessThanOrEqual(shape.bottom);
    }
  }
});

test('the surface comes to rest at the market, and a long pause between frames shakes nothing', () => {
  const state = at(0.9);
  const late = [...state];
  const capped = [...state];
  stepUndertow(late, rest, geometry, 2);
  stepUndertow(capped, rest, geometry, 0.05);
  expect(late).toEqual(capped);
  stepUndertow(state, rest, geometry, 0);
  expect(state.every(Number.isFinite)).toBe(true);

  run(state, rest, 6);
  expect(Math.abs((state[SIM.level] as number) - levelForProbability(0.4, geometry))).toBeLessThan(6);
  expect(isUndertowSettled(state, geometry, 0.4)).toBe(false);
  run(state, { ...rest, still: true }, 2);
  expect(isUndertowSettled(state, geometry, 0.4)).toBe(true);
});

test('a finger presses a dent where it is, and drags no further than to the highest view', () => {
  const state = at(0.5);
  run(state, { ...rest, active: true, touchX: 100, targetLevel: -500 }, 2);
  expect(probabilityForLevel(state[SIM.level] as number, geometry)).toBeCloseTo(UNDERTOW_MAX);
  expect(surfaceOffset(state, 100, geometry.width)).toBeGreaterThan(8);
  expect(surfaceOffset(state, 100, geometry.width)).toBeGreaterThan(
    surfaceOffset(state, 350, geometry.width) + 5,
  );
  expect(undertowShape(state, 390, 560).body).toMatch(/^M-6 566L-6 [\d.]+(Q[-\d. ]+){36}L[-\d. ]+L396 566Z$/);
});

test('crossing a tenth is a step, crossing the middle a flip, and the first frame of a drag is neither', () => {
  const state = at(0.41);
  const moveTo = (probability: number, still = false) => {
    state[SIM.level] = levelForProbability(probability, geometry);
    return trackUndertowDetent(state, geometry, 70, still);
  };
  expect([0.41, 0.45, 0.52, 0.58, 0.62, 1, 0.95].map((to) => moveTo(to))).toEqual([0, 0, 2, 0, 1, 1, 0]);
  expect(state[SIM.flash]).toBe(1);
  expect(state.slice(SIM.rings, SIM.rings + 3)).toEqual([70, levelForProbability(1, geometry), 0]);

  const moving = [...state];
  releaseUndertow(moving, 70, 5000, geometry.width, false);
  expect(moving[SIM.levelVelocity]).toBe(810);
  expect(moving[SIM.modes + UNDERTOW_MODE_COUNT]).toBeLessThan(0);
  releaseUndertow(state, 70, 5000, geometry.width, true);
  expect(state[SIM.levelVelocity]).toBe(0);
  expect(moveTo(0.2)).toBe(0);
  state[SIM.flash] = 0;
  expect([moveTo(0.7, true), state[SIM.flash]]).toEqual([2, 0]);
});

test('colours change from where they are, and the market’s tag gives way to one’s own view', () => {
  const { crypto, sports } = UndertowPalettes;
  expect(mixPalette(crypto, sports, 0.5).skyTop).toBe('rgba(16, 20, 55, 1)');
  const span = geometry.bottom - geometry.top;
  const above = (points: number) => isTagBelowLine(0.4 + points / span, 0.4, geometry);
  expect([30, 50, -4, -10].map(above)).toEqual([true, false, true, false]);
  expect(isTagBelowLine(null, 0.4, geometry)).toBe(false);
});
