/*
 * Turns a combo draft into the one next step to offer, opens the review, and finds where a pick
 * can be replaced. The first and last are plain functions of their input, while the opening goes
 * through the router behind a guard. The model's checks run in a fixed order, and the first that
 * applies decides.
 */
import { type Href, router } from 'expo-router';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { haptics } from '@/ui/haptics';
import type { ComboDraftPick } from './comboPick';

export const PREDICTION_COMBO_REVIEW_ROUTE = '/input-action/combo-review';

export type ComboLauncherState = 'hidden' | 'pending' | 'fix' | 'continue' | 'review';

interface ComboLauncherInput {
  pickCount: number;
  /** Of each pick, in order. */
  pickAvailability: readonly string[];
  validationStatus: string;
  pendingExecutionId: string | null;
}

interface ComboLauncherModel {
  state: ComboLauncherState;
  /** The same in every language. */
  label: string | null;
}

/** What a combo needs next, wherever the person is. */
export function getComboLauncherModel(draft: ComboLauncherInput): ComboLauncherModel {
  const { pickCount, pickAvailability, validationStatus } = draft;
  // Stands before the count, so a pending execution still shows when no picks are left.
  if (draft.pendingExecutionId) return { state: 'pending', label: 'Combo pending' };
  if (pickCount === 0) return { state: 'hidden', label: null };
  const fix: ComboLauncherModel = { state: 'fix', label: 'Combo · Fix picks' };
  if (validationStatus === 'unknown' || pickAvailability.some((state) => state !== 'eligible')) return fix;
  // Stands before the 'invalid' check: one eligible pick with that status is asked for a second,
  // not for a repair.
  if (pickCount === 1) return { state: 'continue', label: 'Combo · 1 pick · Add 1 more' };
  if (validationStatus === 'invalid') return fix;
  return { state: 'review', label: `Combo · ${pickCount} picks · Review` };
}

export function openPredictionComboReview(): void {
  runGuarded(DOUBLE_TAP_MS, () => {
    haptics.sheet();
    router.push(PREDICTION_COMBO_REVIEW_ROUTE as Href);
  });
}

/** Where to find another outcome in a pick's place. */
export function getComboPickReplacementRoute({ display, sourceSurface }: ComboDraftPick): string {
  const { gameId, marketSlug } = display;
  // Encoding keeps an id in one path segment: 'nba/1' becomes 'nba%2F1'.
  if (gameId) return `/sports/game/${encodeURIComponent(gameId)}`;
  if (marketSlug) return `/prediction/${encodeURIComponent(marketSlug)}`;
  return sourceSurface === 'sport' || sourceSurface === 'sports' ? '/(tabs)/sports' : '/(tabs)/prediction';
}
