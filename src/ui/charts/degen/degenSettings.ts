export const DEGEN_DEFAULTS = {
  scale: 1,
  /** Also burst when the momentum turns down. */
  downMomentum: false,
  shake: false,
  shakeIntensity: 1,
  shakeDurationSec: 0.45,
  particleSlotCount: 60,
  burstParticleCount: 20,
  particleBurstDurationSec: 1,
  particleOpacity: 0.8,
  drag: 0.95,
  particleSizeMin: 1,
  particleSizeMax: 2.2,
  /** Radians. */
  spreadAngle: 1.2 * Math.PI,
  positionJitterX: 24,
  positionJitterY: 8,
  speedMin: 60,
  speedMax: 160,
};

export type DegenSettings = typeof DEGEN_DEFAULTS & {
  /** By series; the lines' own colours unless given. */
  colors?: readonly string[];
};
