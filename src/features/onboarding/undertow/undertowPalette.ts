import { interpolateColor } from 'react-native-reanimated';
import type { UndertowPalettes } from '@/ui/theme/onboardingColors';

export const PALETTE_KEYS = [
  'skyTop',
  'skyBottom',
  'skyText',
  'skySupporting',
  'skyInk',
  'skyRule',
  'liquidTop',
  'liquidBottom',
  'liquidInk',
  'liquidSupporting',
  'liquidRule',
  'chip',
  'chipText',
] as const satisfies readonly (keyof (typeof UndertowPalettes)['crypto'])[];

/** The colours on screen, also halfway between those of two topics. */
export type UndertowColors = Record<(typeof PALETTE_KEYS)[number], string>;

/** The colours at `t` of the way from one palette to another. */
export function mixPalette(from: UndertowColors, to: UndertowColors, t: number): UndertowColors {
  'worklet';
  const mixed = { ...to };
  for (const key of PALETTE_KEYS) mixed[key] = interpolateColor(t, [0, 1], [from[key], to[key]]);
  return mixed;
}
