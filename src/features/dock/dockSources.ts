import { useUpOrDownMarket } from '@/core/rounds/roundQueries';
import { useLiveGames } from '@/core/sports/data/useLiveGames';
import { useSportsScoresWS } from '@/core/sports/live/useSportsScoresWS';
import { excludeRetiredSportsGames } from '@/core/sports/retiredLeagues';
import { sportsSavedAt } from '@/core/sports/savedCopy';
import { getComboLauncherModel, openPredictionComboReview } from '@/features/combos/draft/comboLauncher';
import { useOwnComboDraft } from '@/features/combos/draft/useOwnComboDraft';
import { type ComboTrayModel, getComboTrayModel } from './combo/comboTrayModel';
import { useDockCovered } from './combo/useDockCovered';
import type { DockGame, DockRound } from './middle/dockSelectors';

// What the docks take from other parts of the app.

interface DockCombo {
  model: ComboTrayModel;
  pickCount: number;
  /** Opens the review. */
  onPress: () => void;
}

/** The person's combo draft, unless something covers the dock. */
export function useDockCombo(visible: boolean): DockCombo | null {
  const isCovered = useDockCovered(visible);
  const { picks, validationStatus, pendingExecutionId } = useOwnComboDraft();
  const pickCount = picks.length;
  const { state } = getComboLauncherModel({
    pickCount,
    pickAvailability: picks.map(({ availability }) => availability),
    validationStatus,
    pendingExecutionId,
  });
  const model = getComboTrayModel({ state, pickCount });
  return visible && !isCovered && model ? { model, pickCount, onPress: openPredictionComboReview } : null;
}

/** The games that are being played; nothing while only the device's copy is known, whose games may be over. */
export function useDockLiveGames(enabled: boolean): readonly DockGame[] | undefined {
  const { data } = useLiveGames(enabled);
  if (!data || sportsSavedAt(data)) return undefined;
  // A live score repeats the clock behind the period.
  return excludeRetiredSportsGames(data.games).map((game) => ({
    ...game,
    period: game.period?.split(' - ')[0],
  }));
}

/** Keeps the score of the game in the dock live. */
export function useDockGameScore(gameId: string | undefined): void {
  useSportsScoresWS({ gameIds: gameId ? [gameId] : [], enabled: gameId !== undefined });
}

/** The round of a slug. While a new one loads, this may still be the one before. */
export function useDockRound(slug: string, enabled: boolean): DockRound | undefined {
  const market = useUpOrDownMarket({ slug, enabled }).data?.market;
  if (!market) return undefined;
  const { asset = '', candleStartTime = Number.NaN, candleEndTime = Number.NaN, isResolved = false } = market;
  return {
    slug: market.slug,
    asset,
    candleStartTime,
    candleEndTime,
    isResolved,
  };
}
