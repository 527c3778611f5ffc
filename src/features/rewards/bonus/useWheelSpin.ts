import { useLayoutEffect, useRef, useState } from 'react';
import { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import type { SpinOutcome } from './spins';
import { getOutcomeAngle, normalizeAngle } from './wheelGeometry';

const SPIN_MS = 3500;

export interface WheelSpinOptions {
  /** Where the wheel lands, unless `onSpinStart` says otherwise. */
  outcome: SpinOutcome;
  /** Settles the outcome before the wheel moves. When it fails, the wheel stays where it is. */
  onSpinStart?: () => Promise<SpinOutcome | undefined>;
  onResultRevealed?: (outcome: SpinOutcome) => void;
  /** The person has spun already: the wheel rests on `outcome` and can't be started. */
  hasCompletedSpin?: boolean;
}

/** The wheel's movement, and which result it shows. */
export function useWheelSpin({
  outcome,
  onSpinStart,
  onResultRevealed,
  hasCompletedSpin = false,
}: WheelSpinOptions) {
  const isStill = useReducedMotionPreference();
  const [isSpinning, setIsSpinning] = useState(false);
  const [shown, setShown] = useState(() => deriveResult(hasCompletedSpin, outcome));
  if (shown.hasCompletedSpin !== hasCompletedSpin || shown.outcome !== outcome) {
    setShown(deriveResult(hasCompletedSpin, outcome));
  }

  const rotation = useSharedValue(0);
  const turning = useAnimatedStyle(() => ({ transform: [{ rotate: `${rotation.get()}deg` }] }));
  /** What the wheel has come to a stop on. */
  const stoppedOn = useRef<SpinOutcome>(undefined);

  useLayoutEffect(() => {
    // It stays where everybody has just seen it stop.
    if (hasCompletedSpin && stoppedOn.current === outcome) return;
    stoppedOn.current = hasCompletedSpin ? outcome : undefined;
    rotation.set(hasCompletedSpin ? getOutcomeAngle(outcome) : 0);
  }, [hasCompletedSpin, outcome, rotation]);

  const endSpin = (spun: SpinOutcome, isComplete: boolean) => {
    setIsSpinning(false);
    if (!isComplete) return;
    stoppedOn.current = spun;
    setShown((current) => ({ ...current, revealed: spun }));
    onResultRevealed?.(spun);
  };

  async function handleSpin(): Promise<void> {
    if (isSpinning || shown.revealed) return;
    setIsSpinning(true);
    const spun = await settleOutcome(onSpinStart, outcome);
    if (!spun) {
      setIsSpinning(false);
      return;
    }
    const from = rotation.get();
    const turns = Math.random() < 0.5 ? 5 : 6;
    const target = from + 360 * turns + normalizeAngle(getOutcomeAngle(spun) - from);
    const timing = { duration: isStill ? 0 : SPIN_MS, easing: Easing.out(Easing.cubic) };
    rotation.set(
      withTiming(target, timing, (isComplete) => {
        scheduleOnRN(endSpin, spun, isComplete === true);
      }),
    );
  }

  return { isSpinning, revealed: shown.revealed, turning, handleSpin };
}

interface ShownResult {
  hasCompletedSpin: boolean;
  outcome: SpinOutcome;
  revealed?: SpinOutcome;
}

const deriveResult = (hasCompletedSpin: boolean, outcome: SpinOutcome): ShownResult => ({
  hasCompletedSpin,
  outcome,
  revealed: hasCompletedSpin ? outcome : undefined,
});

async function settleOutcome(
  onSpinStart: WheelSpinOptions['onSpinStart'],
  usual: SpinOutcome,
): Promise<SpinOutcome | undefined> {
  try {
    return (await onSpinStart?.()) || usual;
  } catch {
    return undefined;
  }
}
