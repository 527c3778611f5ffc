import type { PressableProps } from 'react-native';

export type PressFeedback = 'compact' | 'control' | 'card' | 'row' | 'none';
export type PressTone = 'quiet' | 'lift' | 'squish';

/** What a control says of itself to `usePressFeedback`. */
export interface PressFeedbackOptions {
  feedback?: PressFeedback;
  tone?: PressTone;
  disabled: boolean;
  /** For controls that have no disabled look of their own. */
  disabledOpacity?: number;
  onPressIn?: PressableProps['onPressIn'];
  onPressOut?: PressableProps['onPressOut'];
}

interface ResolvedPressFeedback {
  feedback: PressFeedback;
  /** Scale and opacity at full press. */
  pressedScale: number;
  pressedOpacity: number;
}

const feedbackByTone: Record<PressTone, PressFeedback> = {
  quiet: 'compact',
  lift: 'card',
  squish: 'control',
};
const scales: Partial<Record<PressFeedback, number>> = { compact: 0.985, control: 0.975, card: 0.975 };

/** How much a control gives way under a finger. Reduced motion keeps the dimming and drops the shrinking. */
export function resolveMotionPressableFeedback({
  feedback,
  tone,
  reducedMotion,
}: {
  feedback?: PressFeedback;
  tone?: PressTone;
  reducedMotion: boolean;
}): ResolvedPressFeedback {
  const preset = feedback ?? (tone && feedbackByTone[tone]) ?? 'control';
  return {
    feedback: preset,
    pressedScale: reducedMotion ? 1 : (scales[preset] ?? 1),
    pressedOpacity: preset === 'none' ? 1 : 0.92,
  };
}
