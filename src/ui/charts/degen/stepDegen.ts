import type { ChartSeries, Momentum } from '../chartData';
import { type Plot, valueToY } from '../engine/plot';
import type { DegenSettings } from './degenSettings';
import {
  computeShake,
  DEGEN_SLOTS,
  DEGEN_STRIDE,
  detectMomentum,
  spawnBurst,
  tickParticles,
} from './particles';

/** Changed in place on every frame, so that no frame allocates. */
interface DegenState {
  pack: Float64Array;
  /** Rises on every frame on which the particles need drawing anew. */
  packRevision: number;
  /** By series. */
  momentum: Momentum[];
  writePosition: number;
  alive: number;
  previousTime: number | null;
  shakeStart: number | null;
  shakeX: number;
  shakeY: number;
}

export function createDegenState(): DegenState {
  return {
    pack: new Float64Array(DEGEN_SLOTS * DEGEN_STRIDE),
    packRevision: 0,
    momentum: [],
    writePosition: 0,
    alive: 0,
    previousTime: null,
    shakeStart: null,
    shakeX: 0,
    shakeY: 0,
  };
}

export interface DegenScene {
  /** Seconds by the frame clock: the chart's own may stand still. */
  now: number;
  series: readonly ChartSeries[];
  values: readonly number[];
  opacities: readonly number[];
  plot: Plot;
}

const FIRST_INTERVAL = 0.016;

/** Bursts for every series whose momentum has just turned. Returns their direction; up wins. */
function burstOnTurns(state: DegenState, scene: DegenScene, settings: DegenSettings, slots: number) {
  'worklet';
  const { series, plot } = scene;
  let direction: 'up' | 'down' | null = null;
  state.momentum.length = series.length;
  for (let index = 0; index < series.length; index += 1) {
    const one = series[index] as ChartSeries;
    const momentum = (scene.opacities[index] ?? 0) >= 0.5 ? detectMomentum(one.data) : 'flat';
    const before = state.momentum[index];
    state.momentum[index] = momentum;
    if (plot.canvasWidth < 1 || plot.canvasHeight < 1 || momentum === 'flat' || momentum === before) continue;
    if (momentum === 'down' && !settings.downMomentum) continue;
    state.writePosition = spawnBurst(state.pack, {
      ox: plot.right,
      oy: valueToY(plot, scene.values[index] ?? one.value),
      sc: settings.scale,
      burst: settings.burstParticleCount,
      baseAngle: momentum === 'up' ? -Math.PI / 2 : Math.PI / 2,
      spread: settings.spreadAngle,
      jx: settings.positionJitterX,
      jy: settings.positionJitterY,
      sMin: settings.speedMin,
      sMax: settings.speedMax,
      szMin: settings.particleSizeMin,
      szMax: settings.particleSizeMax,
      now: scene.now,
      baseRot: state.writePosition,
      slots,
      colorIndex: index,
    });
    if (direction !== 'up') direction = momentum;
  }
  return direction;
}

/** One frame of the effects, or of their absence. Returns the direction of a shake that began on it. */
export function stepDegen(state: DegenState, scene: DegenScene, settings: DegenSettings | null) {
  'worklet';
  const { now } = scene;
  const interval = state.previousTime === null ? FIRST_INTERVAL : now - state.previousTime;
  state.previousTime = now;
  state.shakeX = 0;
  state.shakeY = 0;
  if (!settings?.shake) state.shakeStart = null;
  if (!settings) {
    state.pack.fill(0);
    state.momentum.length = 0;
    state.alive = 0;
    // No frames are counted until the effects are on again: the next burst must not fly through all that time.
    state.previousTime = null;
    return null;
  }

  const slots = Math.min(DEGEN_SLOTS, Math.floor(settings.particleSlotCount));
  const burst = burstOnTurns(state, scene, settings, slots);
  const direction = settings.shake ? burst : null;
  if (direction) state.shakeStart = now;
  if (state.shakeStart !== null) {
    const shake = computeShake(
      now - state.shakeStart,
      settings.shakeDurationSec,
      settings.scale,
      settings.shakeIntensity,
    );
    state.shakeX = shake.x;
    state.shakeY = shake.y;
    if (!shake.active) state.shakeStart = null;
  }

  const alive = tickParticles(
    state.pack,
    slots,
    now,
    settings.particleBurstDurationSec,
    settings.drag,
    interval,
  );
  // Once more after the last one has gone, to wipe it.
  if (alive > 0 || state.alive > 0) state.packRevision += 1;
  state.alive = alive;
  return direction;
}
